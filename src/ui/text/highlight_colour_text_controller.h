#pragma once

#include <string>

#include "engine/scene/component.h"
#include "ui/text/localised_text.h"
#include "ui/text/text_formatting.h"

namespace Velmora::UI {

// A sentence in which one inserted piece stands out: "Come to the <b>Harbour Fair</b>!"
class HighLightColourTextController : public engine::Component {
public:
    // The sentence has the parameter's name in doubled braces.
    void SetAndLocaliseHighlightedColorText(const std::string& baseTextKey, const std::string& parameter,
                                            const std::string& parameterTextKey);
    // The same with ready texts and single braces.
    void SetHighlightedColorText(const std::string& baseText, const std::string& parameter,
                                 const std::string& parameterText);

    const engine::Color& PrimaryTextColour() const { return primaryTextColour; }
    void SetPrimaryTextColour(const engine::Color& colour) { primaryTextColour = colour; }

protected:
    void OnCreated() override;

private:
    void Localise();
    void Show(const std::string& baseText, const std::string& parameter, const std::string& parameterText);

    bool m_followsLanguage = false;
    std::string BaseTextKey;
    std::string ParameterTextKey;
    std::string Parameter = "EXAMPLE";
    bool localiseOnAwake = false;
    engine::Color primaryTextColour;
    FormattedSegment auxillaryFormat;
    engine::Ref<LocalisedText> m_titleText;
    DESCRIBE(HighLightColourTextController, (engine::Component), BaseTextKey, ParameterTextKey, Parameter,
             localiseOnAwake, primaryTextColour, auxillaryFormat, m_titleText)
};

}  // namespace Velmora::UI
