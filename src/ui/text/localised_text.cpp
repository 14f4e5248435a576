#include "ui/text/localised_text.h"

#include "engine/scene/object.h"

namespace Velmora::UI {

REGISTER_COMPONENT(LocalisedText);

void LocalisedText::OnCreated() {
    // A text may be populated before its object first comes to life, or long after.
    if (m_isStarted || (m_dynamic && m_key.empty())) return;
    m_isStarted = true;
    m_source.LocalisedKey = m_key;
    m_source.Dynamic = m_dynamic;
    m_source.Start(m_localisation.Find(), GetObject().Path());
}

void LocalisedText::Populate(const std::string& key, const Values& values) {
    m_key = key;
    m_dynamic = true;
    OnCreated();
    m_source.LocalisedKey = key;
    m_source.Localise(values);
}

void LocalisedText::SetText(const std::string& text) {
    m_dynamic = true;
    OnCreated();
    Show(text);
}

void LocalisedText::Show(const std::string& text) {
    if (engine::Label* label = Get<engine::Label>()) label->SetText(text);
}

}  // namespace Velmora::UI
