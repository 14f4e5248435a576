/*
 * Fits a clip to the player's camera, runs its named callbacks and reports its end.
 * CinematicExitState turns the entering of its state into OnClipFinishState, which raises
 * OnFinish, and that makes CinematicPlayer go on to the next clip.
 */
#include "story/cinematics/cinematic_clip_data.h"

#include "core/utils/log_utils.h"
#include "engine/scene/object.h"

namespace Velmora::CinematicEngine {

REGISTER_COMPONENT(CinematicClipData);
REGISTER_COMPONENT(CinematicExitState);

void CinematicClipData::OnStart() {
    if (!Animator) Animator = GetObject().GetInChildren<engine::Animator>(true);
    const bool canEnd = GetObject().GetInChildren<CinematicExitState>(true) != nullptr;
    // A clip may also say itself that it is over.
    const bool saysSo = Animator && std::ranges::any_of(Animator->Controller()->States(), [](const auto& state) {
                            if (!state.clip) return false;
                            return std::ranges::any_of(state.clip->Events(), [](const auto& event) {
                                return event.call.ends_with("OnClipFinishState");
                            });
                        });
    // This only logs. Such a clip still plays, but the sequence would stay on it until something
    // else ends it.
    if (!canEnd && !saysSo) {
        LogUtils::ErrorLog(fmt::format("No exit state behaviour attached to {} on {}",
                                       Animator ? Animator->GetObject().Name() : "no animator", GetObject().Name()));
    }
}

// Bindings that share the name all run, in their order in the list; an unknown name does nothing.
void CinematicClipData::Trigger(const std::string& callbackName) {
    for (const CinematicCallbackBinding& binding : Callbacks) {
        if (binding.CallbackName == callbackName) binding.Callback.Run(GetObject());
    }
}

void CinematicClipData::FitInCamera(const OrthographicCameraData& camera) {
    // A clip made for a width of 20 and shown by a camera 10 wide is scaled by 0.5. If either
    // camera is invalid the scale is 1. The clip keeps its own z below, so its depth does not
    // change.
    const float scale = CameraData.IsValid() && camera.IsValid() ? camera.Width() / CameraData.Width() : 1;
    GetObject().SetWorldPosition({camera.Position.x, camera.Position.y, GetObject().WorldPosition().z});
    GetObject().SetScale(scale);
}

void CinematicExitState::OnCreated() {
    auto* animator = Get<engine::Animator>();
    if (!animator) return LogUtils::ErrorLog(GetObject().Path() + " has no animator whose state could end a clip");
    animator->StateEnteredEvent.Add(this, &CinematicExitState::OnStateEntered);
}

void CinematicExitState::OnStateEntered(int stateHash, int) {
    if (stateHash != engine::Animator::Hash(m_state)) return;
    if (auto* clip = GetObject().GetInParents<CinematicClipData>()) clip->OnClipFinishState();
    else LogUtils::ErrorLog("No CinematicClipData found");
}

}  // namespace Velmora::CinematicEngine
