#pragma once

#include <functional>
#include <vector>

#include "analytics/advertisement_service.h"
#include "economy/player/player.h"
#include "economy/rewards/reward_ad_limits.h"
#include "ui/animated/ui_animated_game_component.h"
#include "ui/text/localised_text.h"

namespace Velmora {

// Lies beside an opened gift and gives the player the rest of it, which is locked, when he watches an advert.
class GiftUnlockButton : public engine::Component {
public:
    // Whether the game would show him one now.
    static bool IsPossible(engine::Container& container);

    void Offer(std::vector<ItemInformation> lockedRewards, std::function<void()> onUnlocked);
    void Withdraw();
    bool IsWatching() const { return m_isWatching; }
    void OnPressed();

private:
    void OnAdEnded(bool wasWatched);

    std::vector<ItemInformation> m_lockedRewards;
    std::function<void()> m_onUnlocked;
    bool m_isWatching = false;
    engine::Ref<UI::LocalisedText> m_text;
    engine::Inject<IAdvertisementService> m_adverts;
    engine::Inject<PlayerProvider> m_playerProvider;
    engine::Inject<RewardAdLimits> m_limits;
    DESCRIBE(GiftUnlockButton, (engine::Component), m_text, OnPressed)
};

}  // namespace Velmora
