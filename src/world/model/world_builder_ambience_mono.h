#pragma once

#include <string>

#include "core/scenes/world_builder_ambience_controller.h"
#include "engine/scene/component.h"

namespace Velmora {

// Shows the child that is named like the world's ambience ("Day", "Night") and hides the others: lanterns, owls, music.
class WorldBuilderAmbienceMono : public engine::Component {
protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void ApplyAmbience(const std::string& ambience);

    engine::Inject<WorldBuilderAmbienceController> m_system;
    DESCRIBE(WorldBuilderAmbienceMono, (engine::Component))
};

}  // namespace Velmora
