/*
 * Plays the clips of a cinematic one after another. OnCreated hides them and listens for the end
 * of each; PlaySequences starts one, SwitchToNext goes on from clip to clip, and EndActions
 * follows the last. Sound, bars and subtitles keep up through the events raised here.
 * m_hasFinished keeps the end from being told twice when a skip signal comes before the last clip
 * is over. CustomFactory makes a player from its prefab.
 */
#include "story/cinematics/cinematic_player.h"

#include "autotest/hooks/game_hooks.h"
#include "content/view/cask_self_destruct.h"
#include "core/utils/log_utils.h"
#include "engine/scene/expected_pictures.h"
#include "engine/scene/template.h"
#include "engine/ui/sprite_drawable.h"
#include "story/cinematics/cinematic_clip_data.h"

namespace Velmora::CinematicEngine {

REGISTER_COMPONENT(CinematicPlayer);

void CinematicPlayer::OnCreated() {
    LET_TESTS_CALL(this);
    DisableAll();
    // Must come before the loop, which fits each clip to this camera.
    if (CameraInstance) m_cachedCameraData = OrthographicCameraData::Of(*CameraInstance);
    for (const auto& clip : Clips) {
        if (!clip) continue;
        clip->OnFinish.Add(this, &CinematicPlayer::SwitchToNext);
        clip->FitInCamera(m_cachedCameraData);
    }
}

void CinematicPlayer::OnStart() {
    if (!DisableAutoPlay) PlaySequences();
}

void CinematicPlayer::DisableAll() {
    for (const auto& clip : Clips) {
        if (clip) clip->Disable();
    }
}

// Having a value does not mean having a clip: an entry of Clips may be empty, so callers check
// ClipData too.
std::optional<CinematicClipEventData> CinematicPlayer::GetCinematicData() const {
    if (IsEnded()) return std::nullopt;
    return CinematicClipEventData{Clips[static_cast<std::size_t>(m_currentClip)], m_currentClip};
}

void CinematicPlayer::PlaySequences(int startClip) {
    ResetAnimations();
    // Set after ResetAnimations, which puts the index back to 0.
    m_currentClip = startClip;
    const auto data = GetCinematicData();
    if (data && data->ClipData) data->ClipData->Play();
    else LogUtils::WarningLog("No animation sequences found");
    // The sequence is announced before its first clip, and even when there was nothing to play.
    OnSequenceStarted.Raise();
    TELL_TESTS(Rivet::RivetEventDefs::Cinematics::CinematicsStartedEvent{.SceneName = GetObject().Name()});
    if (data) OnClipStarted.Raise(*data);
}

engine::Routine CinematicPlayer::PlaySequencesInRoutine(int startClip) {
    const auto isFinished = std::make_shared<bool>(false);
    // Added before playing starts, so that an early finish is not missed. The flag's address is
    // the key for removing the listener, and the listener's own share keeps the flag alive.
    OnSequenceFinished.Add(isFinished.get(), [isFinished] { *isFinished = true; });
    PlaySequences(startClip);
    const auto finished = engine::Until([isFinished] { return *isFinished; });
    co_await finished;
    OnSequenceFinished.RemoveAll(isFinished.get());
}

void CinematicPlayer::SwitchToNext() {
    // The last clip is not disabled here, so its final picture stays on the screen.
    if (m_currentClip + 1 >= static_cast<int>(Clips.size())) return EndActions();
    const CinematicClipEventData old = *GetCinematicData();
    if (old.ClipData) old.ClipData->Disable();
    ++m_currentClip;
    const CinematicClipEventData next = *GetCinematicData();
    if (next.ClipData) next.ClipData->Play();
    // By now the next clip is active and m_currentClip points to it; listeners learn the old one
    // from the event's data.
    OnClipFinished.Raise(old);
    OnClipStarted.Raise(next);
}

void CinematicPlayer::EndActions() {
    if (Loop) PlaySequences();
    InvokeOnSequenceFinishedCallback();
}

void CinematicPlayer::InvokeOnSequenceFinishedCallback() {
    if (!std::exchange(m_hasFinished, true)) OnSequenceFinished.Raise();
}

// Tells the end but stops nothing: the current clip plays on, and its own end is then not reported
// a second time.
void CinematicPlayer::SendSkipSignal() {
    OnSkipSignalReceived.Raise();
    InvokeOnSequenceFinishedCallback();
}

void CinematicPlayer::CheckClipsFinished() {
    if (IsEnded()) EndActions();
}

void CinematicPlayer::ResetAnimations() {
    m_hasFinished = false;
    m_currentClip = 0;
    DisableAll();
}

// Unlike SendSkipSignal, this hides all clips at once and raises the finish even if it was already
// told.
void CinematicPlayer::SkipAll() {
    ResetAnimations();
    OnSequenceFinished.Raise();
}

void CinematicPlayer::DebugOutput(const std::string& text) {
    LogUtils::WarningLog(fmt::format("Output text: {}, clip: {},object: {}", text, m_currentClip, GetObject().Name()));
}

// --- making one

namespace {

// Beside the world, since every camera shows all that lies before it.
constexpr float k_positionBias = -40000;

}  // namespace

std::string CinematicPlayer::CustomFactory::GetAssetVirtualPath(const std::string& cinematicName) {
    return fmt::format("CINEMATICS/{}.prefab", cinematicName);
}

bool CinematicPlayer::CustomFactory::DoesCinematicAssetExist(const Content::ContentAbstractionSystem& cas,
                                                             const std::string& cinematicName) {
    return cas.GetVirtualResourceInfo(GetAssetVirtualPath(cinematicName)) != nullptr;
}

// Gives null when the prefab is not found or has no CinematicPlayer; in the second case the object
// already made is destroyed again.
CinematicPlayer* CinematicPlayer::CustomFactory::Create(const std::string& cinematicName) {
    const auto cask = std::make_shared<Content::CASK>(m_cas);
    const auto found = cask->LoadAsset<const engine::Template>(GetAssetVirtualPath(cinematicName));
    if (!found) return nullptr;
    engine::Object& made = found->Instantiate(nullptr, [](engine::Object& object) {
        object.SetWorldPosition({k_positionBias, 0, 0});
    });
    Content::CASKSelfDestruct::AttachCASKAsSelfDestructing(&made, cask);
    // Later clips would stop for theirs.
    for (const auto* drawable : made.GetAll<engine::SpriteDrawable>()) {
        if (const engine::SpriteRef& sprite = drawable->GetSprite()) engine::ExpectPicture(sprite);
    }
    auto* player = made.Get<CinematicPlayer>();
    if (player) return player;
    LogUtils::ErrorLog(GetAssetVirtualPath(cinematicName) + " has no CinematicPlayer");
    made.Destroy();
    return nullptr;
}

}  // namespace Velmora::CinematicEngine
