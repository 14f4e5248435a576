#pragma once

#include <string>
#include <utility>
#include <vector>

#include "core/persistence/settings/game_settings_data_model_provider.h"
#include "economy/player/player.h"

namespace Velmora {

// What a new player begins with.
struct OnboardingSettingsModel : SettingsModel<OnboardingSettingsModel> {
    static constexpr const char* k_typeAndVersion = "kz.onboarding-settings-model.v1";

    struct OnBoardingReward {
        std::string type;  // an item's id
        int value = 0;
        DESCRIBE(OnBoardingReward, (), type, value)
    };
    std::vector<OnBoardingReward> onboardingRewards;
    DESCRIBE(OnboardingSettingsModel, (GameSettingsDataModel), onboardingRewards)
};

// Gives every player the first reward, once. Whoever has as much already gets nothing more.
class OnboardingController {
public:
    OnboardingController(GameDataModelProvider& gameDataModelProvider, PlayerProvider& playerProvider,
                         ISceneRemoteSettingsDataProvider& settings)
        : m_gameDataModelProvider(gameDataModelProvider), m_playerProvider(playerProvider), m_settings(settings) {}

    void CheckForInitialPlayAndApplyReward();
    // What was given by the last check, once: for whoever shows it to the player, who has it already.
    std::vector<ItemInformation> TakeNewRewards() { return std::exchange(m_newRewards, {}); }

private:
    GameDataModelProvider& m_gameDataModelProvider;
    PlayerProvider& m_playerProvider;
    ISceneRemoteSettingsDataProvider& m_settings;
    std::vector<ItemInformation> m_newRewards;
};

}  // namespace Velmora
