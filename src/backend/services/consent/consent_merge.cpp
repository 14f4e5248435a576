/*
 * Works out, category by category, whether this device's answers or the backend's are out of date
 * and whether the player has to be asked. Merge only computes and changes neither side;
 * MergeRemoteToLocal later writes the outcome into the local map and looks the answers up again in
 * the operation's copy of the list. TakeOver is the path without a comparison. Times are compared
 * between the two lists as wholes, not between single answers.
 */
#include "backend/services/consent/consent_merge.h"

#include <algorithm>
#include <charconv>

namespace Velmora::PlayerConsent {

namespace {

using MergeType = ConsentValue::MergeType;

// 0 when it is no time.
std::uint64_t TimeOf(const ConsentListItem& item) {
    // The whole text has to be a number: 120 gives 120, while 12x, an empty text or a number too
    // big for 64 bits gives 0.
    std::uint64_t time = 0;
    const char* const end = item.timestamp.data() + item.timestamp.size();
    const auto [stop, error] = std::from_chars(item.timestamp.data(), end, time);
    return error == std::errc() && stop == end ? time : 0;
}

const ConsentListItem* Find(const std::vector<ConsentListItem>& items, const std::string& category) {
    const auto found =
        std::find_if(items.begin(), items.end(), [&category](const auto& item) { return item.service == category; });
    return found == items.end() ? nullptr : &*found;
}

bool Contradict(ConsentType answer, const std::string& given) {
    return (answer == ConsentType::Given && given == "false") || (answer == ConsentType::Denied && given == "true");
}

void TakeTheirs(ConsentValue& value, ConsentType answer, const ConsentListItem& item, std::uint64_t time) {
    value.Data.ConsentType = answer;
    value.Data.ConsentTimestamp = time;
    value.Data.ConsentVersion = item.consentVersion;
    value.Type = MergeType::LocalOutdated;
    value.AskPlayer = true;
}

// The player answered, and the backend hasn't heard of it.
bool IsUnsent(const ConsentTypeData& answer) {
    return answer.SavedOffline &&
           (answer.ConsentType == ConsentType::Given || answer.ConsentType == ConsentType::Denied);
}

// True when the two sides contradict each other; then the rest of the list waits for the next merge.
bool Compare(ConsentValue& value, const ConsentListItem& item, std::uint64_t localTime, std::uint64_t remoteTime) {
    const bool isUnsent = IsUnsent(value.Data);
    if (remoteTime == localTime) {
        // Answers that agree leave the type at None. An answer not yet given contradicts nothing.
        if (!Contradict(value.Data.ConsentType, item.consentGiven)) return false;
        // At equal times an unsent answer outweighs the backend's, and returning false lets the
        // later items still be compared.
        if (isUnsent) {
            value.Type = MergeType::RemoteOutdated;
            value.AskPlayer = true;
            return false;
        }
        TakeTheirs(value, item.consentGiven == "true" ? ConsentType::Given : ConsentType::Denied, item, remoteTime);
        return true;
    }
    value.Data.ConsentVersion = item.consentVersion;
    // With unequal times the answers themselves don't matter. Local 200, remote 100: an unsent
    // answer makes the backend outdated and the player is asked, a sent one is replaced without
    // asking. Local 100, remote 200: the device is outdated and the player is asked.
    value.Type = remoteTime < localTime && isUnsent ? MergeType::RemoteOutdated : MergeType::LocalOutdated;
    value.AskPlayer = remoteTime > localTime || isUnsent;
    return false;
}

}  // namespace

ConsentValue::MergeType MergeOperation::GetFinalMergeType() const {
    MergeType type = MergeType::None;
    // Relies on the order of the enumerators: one RemoteOutdated outweighs LocalOutdated, and an
    // empty map gives None.
    for (const auto& [category, value] : consents) type = std::max(type, value.Type);
    return type;
}

bool MergeOperation::GetFinalAskPlayer() const {
    return std::any_of(consents.begin(), consents.end(), [](const auto& entry) { return entry.second.AskPlayer; });
}

MergeOperation Merge(const ConsentMap& local, std::vector<ConsentListItem> remote) {
    MergeOperation operation;
    // Both times must be complete before an item is compared, hence two passes. Only categories
    // found on both sides count: local 100 and 250 against remote 200 are compared as 250 to 200.
    for (const auto& [category, data] : local) {
        operation.consents[category].Data = data;
        if (const ConsentListItem* item = Find(remote, category)) {
            operation.localTime = std::max(operation.localTime, data.ConsentTimestamp);
            operation.remoteTime = std::max(operation.remoteTime, TimeOf(*item));
        } else if (IsUnsent(data)) {
            operation.consents[category].Type = MergeType::RemoteOutdated;
        }
    }
    bool isConflict = false;
    for (const ConsentListItem& item : remote) {
        ConsentValue* value = operation.consents.Find(item.service);
        if (!value) continue;
        const std::string& version = value->Data.ConsentVersion;
        // The player agreed to one version, and the backend reports false for another: the answer
        // has expired. Unlike Compare, this check goes on after a conflict.
        const bool isWithdrawn = version != ConsentTypeData::k_noVersion && !item.consentVersion.empty() &&
                                 item.consentVersion != version && value->Data.ConsentType == ConsentType::Given &&
                                 item.consentGiven == "false";
        if (isWithdrawn) {
            TakeTheirs(*value, ConsentType::Expired, item, operation.remoteTime);
            isConflict = true;
        } else if (!isConflict) {
            isConflict = Compare(*value, item, operation.localTime, operation.remoteTime);
        }
        // With no time on either side, entries that don't contradict would stay None; marked like
        // this, they take the backend's answer without a question.
        if (operation.localTime == 0 && operation.remoteTime == 0 && value->Type == MergeType::None) {
            value->Data.ConsentVersion = item.consentVersion;
            value->Type = MergeType::LocalOutdated;
        }
    }
    // Moved last, because the loops above still read the items.
    operation.remote = std::move(remote);
    return operation;
}

ConsentMap TakeOver(const std::vector<ConsentListItem>& remote) {
    ConsentMap consents;
    for (const char* category : ConsentCategory::ALL) {
        ConsentTypeData& consent = consents[category];
        const ConsentListItem* item = Find(remote, category);
        if (!item) continue;
        // An item without a timestamp hands over its version only, and the answer keeps its
        // default.
        if (!item->timestamp.empty())
            consent.ConsentType = item->consentGiven == "true" ? ConsentType::Given : ConsentType::Denied;
        consent.ConsentVersion = item->consentVersion;
    }
    return consents;
}

void MergeRemoteToLocal(const MergeOperation& operation, ConsentMap& local) {
    for (const auto& [category, value] : operation.consents) {
        ConsentTypeData& consent = local[category];
        // Also done where the local answer stays, since an upload reads the version from the
        // records.
        if (!value.Data.ConsentVersion.empty()) consent.ConsentVersion = value.Data.ConsentVersion;
        if (value.Type != MergeType::LocalOutdated) continue;
        consent.ConsentTimestamp = operation.remoteTime;
        consent.SavedOffline = false;
        const ConsentListItem* item = Find(operation.remote, category);
        if (item && item->consentGiven == "true") consent.ConsentType = ConsentType::Given;
        if (item && item->consentGiven == "false") consent.ConsentType = ConsentType::Denied;
    }
}

}  // namespace Velmora::PlayerConsent
