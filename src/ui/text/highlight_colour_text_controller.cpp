#include "ui/text/highlight_colour_text_controller.h"

#include "ui/text/localisation_utils.h"

namespace Velmora::UI {

REGISTER_COMPONENT(HighLightColourTextController);

void HighLightColourTextController::OnCreated() {
    if (engine::Label* label = m_titleText ? m_titleText->GetLabel() : nullptr) label->SetColor(primaryTextColour);
    if (localiseOnAwake) SetAndLocaliseHighlightedColorText(BaseTextKey, Parameter, ParameterTextKey);
}

void HighLightColourTextController::SetAndLocaliseHighlightedColorText(const std::string& baseTextKey,
                                                                       const std::string& parameter,
                                                                       const std::string& parameterTextKey) {
    SetHighlightedColorText(LocalisationUtils::GetLocalisedTextFromKey(baseTextKey), parameter,
                            LocalisationUtils::GetLocalisedTextFromKey(parameterTextKey));
}

void HighLightColourTextController::SetHighlightedColorText(const std::string& baseText, const std::string& parameter,
                                                            const std::string& parameterText) {
    const std::string highlighted =
        LocalisationTextFormattingUtils::ApplyFormatToString(parameterText, auxillaryFormat);
    if (!m_titleText) return;
    m_titleText->SetText(
        LocalisationTextFormattingUtils::InsertTextWithNamedParameter(baseText, parameter, highlighted));
}

}  // namespace Velmora::UI
