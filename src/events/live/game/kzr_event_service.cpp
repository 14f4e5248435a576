/*
 * Starts the live events once for each loaded save, then steps them at the set interval; until
 * Initialize has run, Update only counts down.
 */
#include "events/live/game/kzr_event_service.h"

#include "core/utils/log_utils.h"
#include "engine/base/frame_time.h"

namespace Velmora {

void KZREventService::Initialize() {
    const int save = m_eventService.PlayerState().Generation();
    // A second call with the same save stops here, so it neither raises m_onReady nor empties the
    // inboxes again.
    if (m_isReady && m_save == save) return;
    m_save = save;
    m_eventService.UpdateEvents();
    m_isReady = true;
    LogUtils::Tell("that events are ready", [this] { m_onReady.Raise(); });
    m_eventService.UpdateEvents();
    // News from before nobody waits for any more.
    for (const KZREvent* event : m_eventService.GetAllEvents()) event->Inbox().ConsumeAllNotifications();
}

void KZREventService::Update() {
    m_untilUpdate -= engine::Time::UnscaledDelta();
    if (!m_isReady || m_untilUpdate > 0) return;
    m_untilUpdate = k_updateIntervalSeconds;
    m_eventService.UpdateEvents();
}

}  // namespace Velmora
