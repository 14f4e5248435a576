/*
 * Searches the loaded scenes from last to first for a PopupManager, and tries the active scene
 * when none has one.
 */
#include "core/popups/top_popups.h"

#include <ranges>

#include "engine/scene/scene.h"

namespace Velmora {

PopupManager* TopPopups() {
    for (const auto& scene : std::views::reverse(engine::Scenes::Loaded())) {
        if (auto* popups = scene->GetContainer().Find<PopupManager>()) return popups;
    }
    return engine::Scenes::Active().GetContainer().Find<PopupManager>();
}

}  // namespace Velmora
