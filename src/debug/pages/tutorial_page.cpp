/*
 * Controls the screen mask by hand and starts tutorials from the library. A typed request waits in
 * the page until a button passes it to the mask. The tutorials come last, because filling the page
 * ends early when there is no library.
 */
#include "debug/framework/debug_menu_items.h"
#include "debug/framework/debug_menu_service.h"
#include "story/tutorials/guidance/screen_masking_system.h"
#include "story/tutorials/tutorial_controller.h"
#include "story/tutorials/tutorial_library.h"

namespace Velmora {

namespace {

// Every tutorial, to play it again here, and the darkness that they use.
class TutorialsPage : public DebugPage {
public:
    TutorialsPage(Tutorial::TutorialController& tutorials, ScreenMaskingSystem& mask, DebugMenuService& menu)
        : m_tutorials(tutorials), m_mask(mask), m_menu(menu) {}

    void Populate(DebugMenuItems& items) override {
        items.BeginRow();
        items.AddText("Darkness");
        for (const auto& [name, state] : {std::pair("Auto", ScreenMaskingSystem::MaskState::Auto),
                                          std::pair("On", ScreenMaskingSystem::MaskState::On),
                                          std::pair("Off", ScreenMaskingSystem::MaskState::Off)})
            items.AddButton(name, [this, state = state] { m_mask.SetState(state); });
        items.BeginRow();
        // Typing only stores the text; the mask hears of it when the next button is pressed.
        items.AddInput("@Boosts/Hammer", [this](const std::string& request) { m_request = request; });
        items.AddButton("Light this", [this] { m_mask.AddUnmaskedObjectRequest(m_request); });
        items.AddButton("Light nothing", [this] { m_mask.ClearUnmaskedObjectRequests(); });
        const Tutorial::TutorialLibrary* library = m_tutorials.Library();
        // The mask controls are already in place here, so they can be used without a library.
        if (!library) return items.AddLongText([] { return "There are no tutorials before the game has started."; });
        items.AddFilter("Name");
        items.BeginGrid();
        for (const Tutorial::TutorialModel& tutorial : *library) {
            const std::string& id = tutorial.TutorialID;
            // The done mark is worked out while the page is being filled, so the label keeps it
            // until Populate runs again. The callback captures its own copy of the id and needs no
            // reference into the library.
            items.AddButton(m_tutorials.IsTutorialComplete(id) ? id + " (done)" : id, [this, id] {
                m_menu.CloseDebugMenu();
                m_tutorials.PlayTutorial(id);
            });
        }
    }

private:
    Tutorial::TutorialController& m_tutorials;
    ScreenMaskingSystem& m_mask;
    DebugMenuService& m_menu;
    std::string m_request;
};
REGISTER_DEBUG_PAGE(TutorialsPage);

}  // namespace

}  // namespace Velmora
