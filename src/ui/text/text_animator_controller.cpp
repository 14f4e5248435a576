/*
 * Drives a typing and a shivering animator over the letters of one label. Each Update lets the
 * label lay out its text, has ReadText share out the linked characters if the text is new, and
 * then moves both animators on by a frame. m_cachedText decides what is new: while it holds
 * nothing, even the same text is read again from the start.
 */
#include "ui/text/text_animator_controller.h"

#include <algorithm>

#include "engine/base/log.h"

namespace Velmora::UI {

REGISTER_COMPONENT(TextAnimatorController);

namespace {

constexpr const char* k_typingSound = "dialogue/dialogue_type";

}  // namespace

void TextAnimatorController::OnCreated() {
    m_label = Get<engine::Label>();
    if (!m_label) return engine::Log::Error("{}: there is no label to animate", GetObject().Path());
    m_teletype = std::make_unique<TeletypeTextAnimator>(*m_label);
    m_jitter = std::make_unique<JitterTextAnimator>(*m_label);
    m_animators = {m_teletype.get(), m_jitter.get()};
    engine::Label::RegeneratedEvent().Add(this, &TextAnimatorController::OnTextRebuilt);
}

void TextAnimatorController::OnTextRebuilt(engine::Label& label) {
    // The event reports every label, so the others are passed over here.
    if (m_label.Get() != &label) return;
    if (m_cachedText != label.Text()) return ReadText();
    for (TextAnimator* animator : m_animators) animator->OnTextRebuilt();
}

void TextAnimatorController::ReadText() {
    m_cachedText = m_label->Text();
    m_isCompleted = false;
    const auto& links = m_label->GetLayout().Links();
    for (TextAnimator* animator : m_animators) {
        // A link with firstCharacter 4 and length 3 adds the characters 4, 5 and 6. An animator
        // without a link gets an empty list, which counts as completed.
        std::vector<int> characters;
        for (const engine::TextLink& link : links) {
            if (link.id != animator->GetLinkID()) continue;
            for (int i = 0; i < link.length; ++i) characters.push_back(link.firstCharacter + i);
        }
        animator->OnTextChanged(std::move(characters));
    }
}

void TextAnimatorController::Update() {
    if (!m_label) return;
    m_label->GetLayout().Characters();  // a new text is read now
    if (m_cachedText != m_label->Text()) ReadText();
    for (TextAnimator* animator : m_animators) animator->Animate();
    SetTypingSound(m_teletype->IsTyping());
    const bool isCompleted =
        std::ranges::all_of(m_animators, [](const TextAnimator* animator) { return animator->IsCompleted(); });
    // The exchange lets the event through once for each text read. A shivering part holds it back
    // until CompleteAnimations is called.
    if (!isCompleted || std::exchange(m_isCompleted, true)) return;
    OnAnimationsCompletedEvent.Raise();
}

void TextAnimatorController::CompleteAnimations() {
    if (!m_label) return;
    for (TextAnimator* animator : m_animators) animator->CompleteAnimation();
}

void TextAnimatorController::HideAllCharacters() {
    if (m_teletype) m_teletype->HideAllCharacters();
}

void TextAnimatorController::SetTypingSound(bool isTyping) {
    // Update calls this every frame, so only a change may reach the dispatcher.
    if (std::exchange(m_isSounding, isTyping) == isTyping || !m_audioDispatcher) return;
    if (isTyping) m_audioDispatcher->Play(k_typingSound);
    else m_audioDispatcher->StopSound(k_typingSound);
}

}  // namespace Velmora::UI
