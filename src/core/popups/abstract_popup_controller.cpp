/*
 * Takes a popup through its life: intro, being hidden and shown again under other popups, exit and
 * removal. Animator triggers start the phases and callbacks end them, while m_isIntroFinished,
 * m_isDismissing and m_isClosed decide which steps may still run. The object identifiers found at
 * creation stay disabled until the intro is over and are disabled again when dismissal begins.
 * Dismissal leads to Close, which raises the closing events and destroys the object; a destruction
 * from elsewhere is led through the same steps, so listeners hear of it too.
 */
#include "core/popups/abstract_popup_controller.h"

#include <algorithm>

#include "core/finder/object_identifier.h"
#include "core/popups/popup_manager.h"
#include "core/utils/log_utils.h"

namespace Velmora {

namespace {

constexpr const char* k_closeBtnConsumeContext = "close_button";
constexpr const char* k_exitTrigger = "Exit";
constexpr const char* k_showTrigger = "Show";
constexpr const char* k_hideTrigger = "Hide";
constexpr const char* k_instantHideTrigger = "InstantHide";

}  // namespace

// --- beginning

void AbstractPopupController::OnCreated() {
    AnimatedGameComponent::OnCreated();
    FindAndDisableObjectIdentifiers();
    OnAwake();
}

void AbstractPopupController::OnStart() {
    // A clip that calls OnIntroAnimationFinished by its own event needs no help. Otherwise the
    // first clip to end counts as the intro, and without an animator the popup is ready at once.
    if (DoesIntroReport()) return;
    // The end of the first clip has to do, or the popup would never be ready.
    engine::Animator* animator = GetAnimator();
    if (!animator) return OnIntroAnimationFinished();
    animator->ClipEndedEvent.Add(this, [this](auto&&...) {
        // The listener stays on for later clips, such as those of hiding or leaving, and the flag
        // keeps them from finishing the intro again.
        if (!m_isIntroFinished) OnIntroAnimationFinished();
    });
}

bool AbstractPopupController::DoesIntroReport() const {
    const auto* animator = Get<engine::Animator>();
    if (!animator || !animator->Controller()) return false;
    const auto& states = animator->Controller()->States();
    return std::any_of(states.begin(), states.end(), [](const auto& state) {
        if (!state.clip) return false;
        const auto& events = state.clip->Events();
        // Compares only the end of the name, so a call with something written before the method's
        // name counts as well.
        return std::any_of(events.begin(), events.end(),
                           [](const auto& event) { return event.call.ends_with("OnIntroAnimationFinished"); });
    });
}

void AbstractPopupController::OnIntroAnimationFinished() {
    m_isIntroFinished = true;
    // The identifiers are on before the event and the hook run, so whoever is told that the popup
    // is ready can already find its objects.
    SetAllIdentifiersEnabled(true);
    OnIntroFinished.Raise();
    OnIntroComplete();
}

void AbstractPopupController::FindAndDisableObjectIdentifiers() {
    m_objectIdentifiers.clear();
    for (ObjectIdentifier* identifier : GetObject().GetAll<ObjectIdentifier>()) {
        m_objectIdentifiers.emplace_back(identifier);
    }
    SetAllIdentifiersEnabled(false);
}

void AbstractPopupController::SetAllIdentifiersEnabled(bool isEnabled) {
    for (const auto& identifier : m_objectIdentifiers) {
        if (identifier) identifier->SetEnabled(isEnabled);
    }
}

// --- under other popups

void AbstractPopupController::Hide(AnimationCallback onViewHidden) {
    ResetTriggers();
    TriggerAnimation(k_hideTrigger, std::move(onViewHidden));
}

void AbstractPopupController::InstantHide() {
    ResetTriggers();
    TriggerAnimation(k_instantHideTrigger);
}

void AbstractPopupController::Show(AnimationCallback onViewShown) {
    ResetTriggers();
    TriggerAnimation(k_showTrigger, std::move(onViewShown));
    // Another one has covered it while it came in, and its intro will never end.
    if (!m_isIntroFinished) OnIntroAnimationFinished();
}

engine::Routine AbstractPopupController::HideRoutine() {
    return engine::UntilDone([this](auto done) { Hide(done); });
}

engine::Routine AbstractPopupController::ShowRoutine() {
    return engine::UntilDone([this](auto done) { Show(done); });
}

void AbstractPopupController::ResetTriggers() {
    // Clears all four requests before a new one is set, so that a Show not yet taken up can't play
    // after a later Hide.
    for (const char* trigger : {k_exitTrigger, k_showTrigger, k_hideTrigger, k_instantHideTrigger}) {
        ResetTrigger(trigger);
    }
}

// --- end

void AbstractPopupController::Dismiss(bool dismissInstantly) {
    // A second plain call stops here because the exit is already running. A second instant call
    // goes on without beginning again and cuts the exit short.
    if (!m_isDismissing) BeginDismissing();
    else if (!dismissInstantly) return;
    // Nothing moves in an object that is switched off.
    if (dismissInstantly || !GetObject().IsActiveInTree()) return OnDismissAnimationCompleted();
    PlaySound(DismissSoundKey);
    ResetTriggers();
    TriggerAnimation(k_exitTrigger, [this] { OnDismissAnimationCompleted(); });
}

void AbstractPopupController::DismissAndThen(std::function<void()> goOn) {
    // Registered before Dismiss, which may close the popup within the call, for instance when its
    // object is inactive; a later registration would miss the end.
    WhenGone(this, std::move(goOn));
    Dismiss();
}

void AbstractPopupController::BeginDismissing() {
    OnBeginDismissing();
    m_isExitAnimationFinished = false;
    m_isDismissing = true;
    // Checked first because SetIsInteractive adds a missing canvas group, which a popup about to
    // go doesn't need.
    if (Get<engine::CanvasGroup>()) SetIsInteractive(false);
    SetAllIdentifiersEnabled(false);
    OnPopupClosingBegins.Raise();
}

void AbstractPopupController::OnDismissAnimationCompleted() {
    m_isExitAnimationFinished = true;
    Close();
}

void AbstractPopupController::Close() {
    // The flag is set before the events go out, so a listener that dismisses the popup again gets
    // no second round. It also stops the way back from Destroy, which reaches this method once
    // more through OnDestroyed and Dismiss.
    if (std::exchange(m_isClosed, true)) return;
    OnPopupBeforeClosed.Raise();
    OnPopupClosed.Raise();
    // Comes last, so that listeners of both events still find the popup's object in place.
    GetObject().Destroy();
}

void AbstractPopupController::OnDestroyed() {
    OnDestroying();
    // Also in the middle of its exit: somebody may wait for the end.
    Dismiss(true);
}

// --- what the player does

bool AbstractPopupController::IsPossibleToClosePopup() const {
    // With two fingers one can reach the X and something that opens another popup over it.
    const AbstractPopupController* front = manager ? manager->CurrentPopup() : nullptr;
    // Without a manager, or with no popup in front, nothing counts as covering this one.
    const bool isCovered = front && front != this;
    return IsClosableByUser() && !m_closeButtonHidden && !IsDismissing() && !isCovered;
}

void AbstractPopupController::OnCloseButtonPressed() {
    if (!IsPossibleToClosePopup()) return;
    // The context is set before Dismiss, so it is already in place when the closing events are
    // raised.
    SetConsumeContext(k_closeBtnConsumeContext);
    PlaySound(CloseButtonSoundKey);
    Dismiss();
}

void AbstractPopupController::HideCloseButton() {
    // The flag counts even when there is no button object, since IsPossibleToClosePopup asks the
    // flag and not the object.
    m_closeButtonHidden = true;
    if (m_closeButtonObject) m_closeButtonObject->SetActive(false);
}

void AbstractPopupController::ShowCloseButton() {
    m_closeButtonHidden = false;
    if (m_closeButtonObject) m_closeButtonObject->SetActive(true);
}

// Even this question can change the object: a missing canvas group is added in order to answer it.
bool AbstractPopupController::IsInteractive() { return InitialiseCanvasGroup().IsInteractable(); }

void AbstractPopupController::SetIsInteractive(bool isInteractive) {
    // What closes can't be touched any more, whatever still comes into place on it.
    isInteractive &= !m_isDismissing;
    engine::CanvasGroup& group = InitialiseCanvasGroup();
    // The hook runs before the group takes the new value, and only when that differs from what the
    // group reports. A request for true during dismissal has become false by now, so the hook
    // never hears of true then.
    if (group.IsInteractable() != isInteractive) OnInteractiveChanging(isInteractive);
    group.SetInteractable(isInteractive);
}

engine::CanvasGroup& AbstractPopupController::InitialiseCanvasGroup() {
    // Looked up once and then kept. When there is none, one is added, so callers can rely on the
    // reference.
    if (!m_canvasGroup) m_canvasGroup = Get<engine::CanvasGroup>();
    if (!m_canvasGroup) {
        LogUtils::WarningLog("There is no canvas group on " + GetObject().Name() +
                             " as it's a legacy setup - please add one ");
        m_canvasGroup = &GetObject().Add<engine::CanvasGroup>();
    }
    return *m_canvasGroup;
}

void AbstractPopupController::PlaySound(const std::string& soundName) const {
    // An empty key means that this popup has no such sound, and without a dispatcher the popup
    // stays silent.
    if (!soundName.empty() && m_audioDispatcher) m_audioDispatcher->Play(soundName);
}

}  // namespace Velmora
