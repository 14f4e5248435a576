/*
 * Opens the replay list over the home screen when the UI asks for it. The installer creates the
 * one instance at the start, and its constructor subscribes PresentList to the request, so nobody
 * has to call it.
 */
#include "world/ui/replays/home_replays.h"

#include "engine/scene/scene.h"
#include "world/scene/held_screen.h"
#include "world/story/world_builder_task_controller.h"
#include "world/ui/replays/hog_hub_popup.h"
#include "world/ui/world_builder_ui_controller.h"

namespace Velmora {

namespace {

void BindHomeReplays(engine::Container& container) { container.Single<HomeReplays>().AtStart(); }
REGISTER_INSTALLER(WorldBuilder, BindHomeReplays);

}  // namespace

HomeReplays::HomeReplays(WorldBuilderUIController& ui, WorldBuilderTaskController& taskController,
                         WorldBuilderSessionState& session)
    : m_ui(ui), m_taskController(taskController), m_session(session) {
    ui.OnHogListRequested.Add(this, &HomeReplays::PresentList);
}

AbstractPopupController* HomeReplays::OpenList() const { return m_popup; }

void HomeReplays::PresentList(const std::string& focusedLevel) {
    // The request is used up even if no list opens below, because one is open already or a task is
    // active.
    m_session.RequestPresentHogList = false;
    if (m_popup || m_taskController.HasActiveTask()) return;
    // The setup reads focusedLevel by reference, so it has to run before PresentList returns.
    m_popup = m_popupManager->Enqueue<HOGHubPopup>([&](HOGHubPopup& popup) {
        popup.SetFocusedLevel(focusedLevel);
        HeldScreen::WhileOpen(popup, m_ui, WorldBuilderUIMode::HogReplayListMode);
    });
}

}  // namespace Velmora
