#pragma once

#include "world/view/world_view.h"

namespace Velmora {

// Shows or hides the birds that circle over the world, for whoever wants a calm picture of it.
class WorldPigeonManager {
public:
    static constexpr const char* k_keyName = "Pigeons";  // the place in the world that holds them

    // For each visit anew.
    void Init(WorldView& worldView) { m_worldView = &worldView; }
    void SetIsVisible(bool isVisible) {
        if (engine::Object* birds = Birds()) birds->SetActive(isVisible);
    }
    bool IsVisible() const {
        const engine::Object* birds = Birds();
        return birds && birds->IsActiveInTree();
    }

private:
    engine::Object* Birds() const { return m_worldView ? m_worldView->GetNodeTransformFromID(k_keyName) : nullptr; }

    engine::Ref<WorldView> m_worldView;
};

}  // namespace Velmora
