#pragma once

#include <string>
#include <vector>

#include "backend/models/consent_models.h"
#include "services/consent/consent_records.h"

namespace Velmora::PlayerConsent {

// What becomes of one answer: this device's or the backend's is out of date.
struct ConsentValue {
    enum class MergeType { None, LocalOutdated, RemoteOutdated };

    MergeType Type = MergeType::None;
    ConsentTypeData Data;  // this device's answer, with the version of the text that counts now
    bool AskPlayer = false;
};

// The player's answers here and at the backend, side by side.
struct MergeOperation {
    ConsentValue::MergeType GetFinalMergeType() const;
    bool GetFinalAskPlayer() const;

    engine::OrderedMap<std::string, ConsentValue> consents;
    std::vector<ConsentListItem> remote;
    std::uint64_t localTime = 0, remoteTime = 0;  // Unix seconds
};

MergeOperation Merge(const ConsentMap& local, std::vector<ConsentListItem> remote);

// What a device begins with that knows no answers yet.
ConsentMap TakeOver(const std::vector<ConsentListItem>& remote);
// Brings the answers up to date that are outdated here.
void MergeRemoteToLocal(const MergeOperation& operation, ConsentMap& local);

}  // namespace Velmora::PlayerConsent
