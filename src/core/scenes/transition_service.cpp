/*
 * Takes scene changes one at a time through gate, cover, load and reveal, while further requests
 * wait in m_waiting. Begin makes the first of them m_current, Cover picks a fade, curtains or a
 * popup, LoadTarget asks for the scene, and RevealOnceDrawn holds the cover until the pictures are
 * there. The steps hand over through callbacks, curtain events and routines, so each path has to
 * arrive at End or at a refusal by the gate, or the queue stands still. Changes inside a scene
 * borrow the curtains without touching m_current or the queue.
 */
#include "core/scenes/transition_service.h"

#include "core/utils/log_utils.h"
#include "engine/app/frame_diary.h"
#include "engine/app/main_loop.h"
#include "engine/graphics/texture.h"
#include "engine/scene/expected_pictures.h"
#include "engine/scene/template.h"

namespace Velmora {

REGISTER_COMPONENT(TransitionService);

namespace {

constexpr float k_waitTimeAfterLoad = 0.1f;
constexpr double k_stillCover = 0.7;  // seconds; then the curtains show that the game is loading
constexpr const char* k_usualHint = "Standard";

// "Scenes/MatchGameScene" has its slash at 6 and gives "MatchGameScene" from 7 on. Without a slash
// rfind gives npos, which plus 1 wraps to 0, so the name comes back whole.
std::string ShortName(const std::string& scenePath) { return scenePath.substr(scenePath.rfind('/') + 1); }

}  // namespace

TransitionService& TransitionService::Create() {
    auto* service = engine::Instantiate<TransitionService>("Prefabs/TransitionService");
    // Without its template the service still changes scenes, only in full view.
    if (!service) service = &engine::Object::Create("TransitionService").Add<TransitionService>();
    service->GetObject().KeepAcrossScenes();
    // The first curtains must not wait for their pictures.
    engine::ExpectPicturesOf("Prefabs/TransitionService");
    return *service;
}

void TransitionService::SetCameraEnabled(bool isEnabled) {
    if (!m_transitionCamera) return;
    m_transitionCamera->SetEnabled(isEnabled);
    // The covers belong to this camera, whatever cameras scenes bring along.
    for (engine::Canvas* canvas : GetObject().GetAll<engine::Canvas>()) canvas->SetCamera(m_transitionCamera);
}

// --- covering

void TransitionService::StartTransition(Transition transition) {
    m_waiting.push_back(std::move(transition));
    if (IsAvailableToStartTransition()) Begin();
}

void TransitionService::Begin() {
    engine::FrameDiary::NoteMoment("the way to " + ShortName(m_waiting.front().targetScene) + " begins");
    m_current = std::move(m_waiting.front());
    m_waiting.pop_front();
    m_isTransitioning = true;
    // Without a gate the covering starts within this call, and so within StartTransition when the
    // service was free.
    if (!m_gate) return Cover();
    // The player may stay only if the request says what happens then. A gate that was told
    // otherwise must not answer false, as PassGate calls onStayed without a check.
    StartRoutine(PassGate(m_gate->Pass(m_current.targetScene, m_current.parameters, m_current.onStayed != nullptr)));
}

engine::Routine TransitionService::PassGate(engine::Task<bool> passing) {
    const auto isOver = engine::Until([passing] { return passing.IsDone(); });
    co_await isOver;
    // Whatever went wrong there, the player gets on.
    if (passing.HasFailed() || passing.Result()) {
        Cover();
        co_return;
    }
    // Both marks of a running transition are cleared before the callback, so onStayed may start
    // another one at once. That is why the line after it asks again whether the service is still
    // free.
    const Callback onStayed = std::exchange(m_current, {}).onStayed;
    m_isTransitioning = false;
    onStayed();
    if (!m_waiting.empty() && IsAvailableToStartTransition()) Begin();
}

void TransitionService::Cover() {
    SetCameraEnabled(true);
    // The parameters of a popup transition count only when the player has agreed.
    if (m_current.type != TransitionType::Popup) SceneParameters = m_current.parameters;
    switch (m_current.type) {
        case TransitionType::Animated: return HasCurtains() ? StartCurtains(false) : StartFade(false);
        case TransitionType::Popup: return StartPopupTransition();
        case TransitionType::Black: return StartFade(true);
        case TransitionType::Static: return StartFade(false);
    }
    LogUtils::WarningLog("Transition Type not set, defaulting to Static");
    StartFade(false);
}

void TransitionService::StartFade(bool isBlack) {
    m_usingAnimatedSceneTransition = false;
    m_isScreenEmpty = false;
    // A service without its view has nothing to fade and goes on at once; Reveal does the same at
    // the other end.
    if (!m_transitionView) return OnSceneCovered();
    m_transitionView->StartHideCurrent(
        m_current.duration, [this] { OnSceneCovered(); }, isBlack);
}

void TransitionService::StartCurtains(bool pause) {
    m_usingAnimatedSceneTransition = true;
    engine::ExpectPicturesOf(m_current.targetScene);
    if (m_labelWrapper) m_labelWrapper->SetActive(!pause);
    engine::SpriteRef hint;
    if (m_loadingHintProvider) {
        std::string overrideID;
        if (m_current.parameters && !pause) {
            overrideID = m_current.parameters->GetParameterOfType<std::string>("LoadingHintID");
        }
        // "Standard" counts as no override, just like an empty ID.
        if (overrideID == k_usualHint) overrideID.clear();
        hint = m_loadingHintProvider->RequestHint(m_currentSceneFullName, m_current.targetScene, overrideID);
        if (hint) hint->texture->Expect();
    }
    // Both handlers are attached before the curtains start, so an event raised within
    // StartTransition isn't missed. Each removes itself when it runs, or it would answer for the
    // next transition too.
    m_curtains->OnSceneHidden.Add(this, [this, pause] {
        m_curtains->OnSceneHidden.RemoveAll(this);
        // Until the player has agreed nothing is loaded.
        if (pause) LogUtils::Tell("a covered scene", [this] { FadeInCompleteEvent.Raise(m_current.targetScene); });
        else OnSceneCovered();
    });
    m_curtains->OnSceneRevealed.Add(this, &TransitionService::OnCurtainsOpened);
    m_curtains->StartTransition(std::move(hint), m_audioDispatcher.Find(), pause,
                                std::exchange(m_isScreenEmpty, false));
}

void TransitionService::StartPopupTransition() {
    if (!HasCurtains() || !m_popupManager || !m_current.popupFactory) {
        LogUtils::ErrorLog("a popup transition needs curtains, a popup layer and a popup; going on without");
        // Cover left the parameters out because of the type. Nobody is asked on this path, so they
        // count right away.
        SceneParameters = m_current.parameters;
        return StartFade(false);
    }
    // Reset before the factory gets the callbacks. Only the first answer to a popup counts; a
    // second one, say a cancel after an accept, returns at once.
    m_popupChoiceMade = false;
    StartCurtains(true);
    AbstractPopupController* popup =
        m_current.popupFactory([this] { OnPopupAccepted(); }, [this] { OnPopupCancelled(); });
    if (popup) m_popupManager->EnqueuePopup(*popup);
    else OnPopupCancelled();
}

void TransitionService::OnPopupAccepted() {
    if (std::exchange(m_popupChoiceMade, true)) return;
    SceneParameters = m_current.parameters;
    m_popupManager->DismissCurrentPopup();
    if (m_labelWrapper) m_labelWrapper->SetActive(true);
    // Loading waits for the curtains' loading display and goes straight to LoadTarget, not through
    // OnSceneCovered: for a popup the OnSceneHidden handler raises FadeInCompleteEvent.
    m_curtains->OnLoadingDisplay.Add(this, [this] {
        m_curtains->OnLoadingDisplay.RemoveAll(this);
        LoadTarget();
    });
    m_curtains->StartLoading();
}

void TransitionService::OnPopupCancelled() {
    if (std::exchange(m_popupChoiceMade, true)) return;
    // The player may cancel before the curtains have closed. A handler left behind would then
    // answer the next closing, even one inside a scene. The one for OnSceneRevealed stays, because
    // it leads to End.
    m_curtains->OnSceneHidden.RemoveAll(this);
    m_popupManager->DismissCurrentPopup();
    m_curtains->StopTransitionImmediately(m_audioDispatcher.Find());
}

// --- changing scenes

void TransitionService::OnSceneCovered() {
    engine::FrameDiary::NoteMoment("the screen is covered");
    // Both events go out before the load is asked for, so their listeners still find the old
    // scene.
    LogUtils::Tell("a covered scene", [this] { FadeInCompleteEvent.Raise(m_current.targetScene); });
    LogUtils::Tell("making room for the next scene", [this] { OldSceneCoveredEvent.Raise(); });
    LoadTarget();
}

void TransitionService::LoadTarget() {
    // A fade without a duration covers nothing.
    engine::Texture::LetThemComeLater(m_usingAnimatedSceneTransition || m_current.duration > 0);
    // Nothing moves on the cover that a frame would have to wait for.
    engine::MainLoop::Hurry(k_stillCover);
    // Asked for in the default mode, Single, and without the loading screen of that service, since
    // the cover is up to this one. The callback comes from a later Update.
    m_sceneLoadingService->LoadSceneAsync(m_current.targetScene, [this](const std::string&) { OnSceneLoaded(); });
}

void TransitionService::OnSceneLoaded() {
    // After a failed load both names are the same, and OnSceneChanged reports that scene as old
    // and new. In the first transition the old name is empty.
    m_previousSceneName = m_currentSceneName;
    // A scene that could not be loaded leaves the old one in place.
    if (engine::Scenes::Find(ShortName(m_current.targetScene))) {
        m_currentSceneFullName = m_current.targetScene;
        m_currentSceneName = ShortName(m_current.targetScene);
    }
    if (m_current.onNextSceneLoaded) LogUtils::Tell("a loaded scene", m_current.onNextSceneLoaded);
    StartRoutine(RevealOnceDrawn());
}

engine::Routine TransitionService::RevealOnceDrawn() {
    // At least a frame passes before missing pictures are asked about, even for a request that
    // skips the 0.1 seconds. After that the cover stays as long as any texture is missing.
    if (m_current.waitAfterSceneLoadCompletes) co_await engine::Seconds(k_waitTimeAfterLoad);
    else co_await engine::NextFrame();
    const auto drawing = engine::Until([] { return !engine::Texture::IsAnyMissing(); });
    co_await drawing;
    Reveal();
}

// --- uncovering

void TransitionService::Reveal() {
    engine::FrameDiary::NoteMoment("the cover goes");
    // Takes back, together with the next line, what LoadTarget set for the time behind the cover.
    engine::Texture::LetThemComeLater(false);
    engine::MainLoop::Hurry(0);
    LogUtils::Tell("a change of scene", [this] {
        if (!m_eventNotifier) return;
        m_eventNotifier->NotifyListeners(
            {"OnSceneChanged", {{"OldScene", m_previousSceneName}, {"NewScene", m_currentSceneName}}});
    });
    LogUtils::Tell("revealing a scene", [this] { TransitionRevealBeginning.Raise(m_currentSceneName); });
    if (m_usingAnimatedSceneTransition) m_curtains->StopTransition(m_audioDispatcher.Find());
    else if (m_transitionView) m_transitionView->StartRevealNext(m_current.duration, [this] { End(); });
    else End();
}

void TransitionService::OnCurtainsOpened() {
    m_curtains->OnSceneRevealed.RemoveAll(this);
    // The hint is on show until the curtains are open, so it can't be released any earlier.
    if (m_loadingHintProvider) m_loadingHintProvider->ReleaseHint(m_curtains->GetHintImage());
    End();
}

void TransitionService::End() {
    m_isTransitioning = false;
    engine::FrameDiary::NoteMoment(m_currentSceneName + " is open");
    // m_current still has its target here, so IsAvailableToStartTransition is false and a
    // transition that a listener asks for only joins the queue. Cleared before the event, the
    // service would begin it at once, and the line below would wipe it out.
    LogUtils::Tell("a finished transition", [this] { TransitionCompleteEvent.Raise(m_currentSceneName); });
    m_current = {};
    // Switched off before Begin, because Cover, which may run within it, switches the camera on
    // for the next transition.
    SetCameraEnabled(false);
    if (!m_waiting.empty()) Begin();
}

// --- changes inside a scene

engine::Routine TransitionService::ShowSubSceneAnimatedTransition() {
    if (!HasCurtains()) co_return;
    SetCameraEnabled(true);
    // The flag is shared with the handler, and its address serves as the handler's key. Removing
    // by that key leaves the handlers of a transition, which are kept under this, alone.
    const auto isHidden = std::make_shared<bool>(false);
    m_curtains->OnSceneHidden.Add(isHidden.get(), [isHidden] { *isHidden = true; });
    m_curtains->StartTransition(nullptr, m_audioDispatcher.Find(), false);
    const auto untilHidden = engine::Until([isHidden] { return *isHidden; });
    co_await untilHidden;
    m_curtains->OnSceneHidden.RemoveAll(isHidden.get());
}

void TransitionService::HideSubSceneAnimatedTransition() {
    if (!HasCurtains()) return;
    // Started before the curtains open; the other way round, a reveal that is raised at once would
    // be missed.
    StartRoutine(WaitForCurtainsToOpen());
    m_curtains->StopTransition(m_audioDispatcher.Find());
}

engine::Routine TransitionService::WaitForCurtainsToOpen() {
    const auto isRevealed = std::make_shared<bool>(false);
    m_curtains->OnSceneRevealed.Add(isRevealed.get(), [isRevealed] { *isRevealed = true; });
    const auto untilRevealed = engine::Until([isRevealed] { return *isRevealed; });
    co_await untilRevealed;
    m_curtains->OnSceneRevealed.RemoveAll(isRevealed.get());
    // A transition that has begun meanwhile needs the camera, and its End switches it off.
    if (!m_isTransitioning) SetCameraEnabled(false);
}

engine::Routine TransitionService::ShowThenHideSubSceneAnimatedTransition() {
    co_await ShowSubSceneAnimatedTransition();
    HideSubSceneAnimatedTransition();
}

TransitionService* TransitionServiceProvider::GetTransitionService() const {
    // Create keeps the service across scenes, so the kept roots are the place to look. None is
    // found before it has been created.
    for (const engine::Object* root : engine::Scenes::Kept().Roots()) {
        if (auto* service = root->GetInChildren<TransitionService>(true)) return service;
    }
    return nullptr;
}

}  // namespace Velmora
