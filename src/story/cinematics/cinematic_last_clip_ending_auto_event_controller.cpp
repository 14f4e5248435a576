/*
 * Adds an event near the end of an animator's last clip that calls SendSkipEvent, and so the
 * player's SendSkipSignal.
 */
#include "story/cinematics/cinematic_last_clip_ending_auto_event_controller.h"

#include <algorithm>

#include "engine/animation/animator.h"

namespace Velmora::CinematicEngine {

REGISTER_COMPONENT(CinematicLastClipEndingAutoEventController);

void CinematicLastClipEndingAutoEventController::OnStart() {
    m_cinematicPlayer = GetObject().GetInParents<CinematicPlayer>();
    auto* animator = Get<engine::Animator>();
    if (!AddEventAutomatically || m_eventAdded || !animator || !animator->Controller()) return;
    const engine::AnimatorController::State* last = nullptr;
    // Last means last in the controller's list of states, whatever the transitions say; states
    // without a clip are passed over.
    for (const auto& state : animator->Controller()->States()) {
        if (state.clip) last = &state;
    }
    if (!last) return;
    // A copy, since other objects may play the same clip.
    auto own = std::make_shared<engine::Clip>(*last->clip);
    // With an offset of 1, a clip of 5 seconds gets the event at 4, and one of half a second at 0.
    own->AddEvent({std::max(0.0f, own->Length() - EventTimeEndOffset), "SendSkipEvent", nullptr});
    animator->SetClip(last->name, std::move(own));
    m_eventAdded = true;
}

void CinematicLastClipEndingAutoEventController::SendSkipEvent() {
    if (m_cinematicPlayer) m_cinematicPlayer->SendSkipSignal();
}

}  // namespace Velmora::CinematicEngine
