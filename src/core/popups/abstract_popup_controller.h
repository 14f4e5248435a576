#pragma once

#include <memory>
#include <string>
#include <vector>

#include "core/animation/animated_game_component.h"
#include "core/audio/audio_dispatcher.h"
#include "core/popups/popup_extension.h"
#include "engine/base/container.h"
#include "engine/base/event.h"
#include "engine/scene/drawable.h"

namespace Velmora {

class ObjectIdentifier;
class PopupManager;

// What the player may be kept from closing.
class IClosable {
public:
    virtual ~IClosable() = default;
    virtual bool IsClosableByUser() const = 0;
    virtual void SetIsClosableByUser(bool isClosable) = 0;
};

// Base of every popup: its launch, its hiding and showing under others, and its end.
// The template needs an animator that begins with the intro and knows the triggers "Exit", "Show" and "Hide"; the intro
// ends with `"call": "OnIntroAnimationFinished"`. Until then tutorials can't find the popup's buttons.
class AbstractPopupController : public AnimatedGameComponent, public IClosable {
public:
    // In this order at the end; the object is destroyed last.
    engine::Event<> OnPopupClosingBegins;
    engine::Event<> OnPopupBeforeClosed;
    engine::Event<> OnPopupClosed;
    engine::Event<> OnPopupOpened;
    engine::Event<> OnIntroFinished;

    std::string CloseButtonSoundKey = "ui_select";
    std::string DismissSoundKey = "ui_panel_close";
    // The manager that shows the popup.
    engine::Ref<PopupManager> manager;
    // What the popup's maker has attached.
    std::vector<std::unique_ptr<BasePopupExtension>> Extensions;

    bool IsClosableByUser() const override { return m_isClosableByUser; }
    void SetIsClosableByUser(bool isClosable) override { m_isClosableByUser = isClosable; }
    // Whether analytics records the popup. What only testers see, or stands in for something real, isn't counted.
    virtual bool ShouldTriggerAnalytics() const { return m_shouldTriggerAnalytics; }
    // Whether the scene's interface hides while the popup is there, and whether it comes back behind it.
    virtual bool ShouldPushUIHidden() const { return m_shouldPushUIHidden; }
    virtual bool ShouldPopUIHidden() const { return m_shouldPopUIHidden; }

    bool IsInteractive();
    void SetIsInteractive(bool isInteractive);

    // --- for the popup manager
    virtual void Launch() { OnPopupOpened.Raise(); }
    virtual void Hide(AnimationCallback onViewHidden = {});
    virtual void InstantHide();
    virtual void Show(AnimationCallback onViewShown = {});
    engine::Routine HideRoutine();
    engine::Routine ShowRoutine();
    // Closes the popup, with its exit animation or at once.
    virtual void Dismiss(bool dismissInstantly = false);
    void OnDismissByAnimation() { Dismiss(); }
    // Goes on when the popup is gone. When the scene ends meanwhile, nobody goes anywhere.
    template <class Owner>
    void WhenGone(Owner* owner, std::function<void()> goOn) {
        OnPopupClosed.Add(owner, [this, goOn = std::move(goOn)] {
            if (!GetObject().IsDestroyed()) goOn();
        });
    }
    void DismissAndThen(std::function<void()> goOn);
    virtual bool IsDismissing() const { return m_isDismissing; }
    bool IsExitAnimationFinished() const { return m_isExitAnimationFinished; }
    virtual void Close();

    // --- what the player does
    virtual void OnBackButtonPressed() { OnCloseButtonPressed(); }
    virtual void OnCloseButtonPressed();
    virtual bool IsPossibleToClosePopup() const;
    void HideCloseButton();
    void ShowCloseButton();

    // --- what clips call
    void OnIntroAnimationFinished();

    // --- for analytics
    virtual engine::OrderedMap<std::string, std::string> GetAnalyticsProperties() const { return {}; }
    // Why the popup was opened, and how it was left.
    virtual void SetLaunchContext(const std::string& context) { m_analyticLaunchContext = context; }
    virtual void SetConsumeContext(const std::string& context) { m_consumeContext = context; }
    virtual std::string TryGetReasonForPopup() const { return m_analyticLaunchContext; }
    const std::string& TryGetConsumeContext() const { return m_consumeContext; }
    virtual bool IsAdOffered() const { return false; }
    // Written behind the popup's name when it is another version of itself. It must stay the same while the popup is
    // open.
    virtual std::string GetAnalyticsNameSuffix() const { return {}; }

    void PlaySound(const std::string& soundName) const;
    void SetAllIdentifiersEnabled(bool isEnabled);

protected:
    // What a popup adds to its own life.
    virtual void OnAwake() {}
    virtual void OnIntroComplete() {}
    virtual void OnBeginDismissing() {}
    virtual void OnDestroying() {}
    virtual void OnInteractiveChanging(bool /*isInteractive*/) {}
    virtual void BeginDismissing();
    virtual void OnDismissAnimationCompleted();

    void OnCreated() override;
    void OnStart() override;
    void OnDestroyed() override;

    bool m_isClosableByUser = true;
    bool m_shouldTriggerAnalytics = true;
    bool m_shouldPushUIHidden = true;
    bool m_shouldPopUIHidden = true;
    engine::Inject<AudioDispatcher> m_audioDispatcher;

private:
    void ResetTriggers();
    void FindAndDisableObjectIdentifiers();
    engine::CanvasGroup& InitialiseCanvasGroup();
    bool DoesIntroReport() const;

    engine::Ref<engine::Object> m_closeButtonObject;
    bool m_isIntroFinished = false;
    bool m_isExitAnimationFinished = false;
    bool m_isDismissing = false;
    bool m_isClosed = false;
    bool m_closeButtonHidden = false;
    std::vector<engine::Ref<ObjectIdentifier>> m_objectIdentifiers;
    engine::Ref<engine::CanvasGroup> m_canvasGroup;
    std::string m_analyticLaunchContext;
    std::string m_consumeContext;

    DESCRIBE(AbstractPopupController, (AnimatedGameComponent), CloseButtonSoundKey, DismissSoundKey, m_isClosableByUser,
             m_shouldTriggerAnalytics, m_shouldPushUIHidden, m_shouldPopUIHidden, m_closeButtonObject,
             OnCloseButtonPressed, OnIntroAnimationFinished, OnDismissByAnimation)
};

}  // namespace Velmora
