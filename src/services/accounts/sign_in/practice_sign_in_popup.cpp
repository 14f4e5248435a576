/*
 * Passes the entered name to whoever asked, at most once for each Setup.
 */
#include "services/accounts/sign_in/practice_sign_in_popup.h"

namespace Velmora {

REGISTER_COMPONENT(PracticeSignInPopup);

void PracticeSignInPopup::OnTextEntered() { m_signIn->SetInteractable(!m_name->Text().empty()); }

void PracticeSignInPopup::OnSignInPressed() {
    const std::string name = m_name->DisplayValidatedText();
    if (name.empty() || IsDismissing()) return;
    PlaySound("ui_select");
    // Must come before Dismiss, which would otherwise answer with an empty name, meaning
    // cancelled.
    Answer(name);
    Dismiss();
}

void PracticeSignInPopup::Answer(const std::string& name) {
    // Emptied before the call, so a second answer finds nothing to call.
    if (const auto answer = std::exchange(m_answer, nullptr)) answer(name);
}

}  // namespace Velmora
