#pragma once

#include <vector>

#include "engine/scene/template.h"

namespace Velmora {

// Brings out dust, sparks and splashes where a thing's clips ask for them: `"call": "SpawnFX", "argument": 0`.
class WorldEntityFXSpawner : public engine::Component {
public:
    struct FXData {
        engine::TemplateLink effect;
        engine::Ref<engine::Object> parentLocation;  // the object itself unless another part is named
        DESCRIBE(FXData, (), effect, parentLocation)
    };

    void SpawnFX(int index);

private:
    std::vector<FXData> m_fxs;
    DESCRIBE(WorldEntityFXSpawner, (engine::Component), m_fxs, SpawnFX)
};

}  // namespace Velmora
