#pragma once

#include "engine/scene/component.h"
#include "engine/ui/label.h"
#include "services/localisation/localisation_manager.h"
#include "services/localisation/localised_text.h"

namespace Velmora::UI {

// Fills the label beside it with a text of the player's language, and again when the language changes:
//
//     "LocalisedText": {"key": "B[PLAY]"}
//
// One whose text code gives is "dynamic": it waits for Populate or SetText.
class LocalisedText : public engine::Component {
public:
    using Values = Core::Localisation::TextLocalisationManager::Values;

    const std::string& Key() const { return m_key; }
    bool IsDynamic() const { return m_dynamic; }
    // Another text, without values.
    void SetKey(const std::string& key);
    // Another text, with the values that it names.
    void Populate(const std::string& key, const Values& values = {});
    // A text that is ready as it is and follows no language.
    void SetText(const std::string& text);
    // The label that shows it.
    engine::Label* GetLabel() const { return Get<engine::Label>(); }

protected:
    void OnCreated() override;

private:
    void Follow(const std::string& key, bool isDynamic);
    void Show(const std::string& text);

    std::string m_key;
    bool m_dynamic = false;
    engine::Inject<Core::Localisation::LocalisationManager> m_localisation;
    Core::Localisation::LocalisedTextSource m_source{[this](const std::string& text) { Show(text); }};
    bool m_isStarted = false;

    DESCRIBE(LocalisedText, (engine::Component), m_key, m_dynamic)
};

}  // namespace Velmora::UI
