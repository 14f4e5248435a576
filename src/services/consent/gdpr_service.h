#pragma once

#include <exception>
#include <functional>

#include "content/content_gate.h"
#include "core/persistence/serialization/game_data_model_provider.h"
#include "core/popups/popup_manager.h"
#include "engine/base/container.h"
#include "engine/base/event.h"
#include "services/consent/consent_page.h"
#include "services/consent/consent_records.h"

namespace Velmora {

// What the player did before answering the terms.
struct GdprPopupListenerModel {
    int TOSOpenedCounter = 0;
    int PPOpenedCounter = 0;
    ConsentType GivenConsentType = ConsentType::Unset;
};

// What the player read when he accepted the terms said that the game tells its makers how he plays. It goes with his
// progress to whatever device he plays on, and holds for nobody else there.
struct ReportsConsentModel : DataModel<ReportsConsentModel> {
    bool HasAgreed = false;
    DESCRIBE(ReportsConsentModel, (), HasAgreed)
};

// Knows what the player has agreed to, and asks for the terms of service once.
class GdprService : public engine::Tracked {
public:
    explicit GdprService(ConsentRecords& records) : m_records(records) {}

    // Who agreed while the game told nobody how he plays is asked again when it does.
    bool GetTermsAndPolicyConsent() const {
        return IsGiven(ConsentCategory::TERMS_OF_SERVICE) && (!m_sendsReports || HasAgreedToReports());
    }
    bool GetTargetedAdsConsentGiven() const { return IsGiven(ConsentCategory::TARGETED_ADS); }
    bool GetPushNotificationsConsentGiven() const { return IsGiven(ConsentCategory::PUSH_NOTIFICATIONS); }
    bool GetTargetedSalesConsentGiven() const { return IsGiven(ConsentCategory::TARGETED_SALES); }

    // The player looked at the terms or at the privacy policy.
    engine::Event<> OnTOSOpened;
    engine::Event<> OnPPOpened;
    engine::Event<ConsentType> OnTosConsentTypeSet;

    // Calls back at once when the terms were accepted before; otherwise shows them, and calls back after the
    // acceptance.
    void ProcessTermsAndPrivacyState(PopupManager& popups, std::function<void()> onFlowComplete,
                                     std::function<void(const std::exception&)> onError);
    // The rules themselves: on the backend's page if there is one, otherwise in a popup over the others.
    void ShowTermsOfService(PopupManager& popups);
    void ShowPrivacyPolicy(PopupManager& popups);

    ConsentType GetConsent(const std::string& category) const { return m_records.Get(category).ConsentType; }
    void SetConsent(const std::string& category, ConsentType consent);
    // What the player agrees to depends on whether anything leaves his device.
    void SetDestinations(bool hasBackend, bool sendsReports) {
        m_hasBackend = hasBackend;
        m_sendsReports = sendsReports;
    }
    // The question, and the text about privacy behind it.
    struct Texts {
        const char* question;
        const char* privacy;
    };
    Texts TextsForPlayer() const;

private:
    engine::Task<> Show(engine::Ref<PopupManager> popups, const char* link, std::string title, std::string text);
    bool IsGiven(const std::string& category) const { return GetConsent(category) == ConsentType::Given; }
    bool HasAgreedToReports() const;
    void NoteReports(bool hasAgreed);

    ConsentRecords& m_records;
    engine::Inject<GameDataModelProvider> m_dataModels;
    engine::Inject<Content::IContentGate> m_contentGate;
    engine::Inject<IConsentPage> m_page;
    bool m_hasBackend = false;
    bool m_sendsReports = false;
};

}  // namespace Velmora
