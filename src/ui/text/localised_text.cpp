#include "ui/text/localised_text.h"

#include <algorithm>
#include <set>

#include "engine/base/log.h"
#include "engine/scene/object.h"

namespace Velmora::UI {

REGISTER_COMPONENT(LocalisedText);

namespace {

bool IsNameOfValue(std::string_view text) {
    const auto isCapitalOrDigit = [](char c) { return (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9'); };
    const auto belongs = [&](char c) { return isCapitalOrDigit(c) || (c >= 'a' && c <= 'z') || c == '_'; };
    return !text.empty() && isCapitalOrDigit(text[0]) && std::ranges::all_of(text, belongs);
}

// The player would read "You have won {WON}". Told once for each text and name, since some are shown in every frame.
void ReportUnfilledNames(const std::string& text, const engine::Object& object) {
    static std::set<std::pair<std::string, std::string>> s_reported;
    for (auto at = text.find('{'); at != std::string::npos; at = text.find('{', at + 1)) {
        const auto end = text.find('}', at);
        if (end == std::string::npos) return;
        const std::string name = text.substr(at + 1, end - at - 1);
        if (!IsNameOfValue(name) || !s_reported.emplace(text, name).second) continue;
        engine::Log::Error("Nobody has filled in {{{}}} in \"{}\", which '{}' shows", name, text, object.Path());
    }
}

}  // namespace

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
    ReportUnfilledNames(text, GetObject());
    if (engine::Label* label = GetLabel()) label->SetText(text);
}

}  // namespace Velmora::UI
