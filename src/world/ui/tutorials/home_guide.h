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
    // The button that leads to the tasks has no such mark yet.
    void SetNewTaskBadgeAllowed(bool) override {}
    void SetBackKeyClosesTaskList(bool closes) override;
    // Nor is there a list of hidden-object scenes.
    IClosable* HiddenObjectListPopup() const override { return nullptr; }

private:
    AbstractPopupController* TaskList() const;

    WorldBuilderUIController& m_ui;
    engine::Inject<PopupManager> m_popupManager;
};

}  // namespace Velmora
