#pragma once

#include <typeinfo>
#include <vector>

#include "core/utils/callback.h"
#include "engine/scene/component.h"

namespace Velmora {

// Gives plain services a tick in every frame, in the order in which they asked for it.
// A new callback runs from the next frame on; a removed one is not called any more.
class UpdateController : public engine::Component {
public:
    // Makes the one controller of the game, on an object that survives scene loads.
    static UpdateController& Create();

    // controller.RegisterCallback({this, &Clock::Update})
    void RegisterCallback(const Callback<>& callback);
    void RemoveCallback(const Callback<>& callback);

    // The first registered service of exactly this class.
    template <class T>
    T* GetTargetOfType() const {
        return static_cast<T*>(FindTarget(typeid(T)));
    }

    void Update() override;

private:
    void* FindTarget(const std::type_info& type) const;

    std::vector<Callback<>> m_updateCallbacks;
    std::vector<Callback<>> m_callbacksToAdd;
    std::vector<Callback<>> m_callbacksToRemove;

    DESCRIBE(UpdateController, (engine::Component))
};

}  // namespace Velmora
