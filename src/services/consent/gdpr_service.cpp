/*
 * Decides whether the player still has to accept the terms, asks him, and stores the outcome in
 * two places: the answer in the device's records, and the agreement to reports in the progress of
 * the current player. SetDestinations has to come before the question, because its two flags
 * choose the texts and whether reports need an agreement of their own. Accepting runs through
 * SetConsent, then closes the popup and lets the caller's flow go on.
 */
#include "services/consent/gdpr_service.h"

#include "core/persistence/serialization/saved_models.h"
#include "core/utils/log_utils.h"
#include "engine/platform/desktop.h"
#include "engine/scene/scene.h"
#include "services/consent/terms_of_service_popup.h"
#include "ui/popups/no_internet_connection_popup.h"

namespace Velmora {

REGISTER_COMPONENT(TermsOfServicePopup);
REGISTER_SAVED_MODEL(ReportsConsentModel, SavedAs::Trace);

void GdprService::ShowTermsOfService(PopupManager& popups) {
    OnTOSOpened.Raise();
    Show(&popups, IConsentPage::k_terms, "T[TERMS]", "I[TERMS]").Forget();
}

void GdprService::ShowPrivacyPolicy(PopupManager& popups) {
    OnPPOpened.Raise();
    Show(&popups, IConsentPage::k_privacy, "T[PRIVACY]", TextsForPlayer().privacy).Forget();
}

// Without a page the text appears in a popup. A page that can't be reached brings up the
// connection popup instead, and a missing address or a failure to open it falls back to the text.
// Title and text are taken by value because they are needed after the wait.
engine::Task<> GdprService::Show(engine::Ref<PopupManager> popups, const char* link, std::string title,
                                 std::string text) {
    IConsentPage* page = m_page.Find();
    if (page && !page->CanBeReached()) {
        popups->Push<NoInternetConnectionPopup>();
        co_return;
    }
    if (page) {
        const auto finding = page->FindAddress();
        const std::string address = co_await finding;
        if (!address.empty() && engine::Desktop::Open(address + link)) co_return;
    }
    // The manager may have gone during the wait, hence the check.
    if (popups) popups->Push<GenericPopup>([&](GenericPopup& popup) { popup.Populate(title, text, "B[OK]"); });
}

GdprService::Texts GdprService::TextsForPlayer() const {
    // Both flags together must be tested first, since either of the single cases below would match
    // as well.
    if (m_sendsReports && m_hasBackend) return {"I[GDPR_ONLINE_REPORTS]", "I[PRIVACY_ONLINE_REPORTS]"};
    if (m_sendsReports) return {"I[GDPR_REPORTS]", "I[PRIVACY_REPORTS]"};
    if (m_hasBackend) return {"I[GDPR_ONLINE]", "I[PRIVACY_ONLINE]"};
    return {"I[GDPR]", "I[PRIVACY]"};
}

void GdprService::SetConsent(const std::string& category, ConsentType consent) {
    m_records.Answer(category, consent);
    if (category != ConsentCategory::TERMS_OF_SERVICE) return;
    // Noted before the event, so that a listener asking GetTermsAndPolicyConsent finds both halves
    // in place. Any answer but Given withdraws the agreement.
    if (m_sendsReports) NoteReports(consent == ConsentType::Given);
    OnTosConsentTypeSet.Raise(consent);
}

bool GdprService::HasAgreedToReports() const {
    // Only looks, without registering a model; a player who has none counts as not having agreed.
    const auto* consent = m_dataModels->TryGetForCurrentPlayer<ReportsConsentModel>();
    return consent && consent->HasAgreed;
}

void GdprService::NoteReports(bool hasAgreed) {
    m_dataModels->GetOrRegisterForCurrentPlayer<ReportsConsentModel>().HasAgreed = hasAgreed;
    m_dataModels->RequestWriteProgressSaveDataToExternal("Consent");
}

// Exactly one of the callbacks runs at once if the terms are already accepted or the popup can't
// be made; otherwise onFlowComplete waits for the button. The popup's callbacks keep a reference
// to the manager, which must live as long as they can be pressed.
void GdprService::ProcessTermsAndPrivacyState(PopupManager& popups, std::function<void()> onFlowComplete,
                                              std::function<void(const std::exception&)> onError) {
    if (GetTermsAndPolicyConsent()) return onFlowComplete();
    TermsOfServicePopup* popup = popups.Make<TermsOfServicePopup>();
    if (!popup) return onError(std::runtime_error("The terms can't be shown"));
    popup->Setup(TextsForPlayer().question,
                 {[this, &popups] { ShowTermsOfService(popups); }, [this, &popups] { ShowPrivacyPolicy(popups); },
                  [this, popup = engine::Ref<TermsOfServicePopup>(popup), onFlowComplete] {
                      // Comes first, so the flow that continues below already finds the consent.
                      SetConsent(ConsentCategory::TERMS_OF_SERVICE, ConsentType::Given);
                      if (popup) popup->Dismiss();
                      onFlowComplete();
                  }});
    // Without a content gate the size counts as 0, and the popup shows no download line.
    const std::int64_t size = m_contentGate ? m_contentGate->RemainingDownloadSize() : 0;
    if (size > 0) popup->ShowDownloadSize(size);
    popups.EnqueuePopup(*popup);
}

}  // namespace Velmora
