/*
 * Runs the dialogue interface: it fills in localised texts, sends triggers to the animated parts,
 * and passes on news, taps and the wish to skip. For the body and both names it remembers the key,
 * not the text, so that a change of language can fill them again. Movements go through Fire, which
 * finds the parts that know a trigger and calls back after the last one has finished.
 */
#include "story/dialogue/conversation_ui_controller.h"

namespace Velmora::DialogueSystem {

REGISTER_COMPONENT(ConversationUIController);

namespace {

constexpr std::string_view k_teletype = "<link=\"Teletype\">";

}  // namespace

void ConversationUIController::OnStart() {
    LocalisationUtils::SubscribeLocaleChangedEvent(this, &ConversationUIController::OnLocaleChanged);
}

// --- texts

std::string ConversationUIController::Localise(const std::string& key) const {
    // No key means no text, so clearing a field needs no lookup.
    if (key.empty()) return {};
    return LocalisationUtils::GetLocalisedTextWithNamedParamsFromKey(
        key, m_conversationLocalisationUtils->GetConversationLocalisationVariables());
}

void ConversationUIController::Fill(engine::Ref<UI::LocalisedText>& field, std::string& shownKey,
                                    const std::string& key) {
    // In OnLocaleChanged both arguments are the same string, and assigning it to itself leaves it
    // as it was.
    shownKey = key;
    if (field) field->SetText(Localise(key));
}

// A text "Hi" gets the Teletype link around it, a text that already contains that link stays as
// written, and an empty one stays empty.
void ConversationUIController::SetBody(const std::string& bodyTextKey) {
    m_bodyKey = bodyTextKey;
    std::string text = Localise(bodyTextKey);
    // Writers need not say that a line is to be typed; one that marks a part for it wants only that.
    if (!text.empty() && text.find(k_teletype) == std::string::npos)
        text = fmt::format("{}{}</link>", k_teletype, text);
    if (MessageBodyAnimator) MessageBodyAnimator->StartAnimating();
    if (MessageBody) MessageBody->SetText(text);
}

void ConversationUIController::ClearTexts() {
    ClearBody();
    Fill(LeftName, m_leftNameKey, {});
    Fill(RightName, m_rightNameKey, {});
}

void ConversationUIController::ClearBody() {
    // Without a key a change of language doesn't bring the old line back.
    m_bodyKey.clear();
    if (MessageBody) MessageBody->SetText(" ");
}

void ConversationUIController::OnLocaleChanged() {
    Fill(LeftName, m_leftNameKey, m_leftNameKey);
    Fill(RightName, m_rightNameKey, m_rightNameKey);
    // Goes through SetBody, so the animator starts anew on the translated line.
    if (!m_bodyKey.empty()) SetBody(m_bodyKey);
}

// --- animations

std::vector<AnimatedGameComponent*> ConversationUIController::AnimatedParts() const {
    std::vector<AnimatedGameComponent*> parts = GetObject().GetAll<AnimatedGameComponent>(false);
    for (const auto& companion : m_companions) {
        // A companion may have been destroyed in the meantime, and its reference is then empty.
        if (companion) parts.push_back(companion);
    }
    return parts;
}

void ConversationUIController::Fire(const std::string& trigger, AnimationCallback callback) {
    std::vector<AnimatedGameComponent*> parts = AnimatedParts();
    // Parts that lack the trigger must not be counted, since the callback waits for every part
    // that is left.
    std::erase_if(parts, [&](AnimatedGameComponent* part) {
        const auto* animator = part->GetAnimator();
        return !animator || !animator->HasParameter(trigger);
    });
    // Nothing will move, so the callback comes at once; otherwise whoever waits for it would wait
    // forever.
    if (parts.empty()) {
        if (callback) callback();
        return;
    }
    // Counted in full before the first trigger, so a part that finishes immediately can't bring it
    // to zero early. With three parts it goes 3, 2, 1, 0, and the callback comes at 0.
    const auto left = std::make_shared<std::size_t>(parts.size());
    for (auto* part : parts) {
        part->TriggerAnimation(trigger, [left, callback] {
            if (--*left == 0 && callback) callback();
        });
    }
}

void ConversationUIController::ForceIntro() {
    Fire("forceIntro");
    for (auto* part : AnimatedParts()) {
        // Applies the trigger within this call instead of leaving it to the animators' next
        // update.
        if (auto* animator = part->GetAnimator()) animator->ApplyNow();
    }
}

void ConversationUIController::ResetTriggers(std::initializer_list<const char*> triggers) {
    for (auto* part : AnimatedParts()) {
        for (const char* trigger : triggers) part->ResetTrigger(trigger);
    }
}

void ConversationUIController::FireOneOf(std::initializer_list<const char*> group, const char* trigger) {
    // Clears requests of the group that are still pending, so that a showArrow followed by
    // hideArrow doesn't leave both set.
    ResetTriggers(group);
    Fire(trigger);
}

void ConversationUIController::DismissUI(AnimationCallback onDismissComplete) {
    // A name tag still waiting to appear must not do so during the exit.
    ResetTriggers({"showLeftName", "showRightName"});
    Fire("exit", std::move(onDismissComplete));
}

void ConversationUIController::ShowLeftName(const std::string& nameKey) {
    FireOneOf({"showLeftName", "showRightName"}, "showLeftName");
    Fill(LeftName, m_leftNameKey, nameKey);
}

void ConversationUIController::ShowRightName(const std::string& nameKey) {
    FireOneOf({"showLeftName", "showRightName"}, "showRightName");
    Fill(RightName, m_rightNameKey, nameKey);
}

// --- news, taps and skipping

void ConversationUIController::AddNews(UI::NotificationViewController* card) {
    if (!card) return;
    // The card goes to the controller that shows it or is destroyed here, so none is left without
    // a place.
    if (NotificationsViewController) NotificationsViewController->AddNotificationView(*card);
    else card->GetObject().Destroy();
}

void ConversationUIController::ShowTaskUnlocked(const std::string& taskID) {
    if (m_news) AddNews(m_news->CreateTaskUnlockedView(taskID));
}

void ConversationUIController::ShowClueUpdated(const std::string& clueID) {
    if (m_news) AddNews(m_news->CreateClueUpdatedView(clueID));
}

void ConversationUIController::OnTapped() {
    if (NotificationsViewController) NotificationsViewController->OnTapped();
}

void ConversationUIController::SkipPressed() {
    // The flag is set before the event is raised and isn't reset here, so a second press, or a
    // handler that leads back here, does nothing.
    if (std::exchange(m_skipRequested, true)) return;
    OnSkipPressed.Raise();
    if (NotificationsViewController) NotificationsViewController->OnSkipPressed();
}

}  // namespace Velmora::DialogueSystem
