/*
 * Steps through a list of text keys on a label whose width is taken from the last key, and taken
 * again when the language changes. OnCreated's check has to come first, since FitWidth uses the
 * text and the last key unguarded.
 */
#include "ui/text/rich_text_animator.h"

#include "engine/base/log.h"
#include "ui/text/localisation_utils.h"

namespace Velmora::UI {

REGISTER_COMPONENT(RichTextAnimator);

void RichTextAnimator::OnCreated() {
    if (!m_text) m_text = Get<LocalisedText>();
    if (!m_text || Keys.empty())
        return engine::Log::Error("{}: there are no texts to change between", GetObject().Path());
    FitWidth();
    LocalisationUtils::SubscribeLocaleChangedEvent(this, &RichTextAnimator::FitWidth);
}

void RichTextAnimator::FitWidth() {
    m_text->SetKey(Keys.back());
    if (engine::Label* label = m_text->GetLabel()) {
        label->GetObject().SetSize({label->PreferredSize(engine::Axis::X), label->GetObject().Size().y});
    }
}

void RichTextAnimator::Update() {
    if (!m_text || Keys.empty()) return;
    m_timer += engine::Time::Delta();
    if (m_timer <= UpdateRate) return;
    // What is over is dropped, so a long frame moves on by one text, not several.
    m_timer = 0;
    m_index = (m_index + 1) % Keys.size();
    m_text->SetKey(Keys[m_index]);
}

}  // namespace Velmora::UI
