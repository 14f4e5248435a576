#pragma once

#include "core/popups/popup_manager.h"
#include "world/scene/home_guide.h"
#include "world/ui/replays/home_replays.h"

namespace Velmora {

class WorldBuilderHubPopup;
class WorldBuilderUIController;

// Lets tutorials open the list of tasks, and hide the interface or single buttons of it.
class HomeGuide final : public IHomeGuide {
public:
    HomeGuide(WorldBuilderUIController& ui, HomeReplays& replays) : m_ui(ui), m_replays(replays) {}
    void SetInterfaceVisible(bool isVisible) override;
    bool IsTaskListOpen() const override;
    void PresentTaskList() override;
    void SetNewTaskBadgeAllowed(bool isAllowed) override;
    void SetBackKeyClosesTaskList(bool closes) override;
    IClosable* HiddenObjectListPopup() const override { return m_replays.OpenList(); }

    // Who has the tasks in one of its tabs; none while it isn't open.
    WorldBuilderHubPopup* Hub() const;
    WorldBuilderUIController& Interface() const { return m_ui; }

private:
    WorldBuilderUIController& m_ui;
    HomeReplays& m_replays;
    engine::Inject<PopupManager> m_popupManager;
};

}  // namespace Velmora
