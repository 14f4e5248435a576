#pragma once

#include <string>

#include "core/animation/animated_game_component.h"
#include "story/dialogue/conversation_localisation_utils.h"
#include "story/dialogue/conversation_news.h"
#include "story/dialogue/effects/letterbox_controller.h"
#include "ui/notifications/notifications_view_controller.h"
#include "ui/text/localised_text.h"
#include "ui/text/text_animator_controller.h"

namespace Velmora::DialogueSystem {

// The interface of a dialogue: the bubble with its text, names and tails, the arrow that asks for a tap, news, and the
// button to skip. Its parts move by animators of their own; a trigger goes to every part that knows it.
class ConversationUIController : public AnimatedGameComponent {
public:
    // The player has had enough; once.
    engine::Event<> OnSkipPressed;

    void SetBody(const std::string& bodyTextKey);
    void ClearTexts();
    // Nothing but a blank, until the next line.
    void ClearBody();
    void IntroduceUI(AnimationCallback onSetupComplete) { Fire("intro", std::move(onSetupComplete)); }
    void DismissUI(AnimationCallback onDismissComplete);
    void PresentBubble(AnimationCallback onComplete) { Fire("presentBubble", std::move(onComplete)); }
    void DismissBubble(AnimationCallback onComplete) { Fire("dismissBubble", std::move(onComplete)); }
    // At once, so that whatever comes next finds the interface ready.
    void ForceIntro();

    void ShowContinueArrow() { FireOneOf({"hideArrow", "showArrow"}, "showArrow"); }
    void HideContinueArrow() { FireOneOf({"hideArrow", "showArrow"}, "hideArrow"); }
    void ShowLeftName(const std::string& nameKey);
    void ShowRightName(const std::string& nameKey);
    void HideAllNames() { FireOneOf({"showLeftName", "showRightName"}, "hideAllNames"); }
    void ShowLeftCaret() { FireOneOf({"showLeftCaret", "showRightCaret"}, "showLeftCaret"); }
    void ShowRightCaret() { FireOneOf({"showLeftCaret", "showRightCaret"}, "showRightCaret"); }
    void HideAllCarets() { FireOneOf({"showLeftCaret", "showRightCaret"}, "hideAllCarets"); }

    void ShowTaskUnlocked(const std::string& taskID);
    void ShowClueUpdated(const std::string& clueID);
    void OnTapped();
    void SkipPressed();

    UI::TextAnimatorController* GetBodyAnimator() const { return MessageBodyAnimator; }
    engine::Object* LeftNameTag() const { return LeftNameTagTransform; }
    engine::Object* RightNameTag() const { return RightNameTagTransform; }
    engine::Object* LeftSpeechCaret() const { return LeftSpeechCaretTransform; }
    engine::Object* RightSpeechCaret() const { return RightSpeechCaretTransform; }

protected:
    void OnStart() override;

private:
    // Calls back when every part that knows the trigger has finished.
    void Fire(const std::string& trigger, AnimationCallback callback = {});
    void FireOneOf(std::initializer_list<const char*> group, const char* trigger);
    std::vector<AnimatedGameComponent*> AnimatedParts() const;
    void ResetTriggers(std::initializer_list<const char*> triggers);
    std::string Localise(const std::string& key) const;
    void Fill(engine::Ref<UI::LocalisedText>& field, std::string& shownKey, const std::string& key);
    void OnLocaleChanged();
    void AddNews(UI::NotificationViewController* card);

    engine::Ref<UI::LocalisedText> MessageBody;
    engine::Ref<UI::TextAnimatorController> MessageBodyAnimator;
    engine::Ref<UI::LocalisedText> LeftName;
    engine::Ref<UI::LocalisedText> RightName;
    engine::Ref<engine::Object> LeftNameTagTransform;
    engine::Ref<engine::Object> RightNameTagTransform;
    engine::Ref<engine::Object> LeftSpeechCaretTransform;
    engine::Ref<engine::Object> RightSpeechCaretTransform;
    engine::Ref<LetterboxController> Letterbox;
    engine::Ref<UI::NotificationsViewController> NotificationsViewController;
    // What else of the set comes and goes with the interface.
    std::vector<engine::Ref<AnimatedGameComponent>> m_companions;
    engine::Inject<ConversationLocalisationUtils> m_conversationLocalisationUtils;
    engine::Inject<IConversationNews> m_news;

    std::string m_bodyKey, m_leftNameKey, m_rightNameKey;
    bool m_skipRequested = false;
    DESCRIBE(ConversationUIController, (AnimatedGameComponent), MessageBody, MessageBodyAnimator, LeftName, RightName,
             LeftNameTagTransform, RightNameTagTransform, LeftSpeechCaretTransform, RightSpeechCaretTransform,
             Letterbox, NotificationsViewController, m_companions, SkipPressed)
};

}  // namespace Velmora::DialogueSystem
