#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/persistence/json/naming.h"
#include "core/persistence/json/value_converters.h"
#include "core/persistence/settings/game_settings_data_model.h"
#include "core/utils/raw_data_with_type.h"

namespace Velmora {

enum class SocialKillswitchFlags { None = 0, SocialLinkingFeature = 1, All = 2147483647 };
DESCRIBE_ENUM(SocialKillswitchFlags, None, SocialLinkingFeature, All)

struct SocialRewards {
    std::string type;  // an item's id
    int quantity = 0;

    DESCRIBE(SocialRewards, (), type, quantity)
};

// The reward is due when all conditions of one such rule hold.
struct SocialLoginEligibility {
    using Naming = DeclaredNames;

    std::optional<std::vector<RawDataWithType<std::string>>> m_rawPrerequisites;
    DESCRIBE(SocialLoginEligibility, (), m_rawPrerequisites)
};

// Whether players may link accounts, and what they get for it. Off until the operators lift the kill switch.
struct SocialLinkingSettingsModel : SettingsModel<SocialLinkingSettingsModel> {
    static constexpr const char* k_typeAndVersion = "kz.social-linking-game-settings-model.v2";

    std::vector<SocialRewards> rewards;
    SocialKillswitchFlags ActiveKillswitches = SocialKillswitchFlags::All;
    std::vector<SocialLoginEligibility> rewardPrerequisites;

    bool IsLinkingOff() const {
        return (static_cast<int>(ActiveKillswitches) & static_cast<int>(SocialKillswitchFlags::SocialLinkingFeature)) !=
               0;
    }
    int CoinReward() const {
        int coins = 0;
        for (const SocialRewards& reward : rewards) coins = reward.type == "Coin" ? reward.quantity : coins;
        return coins;
    }
    DESCRIBE(SocialLinkingSettingsModel, (GameSettingsDataModel), rewards, ActiveKillswitches, rewardPrerequisites)
};

}  // namespace Velmora

template <>
struct engine::JsonConverter<Velmora::SocialKillswitchFlags> : Velmora::FlagConverter<Velmora::SocialKillswitchFlags> {
};
