/*
 * Works out the tokens that a won level brings for the active event, credits them and reports them
 * to the session. The event's ID serves as the item ID of the reward, and Credit and AddTo find
 * the currency by it, so they don't need the event to be still active. The object registers itself
 * with the provider for as long as it lives.
 */
#pragma once

#include "events/token_shop/token_and_shop_event_controller.h"
#include "match3/game/match_three_session_model.h"
#include "match3/levels/match_complete_event_reward_provider.h"

namespace Velmora {

// What a won level brings while a token-and-shop event is on: more tokens for harder ones.
class TokenAndShopLevelReward : public MatchThree::ILevelEventReward {
public:
    TokenAndShopLevelReward(const TokenAndShopEventController& events, EventCurrencyService& currencies,
                            MatchThree::MatchCompleteEventRewardProvider& levels)
        : m_events(events), m_currencies(currencies), m_levels(levels) {
        levels.Register(*this);
    }
    ~TokenAndShopLevelReward() override { m_levels.UnRegister(*this); }
    // The provider is given this very object, so a copy would be unregistered without having been
    // registered.
    TokenAndShopLevelReward(const TokenAndShopLevelReward&) = delete;
    TokenAndShopLevelReward& operator=(const TokenAndShopLevelReward&) = delete;

    std::vector<ItemInformation> GetRewards(LevelKind, const std::string& difficulty) const override {
        const TokenAndShopEventInstance* event = m_events.GetActiveEvent();
        if (!event) return {};
        return {{event->ID(), event->GetTokenRewardForMatchDifficulty(difficulty)}};
    }
    void Credit(const std::vector<ItemInformation>& rewards) override {
        for (const ItemInformation& tokens : rewards) {
            // The balance is read anew for each entry, so entries with the same ID add up.
            const EventCurrencyHandler purse = m_currencies.GetEventCurrencyHandler(tokens.ItemID);
            purse.SetQuantity(purse.Quantity() + tokens.Quantity);
        }
    }
    void AddTo(MatchThree::MatchThreeSessionModel& attempt, const ItemInformation& promised, int won) const override {
        attempt.AddEvent(promised.ItemID);
        // Won tokens are taken off the balance, so the two fields don't overlap: with 30 in the
        // purse and 10 won, 20 are available and 10 collected.
        attempt.EventTokensAvailable = m_currencies.GetEventCurrencyHandler(promised.ItemID).Quantity() - won;
        attempt.EventTokensCollected = won;
    }

private:
    const TokenAndShopEventController& m_events;
    EventCurrencyService& m_currencies;
    MatchThree::MatchCompleteEventRewardProvider& m_levels;
};

}  // namespace Velmora
