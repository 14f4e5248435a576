#pragma once

#include "core/popups/popup_manager.h"
#include "core/scenes/world_builder_session_state.h"

namespace Velmora {

class HOGHubPopup;
class WorldBuilderTaskController;
class WorldBuilderUIController;

// Opens the list of hidden-object scenes to play again, whoever asks for it: the player, a popup that has nothing
// better to offer, or the scene to which a replay has led.
class HomeReplays : public engine::Tracked {
public:
    HomeReplays(WorldBuilderUIController& ui, WorldBuilderTaskController& taskController,
                WorldBuilderSessionState& session);

    AbstractPopupController* OpenList() const;

private:
    void PresentList(const std::string& focusedLevel);

    WorldBuilderUIController& m_ui;
    WorldBuilderTaskController& m_taskController;
    WorldBuilderSessionState& m_session;
    engine::Inject<PopupManager> m_popupManager;
    engine::Ref<HOGHubPopup> m_popup;
};

}  // namespace Velmora
