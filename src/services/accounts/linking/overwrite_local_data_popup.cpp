/*
 * Shows the side that is about to be lost and lets the player confirm only while the typed text
 * matches the phrase. Setup must run first, for it fills the card and the texts and gives the
 * button its first state.
 */
#include "services/accounts/linking/overwrite_local_data_popup.h"

#include <boost/algorithm/string/predicate.hpp>

#include "engine/base/resources.h"
#include "ui/text/localisation_utils.h"
#include "ui/text/text_input_utils.h"

namespace Velmora {

REGISTER_COMPONENT(OverwriteLocalDataPopup);

namespace {

std::string Phrase() { return LocalisationUtils::GetLocalisedTextFromKey("T[OVERWRITE_CONFIRMATION_EXACT_PHRASE]"); }

}  // namespace

void OverwriteLocalDataPopup::Setup(const SaveConflict& conflict, RelinkingResult choice) {
    const bool takesTheirs = choice == RelinkingResult::RemoteStateChosen;
    m_lost->Show(takesTheirs ? conflict.mine : conflict.theirs);
    m_infoText->Populate(takesTheirs ? "I[OVERWRITE_DEVICE]" : "I[OVERWRITE_ACCOUNT]");
    m_request->Populate("I[OVERWRITE_TYPE_PHRASE]", {Phrase()});
    using UI::InputValidationData;
    m_inputField->SetFontsCharacterRange(
        engine::Resources::Record<InputValidationData>(InputValidationData::k_assetName)->SupportedCharactersRange);
    OnTextEntered();
}

void OverwriteLocalDataPopup::OnTextEntered() {
    // Only the case of plain Latin letters is ignored: "abc" matches "ABC", but an accented letter
    // must be typed exactly, and so must spaces.
    m_confirmButton->SetInteractable(boost::iequals(m_inputField->Text(), Phrase(), std::locale::classic()));
}

void OverwriteLocalDataPopup::Answer(ConfirmResult result) {
    if (IsDismissing()) return;
    PlaySound("ui_select");
    // Set before Dismiss, because the opener reads the result as soon as closing begins.
    m_result = result;
    Dismiss();
}

}  // namespace Velmora
