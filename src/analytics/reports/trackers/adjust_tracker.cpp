/*
 * Sends an install report through the attribution sender and turns the answers into a deep link
 * and user properties. StartTracking hooks up the handler before it adds the report, so that no
 * answer can come too early. OnAnswered treats both parts as optional and takes the link first.
 */
#include "analytics/reports/trackers/adjust_tracker.h"

#include "engine/base/json_mapping.h"

namespace Velmora {

void AdjustTracker::StartTracking() {
    ReportSender& sender = m_senders.Get(ReportSenders::k_adjust);
    // Without this, a second call of StartTracking would make each answer count twice.
    sender.AnsweredEvent.RemoveAll(this);
    sender.AnsweredEvent.Add(this, &AdjustTracker::OnAnswered);
    // IsOpen is asked first: while the sender is closed the mark stays unwritten, and a later call
    // can still report the install.
    if (sender.IsOpen() && m_storage.WriteOnce("install_told")) sender.Add({{"event", "install"}});
}

void AdjustTracker::OnAnswered(const engine::JsonValue& answer) {
    if (!answer.is_object()) return;
    if (const auto link = answer.find("deeplink"); link != answer.end() && link->is_string()) {
        m_lastReceivedDeepLink = link->get<std::string>();
        DeeplinkChanged.Raise(m_lastReceivedDeepLink);
    }
    const auto attribution = answer.find("attribution");
    if (attribution == answer.end()) return;
    AdjustTrackingInfo info;
    engine::JsonReader reader("the attribution");
    reader.Read(info, *attribution).LogProblems();
    m_signals.Fire(UserPropertiesSignal{{{"adjust_adgroup", info.adgroup},
                                         {"adjust_campaign", info.campaign},
                                         {"adjust_creative", info.creative},
                                         {"adjust_network", info.network},
                                         {"adjust_trackerName", info.trackerName},
                                         {"adjust_trackerToken", info.trackerToken}}});
}

}  // namespace Velmora
