/*
 * Opens a popup with the debug pages listed under a scene's name. A controller placed in a scene
 * keeps asking for that popup, update after update.
 */
#include "debug/framework/debug_popup.h"

#include "core/popups/popup_manager.h"
#include "debug/framework/debug_menu_settings.h"
#include "engine/base/resources.h"

namespace Velmora {

REGISTER_COMPONENT(DebugPopup);
REGISTER_COMPONENT(DebugSceneController);

bool DebugPopup::OpenFor(engine::Scene& scene) {
    const auto settings = engine::Resources::Record<DebugMenuSettings>(DebugMenuSettings::k_path);
    const std::vector<std::string>* pages = settings->sceneMenus.Find(scene.Name());
    auto* popups = scene.GetContainer().Find<PopupManager>();
    if (!pages || !popups) return false;
    return popups->Push<DebugPopup>([pages](DebugPopup& popup) {
        for (const std::string& page : *pages) popup.Items().Add(page);
    }) != nullptr;
}

void DebugSceneController::Update() {
    // Asks only while no popup is active, so a second is not stacked on the first. A failed try is
    // simply repeated.
    if (m_popupManager->HasNoActivePopup()) DebugPopup::OpenFor(GetObject().GetScene());
}

}  // namespace Velmora
