#include "ui/text/localised_text.h"

#include "engine/scene/object.h"

namespace Velmora::UI {

REGISTER_COMPONENT(LocalisedText);

void LocalisedText::OnCreated() {
    // A text may be populated before its object first comes to life, or long after.
    if (!m_isStarted && !(m_dynamic && m_key.empty())) Follow(m_key, m_dynamic);
}

void LocalisedText::Follow(const std::string& key, bool isDynamic) {
    m_source.LocalisedKey = key;
    m_source.Dynamic = isDynamic;
    m_source.ForgetValues();
    if (!std::exchange(m_isStarted, true)) m_source.Start(m_localisation.Find(), GetObject().Path());
}

void LocalisedText::SetKey(const std::string& key) {
    m_key = key;
    Follow(key, false);
    m_source.Localise();
}

void LocalisedText::Populate(const std::string& key, const Values& values) {
    m_key = key;
    Follow(key, true);
    m_source.Localise(values);
}

void LocalisedText::SetText(const std::string& text) {
    // Without values a dynamic text stays as it is when the language changes.
    Follow("isDynamic", true);
    Show(text);
}

void LocalisedText::Show(const std::string& text) {
    if (engine::Label* label = GetLabel()) label->SetText(text);
}

}  // namespace Velmora::UI
