#pragma once

#include "core/popups/popup_manager.h"
#include "world/scene/home_guide.h"
#include "world/ui/replays/home_replays.h"

namespace Velmora {

// Lets tutorials open the list of tasks and hide the interface.
class HomeGuide final : public IHomeGuide {
public:
    HomeGuide(WorldBuilderUIController& ui, HomeReplays& replays) : m_ui(ui), m_replays(replays) {}
    void SetInterfaceVisible(bool isVisible) override;
    bool IsTaskListOpen() const override;
    void PresentTaskList() override;
    void SetNewTaskBadgeAllowed(bool isAllowed) override;
    void SetBackKeyClosesTaskList(bool closes) override;
    IClosable* HiddenObjectListPopup() const override { return m_replays.OpenList(); }

private:
    AbstractPopupController* TaskList() const;

    WorldBuilderUIController& m_ui;
    HomeReplays& m_replays;
    engine::Inject<PopupManager> m_popupManager;
};

}  // namespace Velmora
