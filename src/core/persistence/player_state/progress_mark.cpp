#include "core/persistence/player_state/progress_mark.h"

#include <algorithm>
#include <array>

#include <fmt/format.h>

#include "core/persistence/serialization/saved_models.h"

namespace Velmora {

namespace {

// By their names in the save: when the player was here, what he was shown, what the clock gives and takes. All others
// count as progress.
constexpr std::array<std::string_view, 17> k_traces{
    "Velmora.Core.Session.SessionDataModel",
    "Velmora.Core.Analytics.AnalyticsDataModel",
    "Velmora.Core.Ads.AdsDataModel",
    "Velmora.Core.Ads.ServerSyncedTimeServiceDataModel",
    "Velmora.PlayerBehaviourDataModel",
    "Velmora.PlayerLivesStatusModel",
    "Velmora.EnergyStatusModel",
    "Velmora.UnlimitedInventoryTrackerDataModel",
    "Velmora.DailyRewardDataModel",
    "Velmora.RewardAdDataModel",
    "Velmora.RateUsDataModel",
    "Velmora.Match3LevelStatsDataModel",
    "Velmora.MatchBackgroundModel",
    "Velmora.SeenByUserProgressModel",
    "Velmora.CachedTaskManagerView",
    "Velmora.HOGUnseenProgressModel",
    "Velmora.TutorialProgressModel",
};

// Some models only come into the save when somebody asks for them.
bool IsAsNew(const std::string& name, const engine::JsonValue& model) {
    const SavedModels::Serializer* serializer = SavedModels::Find(name);
    return serializer && serializer->getSerializableObject(*serializer->make()) == model;
}

// The same in every build, unlike std::hash.
std::uint64_t Hash(std::string_view text) {
    std::uint64_t hash = 0xcbf29ce484222325;
    for (const char letter : text) hash = (hash ^ static_cast<unsigned char>(letter)) * 0x100000001b3;
    return hash;
}

}  // namespace

ProgressMark ProgressMark::Of(const PlayerDataObj& save) {
    std::uint64_t sum = 0;  // the same in whatever order the models stand
    for (const auto& [name, model] : save.m_typesDictionary) {
        const bool isTrace = std::ranges::find(k_traces, name) != k_traces.end();
        if (!isTrace && !IsAsNew(name, model)) sum += Hash(name + engine::FormatJson(model));
    }
    return {fmt::format("{:016x}", sum), save.SaveNumber()};
}

}  // namespace Velmora
