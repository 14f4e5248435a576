#pragma once

#include "core/popups/abstract_popup_controller.h"
#include "debug/framework/debug_menu_items.h"
#include "engine/scene/scene.h"

namespace Velmora {

// A popup for testers that code fills:
//
//     m_popups->Enqueue<DebugPopup>([](DebugPopup& popup) {
//         popup.SetTitle("Harbour");
//         popup.Items().Add("HarbourPage");      // a page of the debug menu, or single things
//     });
class DebugPopup : public AbstractPopupController {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/Popups/Debug/DebugPopup";

    // With what Settings/DebugMenuSettings names for this scene; false when that is nothing, or the scene has no
    // popups.
    static bool OpenFor(engine::Scene& scene);

    DebugMenuItems& Items() const { return *m_content; }
    void SetTitle(const std::string& title) { m_title->SetText(title); }

protected:
    void OnBeginDismissing() override { m_content->Leave(); }

private:
    engine::Ref<DebugMenuItems> m_content;
    engine::Ref<engine::Label> m_title;
    DESCRIBE(DebugPopup, (AbstractPopupController), m_content, m_title)
};

// The scene in which a tester begins: its menu comes back whenever nothing else is open.
// ./play --scene DebugScene
class DebugSceneController : public engine::Component {
protected:
    void Update() override;

private:
    engine::Inject<PopupManager> m_popupManager;
    DESCRIBE(DebugSceneController, (engine::Component))
};

}  // namespace Velmora
