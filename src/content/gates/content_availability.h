#pragma once

#include <algorithm>
#include <cstdint>
#include <string>
#include <vector>

#include "content/dlc/files/dlc_file.h"
#include "engine/base/ordered_map.h"

namespace Velmora::Content {

// How far a pack has come, the worst first.
enum class AvailabilityState {
    NoInformationAvailable,  // the list of packs isn't there yet
    DoesNotExist,
    GatheringInformation,  // looks for what is on the device
    NotRequested,          // it could be fetched, but nobody has asked for it
    NotProgressing,        // something went wrong
    Progressing,
    Available
};
DESCRIBE_ENUM(AvailabilityState, NoInformationAvailable, DoesNotExist, GatheringInformation, NotRequested,
              NotProgressing, Progressing, Available)

// The same for the list of packs itself.
enum class CatalogAvailabilityState { Uninitialized, Requesting, Retrying, Available };
DESCRIBE_ENUM(CatalogAvailabilityState, Uninitialized, Requesting, Retrying, Available)

// One pack.
struct AvailabilityStatus {
    AvailabilityState State = AvailabilityState::NoInformationAvailable;
    DLCFile::ErrorType Error = DLCFile::ErrorType::None;  // why it doesn't get on
    float Progress = 0;                                   // from 0 to 1
    std::int64_t TotalBytes = 0;
    bool HasRoom = true;  // on the disk

    std::int64_t ProgressBytes() const { return static_cast<std::int64_t>(double{Progress} * double(TotalBytes)); }
};

// All packs that something needs.
struct AggregateAvailabilityStatus {
    CatalogAvailabilityState CatalogState = CatalogAvailabilityState::Uninitialized;
    engine::OrderedMap<std::string, AvailabilityStatus> Packs;
    std::string CatalogManifestKey;  // which list it is
    bool HasConnection = true;

    // Available when nothing is needed.
    AvailabilityState WorstState() const {
        AvailabilityState worst = AvailabilityState::Available;
        for (const auto& [name, pack] : Packs) worst = std::min(worst, pack.State);
        return worst;
    }
    std::int64_t TotalBytes() const {
        std::int64_t bytes = 0;
        for (const auto& [name, pack] : Packs) bytes += pack.TotalBytes;
        return bytes;
    }
    std::int64_t ProgressBytes() const {
        std::int64_t bytes = 0;
        for (const auto& [name, pack] : Packs) bytes += pack.ProgressBytes();
        return bytes;
    }
    // From 0 to 1; 0 while nobody knows how much there is to fetch.
    float Progress() const {
        const std::int64_t total = TotalBytes();
        return total > 0 ? static_cast<float>(double(ProgressBytes()) / double(total)) : 0.0f;
    }
    bool HasError() const {
        const AvailabilityState worst = WorstState();
        return CatalogState == CatalogAvailabilityState::Retrying || worst == AvailabilityState::DoesNotExist ||
               worst == AvailabilityState::NotRequested || worst == AvailabilityState::NotProgressing ||
               worst == AvailabilityState::NoInformationAvailable;
    }
    bool HasRoom() const {
        return std::ranges::all_of(Packs, [](const auto& pack) { return pack.second.HasRoom; });
    }
    bool HasErrorOfType(DLCFile::ErrorType type) const {
        return std::ranges::any_of(Packs, [type](const auto& pack) { return pack.second.Error == type; });
    }
};

}  // namespace Velmora::Content
