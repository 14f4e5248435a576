#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "core/audio/background_music_dispatcher.h"
#include "core/utils/event_notifier.h"
#include "engine/scene/component.h"
#include "story/dialogue/cut_scene_set.h"
#include "story/dialogue/dialogue_scene_info.h"
#include "story/dialogue/script/cut_scene_parser.h"
#include "story/dialogue/script/cut_scene_resource_loader.h"

namespace Velmora::DialogueSystem {

// Plays dialogues: reads the script, puts up its set, and runs one command after the other. A scene may open another
// on top of itself and goes on when that one has ended.
//
//     m_director->StartScene({"DialogueFiles/E01C01T01"}, true, [this](bool skipped) { ShowInterface(); });
//
// The callback always comes, once: whoever hides the interface for a dialogue gets it back whatever happens. A script
// that can't be read is logged with its place and ends at once; one that fails on the way ends there.
// Stands in the scene with a part named by "sceneOrigin", under which the sets go.
class CutSceneDirector : public engine::Component, public IPushDialogueScene {
public:
    using DialogueCallback = std::function<void(bool skipped)>;

    // Raised with the script's path under k_dialogueIDEventKey, for the dialogue itself and for every scene it opens.
    static constexpr const char* k_dialogueStartedEventID = "OnDialogueStarted";
    // Raised for the dialogue itself.
    static constexpr const char* k_dialogueEndedEventID = "OnDialogueEnded";
    static constexpr const char* k_dialogueIDEventKey = "DialogueID";

    CutSceneDirector();
    ~CutSceneDirector() override;

    // Without `destroyOnComplete` the set stays where it is at the end.
    void StartScene(const DialogueSceneInfo& dialogueInfo, bool destroyOnComplete = true,
                    DialogueCallback onDialogueComplete = {});
    ICutSceneSet* TryPushScene(const DialogueSceneInfo& dialogueInfo) override;
    // Ends the whole dialogue, whatever is going on.
    void SkipScene();
    bool IsPlaying() const { return !m_cutSceneContextStack.empty(); }

protected:
    void OnDestroyed() override;

private:
    struct CutSceneContext;
    using Context = std::shared_ptr<CutSceneContext>;

    Context PushNewSceneContext(const DialogueSceneInfo& dialogueInfo, bool destroyOnComplete,
                                DialogueCallback onDialogueComplete, bool playIntroAnimation);
    Context CreateSceneContext(const DialogueSceneInfo& dialogueInfo, bool useIntroAnimation);
    engine::Routine DelayedDialogHide(Context current, Context next);
    void OnSetupCompleted(const Context& context);
    engine::Routine RunScene(Context context);
    static bool PlayOn(CutSceneContext& context);
    void StopScene(const Context& context, bool skipped, bool skipDismiss);
    void FullStop();
    void Stop(Context context, bool isRoot, bool skipped, bool skipDismiss);
    void DestroyScene(Context context, bool skipped);
    void PopScene();
    void Notify(const char* eventID, const std::string& scenePath);

    engine::Ref<engine::Object> sceneOrigin;
    engine::Inject<CutSceneParser> m_parser;
    engine::Inject<EventNotifier> m_eventNotifier;
    engine::Inject<AudioDispatcher> m_audioDispatcher;
    engine::Inject<BackgroundMusicDispatcher> m_bgmDispatcher;
    engine::Inject<Content::ContentAbstractionSystem> m_cas;
    engine::Inject<IHapticFeedbackService> m_haptics;

    std::vector<Context> m_cutSceneContextStack;  // the last one is seen
    bool m_skipRequested = false;
    DESCRIBE(CutSceneDirector, (engine::Component), sceneOrigin, SkipScene)
};

}  // namespace Velmora::DialogueSystem
