#pragma once

#include <functional>
#include <optional>
#include <string>

#include "services/localisation/localisation_manager.h"

namespace Velmora::Core::Localisation {

// What a text on the screen does to follow the language; the component that draws it owns one and shows what it is
// given. A static text only needs its key. A dynamic one waits until code gives its values, and keeps them for the next
// language.
class LocalisedTextSource : public engine::Tracked {
public:
    using Show = std::function<void(const std::string& text)>;

    explicit LocalisedTextSource(Show show) : m_show(std::move(show)) {}

    std::string LocalisedKey;
    bool Dynamic = false;

    // From now on the text follows the manager's language. The name tells of the text in messages.
    void Start(LocalisationManager* manager, const std::string& name);
    void SetLanguage();
    void Localise(const std::optional<TextLocalisationManager::Values>& properties = std::nullopt);
    // A dynamic text waits for new values then.
    void ForgetValues() { m_cachedProperties.reset(); }

private:
    Show m_show;
    LocalisationManager* m_manager = nullptr;
    std::string m_name;
    std::optional<TextLocalisationManager::Values> m_cachedProperties;
};

// Fonts by language, for scripts that a font lacks.
struct LocalisedTextFontGroup {
    struct LanguageFontPair {
        std::string LanguageIdentifier;
        std::string Font;

        DESCRIBE(LanguageFontPair, (), LanguageIdentifier, Font)
    };
    std::vector<LanguageFontPair> fontOverrides;  // the first one of a language counts
    std::string baseFont;

    const std::string& GetFontForLanguage(const std::string& code) const;

    DESCRIBE(LocalisedTextFontGroup, (), fontOverrides, baseFont)
};

}  // namespace Velmora::Core::Localisation
