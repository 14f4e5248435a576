#pragma once

#include "core/scenes/tutorial_watch.h"
#include "world/ui/hub/tabulated_popup.h"

namespace Velmora {

// The popup in which the player sees how the story stands: its tasks, its cases, its people. Each is a tab, listed in
// the popup's template:
//
//     {"tabID": "taskList", "tabSprite": "icons/tasks", "view": "Prefabs/UI/WorldBuilder/TaskPopupViews/TaskListView"}
class WorldBuilderHubPopup : public AbstractPopupController {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/WorldBuilder/WorldBuilderHub";

    // Before it opens; without them it opens its first tab.
    void SetLaunchParameters(TabLaunchParameters parameters) { m_launchParameters = std::move(parameters); }
    // While something is to be celebrated, there is no way past it.
    void HideControls();
    void SetTabSwitchesVisible(bool isVisible);
    // Whether the back key closes it; during a tutorial it never does.
    bool IsBackButtonEnabled = true;
    void OnBackButtonPressed() override;

    void Launch() override;
    bool IsPossibleToClosePopup() const override;

private:
    engine::Ref<TabulatedPopup> m_tabs;
    engine::Ref<engine::Object> m_tabSwitches;
    TabLaunchParameters m_launchParameters;
    engine::Inject<ITutorialWatch> m_tutorials;
    DESCRIBE(WorldBuilderHubPopup, (AbstractPopupController), m_tabs, m_tabSwitches)
};

}  // namespace Velmora
