#pragma once

#include "analytics/plugins/firebase_service.h"
#include "analytics/reports/analytics_manager.h"
#include "analytics/reports/sending/report_sender.h"

// How events reach each of the outside services. None of them gets anything from a player who has not agreed.

namespace Velmora {

// Takes everything: events, purchases, and what is known of the player.
class AmplitudeAdapter : public AnalyticsProvider {
public:
    explicit AmplitudeAdapter(ReportSender& sender) : m_sender(sender) {}

    void SendEvent(const AnalyticsEvent& event) override;
    void GdprOptOut(bool isOut) override;
    void SetUserProperties(const UserProperties& properties) override;

private:
    ReportSender& m_sender;
};

// Wants to know where players come from: only events that it has given a token, and what purchases brought.
class AdjustAdapter : public AnalyticsProvider {
public:
    explicit AdjustAdapter(ReportSender& sender) : m_sender(sender) {}

    void SendEvent(const AnalyticsEvent& event) override;
    void GdprOptOut(bool isOut) override;
    void SetUserProperties(const UserProperties&) override {}

private:
    ReportSender& m_sender;
};

// Takes events whose values are long numbers, fractions or texts.
class GoogleAnalyticsAdapter : public AnalyticsProvider {
public:
    GoogleAnalyticsAdapter(ReportSender& sender, const FirebaseService& firebase)
        : m_sender(sender), m_firebase(firebase) {}

    void SendEvent(const AnalyticsEvent& event) override;
    void GdprOptOut(bool isOut) override { m_sender.SetIsAllowed(!isOut); }
    void SetUserProperties(const UserProperties&) override {}

private:
    ReportSender& m_sender;
    const FirebaseService& m_firebase;
};

}  // namespace Velmora
