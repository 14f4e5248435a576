#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/event.h"
#include "engine/scene/camera.h"
#include "engine/scene/component.h"
#include "story/cinematics/orthographic_camera_data.h"

namespace Velmora::Content {
class CASK;
class ContentAbstractionSystem;
}  // namespace Velmora::Content

namespace Velmora::CinematicEngine {

class CinematicClipData;

// Which clip an event is about.
struct CinematicClipEventData {
    engine::Ref<CinematicClipData> ClipData;
    int ClipId = 0;
};

// Plays a little film: the clips of its template, one after the other. Everything else, such as bars, subtitles,
// sounds and taps, is a component of its own on the same template that follows the player's events.
//
//     CinematicPlayer* player = m_cinematics->Create("000_Intro");   // CinematicPlayer::Factory; null: there is none
//     player->OnSequenceFinished.Add(this, &Home::OnCinematicEnded);
//     player->PlaySequences();
//     ...                                                            // player->GetObject().Destroy() at the end
class CinematicPlayer : public engine::Component {
public:
    class Factory;
    class CustomFactory;

    engine::Event<const CinematicClipEventData&> OnClipStarted;
    engine::Event<const CinematicClipEventData&> OnClipFinished;  // not for the last clip, which stays as it ends
    engine::Event<> OnSequenceStarted;
    // Once for each time that it is played; after a skip too.
    engine::Event<> OnSequenceFinished;
    engine::Event<> OnSkipSignalReceived;

    void PlaySequences(int startClip = 0);
    // Ends with the sequence.
    engine::Routine PlaySequencesInRoutine(int startClip = 0);
    // On to the next clip; the last one ends the sequence.
    void SwitchToNext();
    void SkipScene() { SwitchToNext(); }
    // Shows nothing any more and reports the end.
    void SkipAll();
    // What a skip button sends; the last clip too, when it is nearly over.
    void SendSkipSignal();
    // Shows nothing any more, ready to be played again.
    void ResetAnimations();
    void DisableAll();
    void InvokeOnSequenceFinishedCallback();
    void CheckClipsFinished();

    int CurrentClip() const { return m_currentClip; }
    const std::vector<engine::Ref<CinematicClipData>>& GetClips() const { return Clips; }
    bool IsEnded() const { return m_currentClip >= static_cast<int>(Clips.size()); }
    bool IsLastClipPlaying() const { return static_cast<int>(Clips.size()) == m_currentClip + 1; }
    // Of the clip that plays; none behind the end.
    std::optional<CinematicClipEventData> GetCinematicData() const;
    engine::Camera* GetCamera() const { return CameraInstance; }
    const OrthographicCameraData& CachedCameraData() const { return m_cachedCameraData; }
    void DebugOutput(const std::string& text);
    void SetCASK(std::shared_ptr<Content::CASK> cask) { m_CASK = std::move(cask); }

protected:
    void OnCreated() override;
    void OnStart() override;

private:
    void EndActions();

    std::vector<engine::Ref<CinematicClipData>> Clips;
    bool DisableAutoPlay = false;
    bool Loop = false;
    engine::Ref<engine::Camera> CameraInstance;

    int m_currentClip = 0;
    OrthographicCameraData m_cachedCameraData;
    bool m_hasFinished = false;
    std::shared_ptr<Content::CASK> m_CASK;
    DESCRIBE(CinematicPlayer, (engine::Component), Clips, DisableAutoPlay, Loop, CameraInstance, SwitchToNext,
             SkipScene, SkipAll, SendSkipSignal, ResetAnimations, DisableAll, InvokeOnSequenceFinishedCallback,
             CheckClipsFinished, DebugOutput)
};

// What a cinematic needs goes by this name.
inline std::string ContentDependencyOf(const std::string& cinematicName) {
    return "Cinematic_" + cinematicName.substr(0, cinematicName.find('/'));
}

// Makes the player of a cinematic by its name.
class CinematicPlayer::Factory {
public:
    virtual ~Factory() = default;
    // Null when there is no such cinematic.
    virtual CinematicPlayer* Create(const std::string& cinematicName) = 0;
};

// Takes it from the game's content: CINEMATICS/NAME.prefab
class CinematicPlayer::CustomFactory : public CinematicPlayer::Factory {
public:
    explicit CustomFactory(Content::ContentAbstractionSystem& cas) : m_cas(cas) {}
    CinematicPlayer* Create(const std::string& cinematicName) override;
    static bool DoesCinematicAssetExist(const Content::ContentAbstractionSystem& cas, const std::string& cinematicName);
    static std::string GetAssetVirtualPath(const std::string& cinematicName);

private:
    Content::ContentAbstractionSystem& m_cas;
};

}  // namespace Velmora::CinematicEngine
