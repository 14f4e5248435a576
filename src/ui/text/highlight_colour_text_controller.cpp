/*
 * Shows a sentence with one piece formatted differently from the rest. The sentence comes either
 * from keys, which are kept and looked up again at each language change, or from ready texts,
 * which switch that off. Both ways end in Show, which formats the piece and inserts it.
 */
#include "ui/text/highlight_colour_text_controller.h"

#include "ui/text/localisation_utils.h"

namespace Velmora::UI {

REGISTER_COMPONENT(HighLightColourTextController);

void HighLightColourTextController::OnCreated() {
    if (engine::Label* label = m_titleText ? m_titleText->GetLabel() : nullptr) label->SetColor(primaryTextColour);
    m_followsLanguage = localiseOnAwake;
    // Subscribed even when the language isn't followed yet, since keys may be set later; until
    // then Localise returns at once.
    LocalisationUtils::SubscribeLocaleChangedEvent(this, &HighLightColourTextController::Localise);
    Localise();
}

void HighLightColourTextController::SetAndLocaliseHighlightedColorText(const std::string& baseTextKey,
                                                                       const std::string& parameter,
                                                                       const std::string& parameterTextKey) {
    BaseTextKey = baseTextKey;
    Parameter = parameter;
    ParameterTextKey = parameterTextKey;
    // Has to be set before Localise, which does nothing without it.
    m_followsLanguage = true;
    Localise();
}

void HighLightColourTextController::Localise() {
    if (!m_followsLanguage) return;
    Show(LocalisationUtils::GetLocalisedTextFromKey(BaseTextKey), Parameter,
         LocalisationUtils::GetLocalisedTextFromKey(ParameterTextKey));
}

void HighLightColourTextController::SetHighlightedColorText(const std::string& baseText, const std::string& parameter,
                                                            const std::string& parameterText) {
    m_followsLanguage = false;
    Show(baseText, parameter, parameterText);
}

void HighLightColourTextController::Show(const std::string& baseText, const std::string& parameter,
                                         const std::string& parameterText) {
    // Formatted before it is inserted, so that the markup encloses this piece alone and the rest
    // keeps the label's own colour.
    const std::string highlighted =
        LocalisationTextFormattingUtils::ApplyFormatToString(parameterText, auxillaryFormat);
    if (!m_titleText) return;
    m_titleText->SetText(
        LocalisationTextFormattingUtils::InsertTextWithNamedParameter(baseText, parameter, highlighted));
}

}  // namespace Velmora::UI
