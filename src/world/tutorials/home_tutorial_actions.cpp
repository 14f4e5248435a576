// Steps that tell the story, and those about the home scene. Without a home scene these do nothing.

#include "content/content_gate.h"
#include "content/resource_cleanup_service.h"
#include "core/scenes/scene_context_resolver.h"
#include "core/scenes/world_builder_session_state.h"
#include "core/utils/log_utils.h"
#include "engine/scene/scene.h"
#include "engine/scene/template.h"
#include "story/cinematics/cinematic_player.h"
#include "story/dialogue/cut_scene_director.h"
#include "story/tutorials/tutorial_action.h"
#include "world/choices/world_builder_controller.h"
#include "world/scene/held_screen.h"
#include "world/scene/home_guide.h"
#include "world/view/world_view.h"

namespace Velmora {

namespace {

using namespace Tutorial;
using Core::Utils::SceneContextResolver;

// The world and its interface, gone for as long as this lives.
class HiddenHome {
public:
    // Members are set up in the order of their declaration: the scope is kept, the interface goes
    // into UIHiddenMode, and the scene active now is remembered. The body then switches off the
    // world view.
    explicit HiddenHome(SceneContextResolver& scene)
        : m_scene(scene),
          m_screen(scene.TryResolve<IWorldBuilderUI>(), WorldBuilderUIMode::UIHiddenMode),
          m_home(&engine::Scenes::Active()) {
        SetWorldActive(false);
    }
    // The world comes back only if the remembered scene still exists and is still the active one.
    // After a change of scene this does nothing to the world, so a home loaded meanwhile is not
    // switched on by an old holder. The body runs before the members are destroyed, so the world
    // is on again before m_screen goes.
    ~HiddenHome() {
        if (m_home && m_home.Get() == &engine::Scenes::Active()) SetWorldActive(true);
    }
    // A copy would switch the world on at its own end, while another holder still means to keep it
    // hidden.
    HiddenHome(const HiddenHome&) = delete;
    HiddenHome& operator=(const HiddenHome&) = delete;

private:
    void SetWorldActive(bool isActive) const {
        if (auto* world = m_scene.TryResolve<WorldBuilderController>()) world->SceneWorldView().SetActive(isActive);
    }
    SceneContextResolver& m_scene;
    HeldScreen m_screen;
    engine::Ref<engine::Scene> m_home;
};

// --- the story

// Base of steps whose content may have to be fetched first.
template <class Class, TutorialActionType Type>
class TutorialActionGatedBase : public TutorialWait<Class, Type> {
public:
    // The steps below supply only a name and PostGateAsync; the order is fixed here. The stay is a
    // local of the routine, so it lasts from the fetch through the whole step and is still held
    // when cleanup is requested. An exception from the step skips that request, but the stay still
    // ends with the routine.
    engine::Routine InvokeAsync() final {
        const Content::GatedStay stay(m_gate.Find(), CreateDependency());
        co_await stay.Begin();
        co_await PostGateAsync();
        if (m_cleanup) m_cleanup->TryScheduleCleanupForReason(Content::ResourceCleanupRequestReason::PostFeature);
    }

protected:
    virtual std::string CreateDependency() const = 0;  // its name
    virtual engine::Routine PostGateAsync() = 0;

private:
    engine::Inject<Content::IContentGate> m_gate;
    engine::Inject<Content::ResourceCleanupService> m_cleanup;
};

// Holds the tutorial until the film has finished, was skipped, or its player is gone.
class TutorialActionShowCinematics
    : public TutorialActionGatedBase<TutorialActionShowCinematics, TutorialActionType::ShowCinematics> {
public:
    MentionedNames Mentions() const override { return {{NamedThing::Cinematic, Path}}; }

protected:
    std::string CreateDependency() const override { return CinematicEngine::ContentDependencyOf(Path); }
    // Locals are destroyed in reverse order, and this routine relies on it: the home is shown
    // again first, and only then is the film's object destroyed. Keep the film declared before the
    // hidden home.
    engine::Routine PostGateAsync() override {
        // It leaves the screen with this routine, whatever ends that.
        struct Film {
            // The player may already have been destroyed from elsewhere, for example with its
            // scene, so the reference is tested first.
            ~Film() {
                if (player) player->GetObject().Destroy();
            }
            engine::Ref<CinematicEngine::CinematicPlayer> player;
        } const film{m_cinematics->Create(Path)};
        // A film that can't be created costs the player this step and no more: it is logged and
        // the step ends normally. This comes before the home is hidden, so nothing flickers.
        if (!film.player) {
            LogUtils::ErrorLog("There is no cinematic " + Path);
            co_return;
        }
        const HiddenHome hidden(*m_scene);
        // The flag is shared with both handlers, because a signal may arrive after this routine
        // and its locals are gone. Skipping sets the same flag as the regular end.
        const auto isFinished = std::make_shared<bool>(false);
        film.player->OnSequenceFinished.Add(this, [isFinished] { *isFinished = true; });
        film.player->OnSkipSignalReceived.Add(this, [isFinished] { *isFinished = true; });
        // Started only after both handlers are attached, so that an end or a skip reported during
        // this very call is not missed.
        film.player->PlaySequences();
        while (film.player && !*isFinished) co_await engine::NextFrame();
    }

private:
    std::string Path;
    engine::Inject<CinematicEngine::CinematicPlayer::Factory> m_cinematics;
    engine::Inject<SceneContextResolver> m_scene;
    DESCRIBE(TutorialActionShowCinematics, (), Path)
};
REGISTER_TUTORIAL_ACTION(TutorialActionShowCinematics);

// Holds the tutorial until the dialogue is over. With a home interface in the scene, that presents
// it; anywhere else a director is made for this one dialogue and removed afterwards.
class TutorialActionShowDialogue
    : public TutorialActionGatedBase<TutorialActionShowDialogue, TutorialActionType::ShowDialogue> {
public:
    MentionedNames Mentions() const override { return {{NamedThing::Dialogue, dialogueInfo.NormalisedPath()}}; }

protected:
    std::string CreateDependency() const override { return dialogueInfo.ContentDependency(); }
    engine::Routine PostGateAsync() override {
        if (auto* home = m_scene->TryResolve<IWorldBuilderUI>()) {
            // The home calls done when it has finished with the dialogue, and the wait ends with
            // that call. The lambda may capture by reference since the routine's locals stay alive
            // across the wait.
            co_await engine::UntilDone([&](auto done) { home->PresentDialogue(dialogueInfo, true, done); });
            co_return;
        }
        // Shared for the same reason as with the film: the director's callback may outlive this
        // routine.
        const auto isFinished = std::make_shared<bool>(false);
        // Other scenes get a stage for it.
        const auto stage =
            engine::Template::FromJson(engine::ParseJson(R"({"CutSceneDirector": {}})", "Stage"), "Stage");
        // The reference turns empty when the object is destroyed, for instance by a change of
        // scene. The loop below ends then too, and the object is destroyed here only if it is
        // still there.
        const engine::Ref<engine::Object> director = &stage->Instantiate();
        director->Get<DialogueSystem::CutSceneDirector>()->StartScene(dialogueInfo, true,
                                                                      [isFinished](bool) { *isFinished = true; });
        while (director && !*isFinished) co_await engine::NextFrame();
        if (director) director->Destroy();
    }

private:
    DialogueSystem::DialogueSceneInfo dialogueInfo;
    engine::Inject<SceneContextResolver> m_scene;
    DESCRIBE(TutorialActionShowDialogue, (), dialogueInfo)
};
REGISTER_TUTORIAL_ACTION(TutorialActionShowDialogue);

// --- the home scene

class TutorialActionHideWorldBuilder
    : public TutorialAction<TutorialActionHideWorldBuilder, TutorialActionType::HideWorldBuilder> {
public:
    // The home disappears at once, as the holder is made while the arguments are built. It sits in
    // a shared pointer because it can't be copied, while a stored function may have to be. Whether
    // the stored function is called or merely dropped, the holder goes with it and the home
    // returns.
    void InvokeSync() override {
        Restraints().Hold("Home", [hidden = std::make_shared<HiddenHome>(*m_scene)]() mutable { hidden.reset(); });
    }

private:
    engine::Inject<SceneContextResolver> m_scene;
    DESCRIBE(TutorialActionHideWorldBuilder, ())
};
REGISTER_TUTORIAL_ACTION(TutorialActionHideWorldBuilder);

// Counterpart of TutorialActionHideWorldBuilder. The two find each other only through the key
// "Home", so it must be the same text in both.
class TutorialActionShowWorldBuilder
    : public TutorialAction<TutorialActionShowWorldBuilder, TutorialActionType::ShowWorldBuilder> {
public:
    // Nobody hides it any more.
    void InvokeSync() override { Restraints().Forget("Home"); }
    DESCRIBE(TutorialActionShowWorldBuilder, ())
};
REGISTER_TUTORIAL_ACTION(TutorialActionShowWorldBuilder);

class TutorialActionTryShowTaskList
    : public TutorialAction<TutorialActionTryShowTaskList, TutorialActionType::TryShowTaskList> {
public:
    // A list that is already open is left as it is. The step doesn't wait for the player to close
    // the list.
    void InvokeSync() override {
        auto* home = m_scene->TryResolve<IHomeGuide>();
        if (home && !home->IsTaskListOpen()) home->PresentTaskList();
    }

private:
    engine::Inject<SceneContextResolver> m_scene;
    DESCRIBE(TutorialActionTryShowTaskList, ())
};
REGISTER_TUTORIAL_ACTION(TutorialActionTryShowTaskList);

class TutorialActionDisableNewTaskCallToAction
    : public TutorialAction<TutorialActionDisableNewTaskCallToAction, TutorialActionType::DisableNewTaskCallToAction> {
public:
    // Unlike the hiding of the home, this leaves nothing with Restraints() that would allow the
    // badge again.
    void InvokeSync() override {
        if (auto* home = m_scene->TryResolve<IHomeGuide>()) home->SetNewTaskBadgeAllowed(false);
    }

private:
    engine::Inject<SceneContextResolver> m_scene;
    DESCRIBE(TutorialActionDisableNewTaskCallToAction, ())
};
REGISTER_TUTORIAL_ACTION(TutorialActionDisableNewTaskCallToAction);

class TutorialActionDisablePresentTaskListAfterOOS
    : public TutorialAction<TutorialActionDisablePresentTaskListAfterOOS,
                            TutorialActionType::DisablePresentTaskListAfterOOS> {
public:
    // The flag belongs to the session and not to an object of the scene, so this also takes effect
    // when no home is loaded.
    void InvokeSync() override { m_session->RequestPresentTaskList = false; }

private:
    engine::Inject<WorldBuilderSessionState> m_session;
    DESCRIBE(TutorialActionDisablePresentTaskListAfterOOS, ())
};
REGISTER_TUTORIAL_ACTION(TutorialActionDisablePresentTaskListAfterOOS);

class TutorialActionSetHardwareBackButtonEnabledStateForTaskList
    : public TutorialAction<TutorialActionSetHardwareBackButtonEnabledStateForTaskList,
                            TutorialActionType::SetHardwareBackButtonEnabledStateForTaskList> {
public:
    // The key is set first, then its undoing is arranged. With setActive false, a function that
    // lets the key close the list again is held under "BackKey"; with true there is nothing left
    // to undo, so that entry is forgotten. The function captures the resolver and not this step,
    // so the resolver must outlive the restraint.
    void InvokeSync() override {
        SetBackKeyCloses(*m_scene, setActive);
        if (setActive) Restraints().Forget("BackKey");
        else Restraints().Hold("BackKey", [scene = &*m_scene] { SetBackKeyCloses(*scene, true); });
    }

private:
    // The guide is looked up at each call, since the home may have been replaced or unloaded
    // between the step and its undoing.
    static void SetBackKeyCloses(SceneContextResolver& scene, bool closes) {
        if (auto* home = scene.TryResolve<IHomeGuide>()) home->SetBackKeyClosesTaskList(closes);
    }

    // A step whose data leaves this out takes the key away.
    bool setActive = false;
    engine::Inject<SceneContextResolver> m_scene;
    DESCRIBE(TutorialActionSetHardwareBackButtonEnabledStateForTaskList, (), setActive)
};
REGISTER_TUTORIAL_ACTION(TutorialActionSetHardwareBackButtonEnabledStateForTaskList);

class TutorialActionSetPopupClosableByUser
    : public TutorialAction<TutorialActionSetPopupClosableByUser, TutorialActionType::SetPopupClosableByUser> {
public:
    // The names are what the data may write, so renaming one breaks the steps that use it.
    enum class PopupType { Invalid, HOGHubPopUp };
    DESCRIBE_NESTED_ENUM(PopupType, Invalid, HOGHubPopUp)

    void InvokeSync() override {
        // Invalid is also the default, so data that names no popup fails here, before anything has
        // been changed.
        if (popupType == PopupType::Invalid) {
            throw std::invalid_argument(
                "Unable to get popup type in TutorialActionSetActiveStateOfPopupCloseButtons action");
        }
        SetClosable(*m_scene, setActive);
        if (setActive) Restraints().Forget("ClosablePopup");
        else Restraints().Hold("ClosablePopup", [scene = &*m_scene] { SetClosable(*scene, true); });
    }

private:
    // Takes no popup type, because HOGHubPopUp is the only valid one. A further type would have to
    // be passed in and told apart here. If the home or the popup is gone, as it may be when the
    // restraint is undone, nothing happens.
    static void SetClosable(SceneContextResolver& scene, bool isClosable) {
        auto* home = scene.TryResolve<IHomeGuide>();
        if (IClosable* popup = home ? home->HiddenObjectListPopup() : nullptr) popup->SetIsClosableByUser(isClosable);
    }

    PopupType popupType = PopupType::Invalid;
    bool setActive = false;
    engine::Inject<SceneContextResolver> m_scene;
    DESCRIBE(TutorialActionSetPopupClosableByUser, (), popupType, setActive)
};
REGISTER_TUTORIAL_ACTION(TutorialActionSetPopupClosableByUser);

}  // namespace

}  // namespace Velmora
