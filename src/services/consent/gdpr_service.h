#pragma once

#include <exception>
#include <functional>

#include "core/popups/popup_manager.h"
#include "engine/base/event.h"
#include "engine/base/preferences.h"

namespace Velmora {

enum class ConsentType { Unset, Given, Denied, Expired };
DESCRIBE_ENUM(ConsentType, Unset, Given, Denied, Expired)

// What the player did before answering the terms.
struct GdprPopupListenerModel {
    int TOSOpenedCounter = 0;
    int PPOpenedCounter = 0;
    ConsentType GivenConsentType = ConsentType::Unset;
};

// Remembers what the player has agreed to, and asks for the terms of service once.
// Without a backend the answers lie with the other preferences of this device.
class GdprService : public engine::Tracked {
public:
    explicit GdprService(engine::Preferences& preferences) : m_preferences(preferences) {}

    bool GetTermsAndPolicyConsent() const { return IsGiven("terms-of-service"); }
    bool GetTargetedAdsConsentGiven() const { return IsGiven("targeted-ads"); }
    bool GetPushNotificationsConsentGiven() const { return IsGiven("push-notifications"); }
    bool GetTargetedSalesConsentGiven() const { return IsGiven("targeted-sales"); }

    // The player looked at the terms or at the privacy policy.
    engine::Event<> OnTOSOpened;
    engine::Event<> OnPPOpened;
    engine::Event<ConsentType> OnTosConsentTypeSet;

    // Calls back at once when the terms were accepted before; otherwise shows them, and calls back after the
    // acceptance.
    void ProcessTermsAndPrivacyState(PopupManager& popups, std::function<void()> onFlowComplete,
                                     std::function<void(const std::exception&)> onError);
    // The rules themselves, in a popup over the others.
    static void ShowText(PopupManager& popups, const std::string& title, const std::string& text);

    ConsentType GetConsent(const std::string& category) const;
    void SetConsent(const std::string& category, ConsentType consent);

private:
    bool IsGiven(const std::string& category) const { return GetConsent(category) == ConsentType::Given; }

    engine::Preferences& m_preferences;
};

}  // namespace Velmora
