/*
 * Runs in three steps that must come in order: Setup credits the rewards and keeps the result,
 * Show displays them and brings up their counters, and Claim sends them flying. The kept reward
 * list ties the steps together, since views and rewards are matched by index during the flight.
 */
#include "hidden_object/ui/mastery_reward_ceremony.h"

#include "core/views/arcing_self_destructor.h"
#include "engine/ui/image.h"
#include "hidden_object/ui/mastery_progress_view.h"

namespace Velmora::HiddenObject {

REGISTER_COMPONENT(MasteryRewardCeremony);

void MasteryRewardCeremony::Setup(const std::vector<ItemInformation>& rewards, engine::Object* target) {
    // Keeps what AddRewards returns, not the list passed in, so the later steps show what the
    // player was given.
    m_rewards = m_playerProvider->Player().AddRewards(rewards, false);
    m_target = target;
}

void MasteryRewardCeremony::Show() {
    if (m_rewardsRoot) ShowRewards(*m_rewardsRoot, m_rewardTemplate, m_rewards, *m_icons);
    for (const ItemInformation& reward : m_rewards) {
        if (m_topMenu->DoesTopMenuDisplayType(reward.ItemID))
            m_topMenu->GetTopMenu().PresentCurrencyView(reward.ItemID);
    }
}

void MasteryRewardCeremony::Claim(std::function<void()> onComplete) { StartRoutine(FlyAway(std::move(onComplete))); }

engine::Routine MasteryRewardCeremony::FlyAway(std::function<void()> onComplete) {
    PlayerInventory& inventory = m_playerProvider->Player().Inventory();
    const std::vector<engine::Object*> views =
        m_rewardsRoot ? m_rewardsRoot->Children() : std::vector<engine::Object*>{};
    for (std::size_t i = 0; i < std::min(views.size(), m_rewards.size()); ++i) {
        const std::string itemId = m_rewards[i].ItemID;
        const engine::Object* counter = m_topMenu->GetTopMenu().GetViewIconTransform(itemId);
        // Without a counter the reward heads for the target; without a target either, it drops 700
        // units from where it lies.
        if (!counter) counter = m_target;
        engine::Object& flying = m_flyingTemplate.Instantiate(&GetObject());
        auto* flight = flying.Get<ArcingSelfDestructor>();
        if (auto* image = flying.Get<engine::Image>()) image->SetSprite(m_icons->GetSprite(itemId));
        // The start is taken from the resting view, which then vanishes as the flying copy takes
        // its place.
        const engine::Vec3 from = views[i]->WorldPosition();
        const engine::Vec3 to = counter ? counter->WorldPosition() : from + engine::Vec3{0, -700};
        views[i]->SetActive(false);
        if (flight) {
            flight->Initialise({.startPosition = from,
                                .endPosition = to,
                                .controlPoint1 = from + engine::Vec3{-250, 150},
                                .controlPoint2 = to + engine::Vec3{0, -250},
                                .duration = m_flightTime,
                                .easing = engine::Ease::EaseInOutQuad},
                               [&inventory, itemId] { inventory.SyncViewsWithInventory(itemId); });
        }
        co_await engine::Seconds(m_timeBetween);
    }
    // Waits for the last flight. With the default times and three rewards, flights start at 0,
    // 0.15 and 0.3 seconds, the last lands at 1.0, and this wait ends at 1.55.
    co_await engine::Seconds(m_flightTime + 0.4);
    for (const ItemInformation& reward : m_rewards) {
        // Energy's counter is left up.
        if (reward.ItemID != ItemBankTypes::k_energy) m_topMenu->GetTopMenu().DismissCurrencyView(reward.ItemID);
    }
    onComplete();
}

}  // namespace Velmora::HiddenObject
