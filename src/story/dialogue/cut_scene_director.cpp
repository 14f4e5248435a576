#include "story/dialogue/cut_scene_director.h"

#include "autotest/hooks/game_hooks.h"
#include "content/content_abstraction_system.h"
#include "core/audio/audio_mute_toggle.h"
#include "core/utils/log_utils.h"
#include "engine/scene/template.h"

namespace Velmora::DialogueSystem {

REGISTER_COMPONENT(CutSceneDirector);

namespace {

// Sets stand far from the world and from each other, since every camera shows all that lies before it.
constexpr float k_firstStage = 40000;
constexpr float k_betweenStages = 8000;

}  // namespace

// One scene with its set and how far it has come.
struct CutSceneDirector::CutSceneContext {
    SceneData Data;
    engine::Ref<ICutSceneSet> Set;
    engine::Routine Command;  // the one that is taking its time
    DialogueCallback OnDialogueComplete;
    bool DestroyOnComplete = true;
    bool IsEnding = false;
    bool DestroyRequested = false;
    std::size_t CurrentStep = 0;
    int Run = 0;  // each pause ends one

    // Plays on until something takes time; false at the end of the script. Throws what a command throws.
    bool PlayOn() {
        const int run = Run;
        while (Set) {
            if (!Command.IsDone() && Command.Step()) return true;
            // The command has put another scene on top, or ended everything.
            if (run != Run) return true;
            if (CurrentStep >= Data.DialogueCommands.size()) return false;
            IDialogueCommand* next = Data.DialogueCommands[CurrentStep++].get();
            if (auto* blocking = dynamic_cast<IBlockingDialogueCommand*>(next)) Command = blocking->Invoke(*Set);
            else if (auto* quick = dynamic_cast<INonBlockingDialogueCommand*>(next)) quick->Invoke(*Set);
        }
        return false;
    }
    // "DialogueFiles/E01C01T01, command 3 (ShowSpeech)", as people count.
    std::string Place() const {
        if (CurrentStep == 0) return Data.ScenePath;
        const IDialogueCommand& command = *Data.DialogueCommands[CurrentStep - 1];
        return fmt::format("{}, command {} ({})", Data.ScenePath, CurrentStep, engine::EnumName(command.CommandType()));
    }
};

CutSceneDirector::CutSceneDirector() = default;
CutSceneDirector::~CutSceneDirector() = default;

void CutSceneDirector::OnDestroyed() {
    // Who hid something for the dialogue hears of its end even when the whole scene goes.
    for (const Context& context : std::exchange(m_cutSceneContextStack, {})) {
        if (!std::exchange(context->DestroyRequested, true) && context->OnDialogueComplete)
            context->OnDialogueComplete(true);
    }
}

// --- beginning

void CutSceneDirector::StartScene(const DialogueSceneInfo& dialogueInfo, bool destroyOnComplete,
                                  DialogueCallback onDialogueComplete) {
    LET_TESTS_CALL(this);
    m_skipRequested = false;
    try {
        PushNewSceneContext(dialogueInfo, destroyOnComplete, onDialogueComplete, true);
    } catch (const std::exception& error) {
        LogUtils::ErrorLog(fmt::format("The dialogue can't be played: {}", error.what()));
        if (onDialogueComplete) onDialogueComplete(false);
    }
}

ICutSceneSet* CutSceneDirector::TryPushScene(const DialogueSceneInfo& dialogueInfo) {
    if (m_skipRequested) return nullptr;
    const Context pushed = PushNewSceneContext(dialogueInfo, true, {}, false);
    pushed->Set->ForceIntro();
    return pushed->Set;
}

CutSceneDirector::Context CutSceneDirector::PushNewSceneContext(const DialogueSceneInfo& dialogueInfo,
                                                                bool destroyOnComplete,
                                                                DialogueCallback onDialogueComplete,
                                                                bool playIntroAnimation) {
    const Context context = CreateSceneContext(dialogueInfo, playIntroAnimation);
    context->OnDialogueComplete = std::move(onDialogueComplete);
    context->DestroyOnComplete = destroyOnComplete;
    if (!m_cutSceneContextStack.empty()) {
        const Context below = m_cutSceneContextStack.back();
        StartRoutine(DelayedDialogHide(below, context), true);
        ++below->Run;
    }
    m_cutSceneContextStack.push_back(context);
    Notify(k_dialogueStartedEventID, context->Data.ScenePath);
    return context;
}

CutSceneDirector::Context CutSceneDirector::CreateSceneContext(const DialogueSceneInfo& dialogueInfo,
                                                               bool useIntroAnimation) {
    const auto context = std::make_shared<CutSceneContext>();
    context->Data = m_parser->FetchSceneData(dialogueInfo.scenePath);
    const std::string& path = context->Data.ScenePath;
    const engine::Template* set = engine::Template::Load(context->Data.SceneSetting);
    if (!set) throw engine::DataError(fmt::format("{}: there is no set \"{}\"", path, context->Data.SceneSetting));

    engine::Object& made = set->Instantiate(sceneOrigin ? sceneOrigin.Get() : &GetObject());
    context->Set = made.GetInChildren<ICutSceneSet>(true);
    const auto depth = static_cast<float>(m_cutSceneContextStack.size());
    made.SetWorldPosition({k_firstStage + depth * k_betweenStages, 0, made.WorldPosition().z});
    try {
        if (!context->Set) throw engine::DataError(fmt::format("{} is no set", context->Data.SceneSetting));
        context->Set->SetupScene({
            context->Data,
            std::make_unique<CutSceneResourceLoader>(*m_cas),
            *m_cas,
            *m_audioDispatcher,
            *m_bgmDispatcher,
            m_haptics.Find(),
            *this,
            useIntroAnimation,
            [self = engine::Ref(this), weak = std::weak_ptr(context)] {
                const Context ready = weak.lock();
                if (self && ready) self->OnSetupCompleted(ready);
            },
            [self = engine::Ref(this)] {
                if (self) self->SkipScene();
            },
        });
    } catch (const std::exception& error) {
        made.Destroy();
        throw engine::DataError(fmt::format("{}: {}", path, error.what()));
    }
    return context;
}

// The new set is never drawn before it had a frame to stage itself, and the old one goes when it appears.
engine::Routine CutSceneDirector::DelayedDialogHide(Context current, Context next) {
    if (next->Set) next->Set->SetRenderActive(false);
    co_await engine::NextFrame();
    if (next->DestroyRequested) co_return;
    if (current->Set) current->Set->SetVisible(false);
    if (next->Set) next->Set->SetRenderActive(true);
}

// --- playing

void CutSceneDirector::OnSetupCompleted(const Context& context) {
    if (!context->IsEnding) StartRoutine(RunScene(context), true);
}

engine::Routine CutSceneDirector::RunScene(Context context) {
    const int run = ++context->Run;
    while (PlayOn(*context)) {
        co_await engine::NextFrame();
        if (context->Run != run) co_return;
    }
    StopScene(context, false, m_cutSceneContextStack.size() > 1);
}

// A script that fails on the way has come to its end.
bool CutSceneDirector::PlayOn(CutSceneContext& context) {
    try {
        return context.PlayOn();
    } catch (const std::exception& error) {
        LogUtils::ErrorLog(fmt::format("{}: {}", context.Place(), error.what()));
        return false;
    }
}

// --- ending

void CutSceneDirector::SkipScene() {
    if (m_cutSceneContextStack.empty()) return;
    m_skipRequested = true;
    FullStop();
}

// The scene on top leaves the stage; those below, which nobody sees, end at once.
void CutSceneDirector::FullStop() {
    // From here on a new dialogue can begin.
    const std::vector<Context> stopped = std::exchange(m_cutSceneContextStack, {});
    for (auto context = stopped.rbegin(); context != stopped.rend(); ++context) {
        Stop(*context, *context == stopped.front(), true, context != stopped.rbegin());
    }
}

void CutSceneDirector::StopScene(const Context& context, bool skipped, bool skipDismiss) {
    const bool isRoot = !m_cutSceneContextStack.empty() && context == m_cutSceneContextStack.front();
    Stop(context, isRoot, skipped, skipDismiss);
}

void CutSceneDirector::Stop(Context context, bool isRoot, bool skipped, bool skipDismiss) {
    ++context->Run;
    // It may be leaving already when the player skips.
    if (!std::exchange(context->IsEnding, true) && isRoot) Notify(k_dialogueEndedEventID, context->Data.ScenePath);
    if (skipDismiss || !context->Set) return DestroyScene(context, skipped);
    context->Set->DismissScene([self = engine::Ref(this), context, skipped] {
        if (self) self->DestroyScene(context, skipped);
    });
}

void CutSceneDirector::DestroyScene(Context context, bool skipped) {
    if (std::exchange(context->DestroyRequested, true)) return;
    if (context->DestroyOnComplete && context->Set) context->Set->ShutdownScene();
    // Off the stack first, since the next dialogue may begin in the callback.
    if (!skipped) PopScene();
    if (context->OnDialogueComplete) context->OnDialogueComplete(skipped);
}

void CutSceneDirector::PopScene() {
    if (m_cutSceneContextStack.empty()) return;
    m_cutSceneContextStack.pop_back();
    if (m_cutSceneContextStack.empty()) return;
    const Context below = m_cutSceneContextStack.back();
    if (!below->Set) return;
    below->Set->SetVisible(true);
    below->Set->RestoreAfterPop();
    StartRoutine(RunScene(below), true);
}

void CutSceneDirector::Notify(const char* eventID, const std::string& scenePath) {
    m_eventNotifier->NotifyListeners({eventID, {{k_dialogueIDEventKey, scenePath}}});
}

}  // namespace Velmora::DialogueSystem
