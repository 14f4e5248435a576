#pragma once

#include "core/popups/popup_manager.h"
#include "world/scene/home_guide.h"

namespace Velmora {

class WorldBuilderUIController;

// Lets tutorials open the list of tasks and hide the interface.
class HomeGuide final : public IHomeGuide {
public:
    explicit HomeGuide(WorldBuilderUIController& ui) : m_ui(ui) {}
    void SetInterfaceVisible(bool isVisible) override;
    bool IsTaskListOpen() const override;
    void PresentTaskList() override;
    void SetNewTaskBadgeAllowed(bool isAllowed) override;
    void SetBackKeyClosesTaskList(bool closes) override;
    // There is no list of hidden-object scenes yet.
    IClosable* HiddenObjectListPopup() const override { return nullptr; }

private:
    AbstractPopupController* TaskList() const;

    WorldBuilderUIController& m_ui;
    engine::Inject<PopupManager> m_popupManager;
};

}  // namespace Velmora
