#pragma once

#include <string>
#include <vector>

#include "core/persistence/json/value_converters.h"
#include "core/persistence/settings/game_settings_data_model.h"

namespace Velmora {

enum class SocialKillswitchFlags { None = 0, SocialLinkingFeature = 1, All = 2147483647 };
DESCRIBE_ENUM(SocialKillswitchFlags, None, SocialLinkingFeature, All)

struct SocialRewards {
    std::string type;  // an item's id
    int quantity = 0;

    DESCRIBE(SocialRewards, (), type, quantity)
};

// Whether players may link accounts, and what they get for it. Off until the operators lift the kill switch.
struct SocialLinkingSettingsModel : SettingsModel<SocialLinkingSettingsModel> {
    static constexpr const char* k_typeAndVersion = "kz.social-linking-game-settings-model.v2";

    std::vector<SocialRewards> rewards;
    SocialKillswitchFlags ActiveKillswitches = SocialKillswitchFlags::All;

    bool IsLinkingOff() const {
        return (static_cast<int>(ActiveKillswitches) & static_cast<int>(SocialKillswitchFlags::SocialLinkingFeature)) !=
               0;
    }
    DESCRIBE(SocialLinkingSettingsModel, (GameSettingsDataModel), rewards, ActiveKillswitches)
};

}  // namespace Velmora

template <>
struct engine::JsonConverter<Velmora::SocialKillswitchFlags> : Velmora::FlagConverter<Velmora::SocialKillswitchFlags> {
};
