#include "analytics/reports/trackers/adjust_tracker.h"

#include "engine/base/json_mapping.h"

namespace Velmora {

void AdjustTracker::StartTracking() {
    auto& answered = m_senders.Get(ReportSenders::k_adjust).AnsweredEvent;
    answered.RemoveAll(this);
    answered.Add(this, &AdjustTracker::OnAnswered);
}

void AdjustTracker::OnAnswered(const engine::JsonValue& answer) {
    const auto attribution = answer.is_object() ? answer.find("attribution") : answer.end();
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
