/*
 * Offers the ways out of the debug scene, each passed on to the travel service, and a switch for
 * tutorials.
 */
#include "debug/framework/debug_menu_items.h"
#include "debug/framework/debug_travel.h"
#include "story/tutorials/tutorial_controller.h"

namespace Velmora {

namespace {

// Where a tester can go from the debug scene.
class StartPage : public DebugPage {
public:
    StartPage(DebugTravel& travel, const SceneSettings& scenes, Tutorial::TutorialController& tutorials)
        : m_travel(travel), m_scenes(scenes), m_tutorials(tutorials) {}

    void Populate(DebugMenuItems& items) override {
        items.BeginGrid();
        items.AddButton("Continue To World Builder", [this] { m_travel.GoHome(); });
        items.AddButton("Character Selector", [this] { m_travel.GoTo("Scenes/CharacterSelectorScene"); });
        // The scene name is read from the settings when the button is pressed, not when the page
        // is built.
        items.AddButton("Open Cinematic Test Scene", [this] { m_travel.GoTo(m_scenes.cinematicTestScene); });
        // The toggle reads and writes the controller's own flag, so the page holds no copy that
        // could differ from it.
        items.AddToggle(
            "Disable Tutorials", [this] { return m_tutorials.Disabled; },
            [this](bool disables) { m_tutorials.Disabled = disables; });
    }

private:
    DebugTravel& m_travel;
    const SceneSettings& m_scenes;
    Tutorial::TutorialController& m_tutorials;
};
REGISTER_DEBUG_PAGE(StartPage);

}  // namespace

}  // namespace Velmora
