/*
 * Runs the clips of one object through a mixer and hands out handles to them, keeping for itself
 * the handle of the clip that was started by name.
 */
#include "engine/animation/clip_player.h"

#include <algorithm>

#include "engine/base/log.h"

namespace engine {

REGISTER_COMPONENT(ClipPlayer);

void ClipPlayer::Play(const std::string& name) {
    // The search comes before the removal, so an unknown name leaves the current clip running.
    // Empty slots are skipped.
    const auto found = std::find_if(m_clips.begin(), m_clips.end(), [&name](const auto& clip) {
        return clip && (name.empty() || clip->Name() == name);
    });
    if (found == m_clips.end()) {
        Log::Warning("{}: the ClipPlayer has no clip {}", GetObject().Path(), name);
        return;
    }
    m_played.Remove();
    m_played = Start(*found);
    ApplyNow();
}

// IsPlaying comes first, because GetClip gives null once the clip is gone.
bool ClipPlayer::IsPlaying(std::string_view name) const { return IsPlaying() && m_played.GetClip()->Name() == name; }

ClipHandle ClipPlayer::Start(std::shared_ptr<const Clip> clip) {
    if (!clip) return {};
    return {*this, m_mixer, m_mixer.Start(std::move(clip), GetObject())};
}

ClipHandle ClipPlayer::StartPaused(std::shared_ptr<const Clip> clip) {
    ClipHandle handle = Start(std::move(clip));
    // For a null clip the handle is empty and ignores the pause.
    handle.Pause();
    return handle;
}

void ClipPlayer::ApplyNow() {
    if (IsWorking()) m_mixer.WritePose();
}

void ClipPlayer::OnEnabled() {
    Animations::Add(*this);
    if (m_playsWhenEnabled) Play();
    // The object may be drawn before the next animation step.
    else ApplyNow();
}

}  // namespace engine
