/*
 * Grants the starting items and remembers in the player's data that this was done. Rewards of
 * which the player holds enough are left out, and the rest are added in one call. What was really
 * added waits in m_newRewards until it is fetched for display.
 */
#include "economy/rewards/onboarding_controller.h"

#include "economy/player/player_models.h"
#include "engine/base/storage/joint_write.h"

namespace Velmora {

void OnboardingController::CheckForInitialPlayAndApplyReward() {
    auto& model = m_gameDataModelProvider.GetOrRegisterForCurrentPlayer<OnboardingModel>();
    if (model.HasReceivedOnboardingReward) return;
    const auto settings = m_settings.GetSettingsData<OnboardingSettingsModel>();
    // Nothing is marked here, so a later call tries again once there are settings.
    if (!settings) return;

    Player& player = m_playerProvider.Player();
    std::vector<ItemInformation> missing;
    for (const auto& reward : settings->onboardingRewards) {
        if (player.Inventory().TryGetItemQuantity(reward.type).value_or(0) >= reward.value)
            model.HasReceivedOnboardingReward = true;
        else missing.push_back({reward.type, reward.value});
    }
    // What is given and that it was given are kept together, or neither is.
    const engine::JointWrite together;
    m_newRewards = player.AddRewards(std::move(missing), false);
    if (!m_newRewards.empty()) model.HasReceivedOnboardingReward = true;
    m_gameDataModelProvider.RequestWriteProgressSaveDataToExternal("Onboarding");
}

}  // namespace Velmora
