#pragma once

#include "economy/unlockables/unlockable_service.h"
#include "engine/base/ref.h"
#include "events/event_currency_service.h"
#include "events/live/texts/kzr_event_gmck_provider.h"
#include "events/live/texts/kzr_event_localisation_provider.h"
#include "events/token_and_shop_event_data.h"
#include "events/token_shop/token_and_shop_event.h"
#include "events/token_shop/token_and_shop_event_content.h"
#include "ui/items/reward_names.h"

namespace Velmora {

// A token-and-shop event as the player meets it: what it sells and what it gives, and how far he has got with it.
class TokenAndShopEventInstance : public TokenAndShopEventData, public engine::Tracked {
public:
    // Throws, naming what is wrong, when the event's data can't be used.
    TokenAndShopEventInstance(TokenAndShopEvent& event, const TokenAndShopEventComponentProxy& content,
                              UnlockableService& unlockables, EventCurrencyService& currencies,
                              std::shared_ptr<Content::GMCK> skin);

    const std::string& ID() const { return TokenID; }
    // The name under which the game's own data speaks of the event.
    const std::string& InstanceID() const { return m_theme; }
    // The catalogue may have dropped it, also while the player looks at it.
    bool IsThere() const { return m_event.Get() != nullptr; }
    TokenAndShopEventState State() const;
    DateTime StartTime() const { return m_event ? m_event->StartTime() : DateTime(); }
    DateTime EndTime() const { return m_event ? m_event->EndTime() : DateTime(); }
    const std::string& MinimumParticipationTask() const { return m_participationTask; }
    const KZREventLocalisationProvider& Texts() const { return m_texts; }
    // In the player's language. They speak of the grand prize by its name.
    void LoadTexts(const UI::RewardNames& names);
    const ShopPrizeDataFile& Prizes() const { return m_prizes; }

    // --- tokens
    int Tokens() const { return m_currencies.GetEventCurrencyHandler(TokenID).Quantity(); }
    // The difficulty is that of levels. An unknown one, with an error in the log, pays nothing.
    int GetTokenRewardForMatchDifficulty(const std::string& difficulty) const;
    // None when the event has nothing for them.
    const ShopConclusionRewardTier* TryGetTokenRewardTier(int tokens) const;

    // --- the shop
    bool IsPurchased(const TokenAndShopEventPurchasableItem& item) const {
        return m_unlockables.IsExactUnlockableOwned(item.UnlockableID);
    }
    const TokenAndShopEventPurchasableItem* TryGetFirstUnPurchased() const;
    // From 0 to 1.
    float CurrentProgress() const;
    bool IsComplete() const { return CurrentProgress() >= 1; }
    // The thing for the world that who buys everything gets, as it is owned; empty when there is none.
    std::string GrandPrizeUnlockable() const;
    // What the progress has earned and was not given yet. From now on it counts as given.
    std::vector<ItemInformation> TakeDueProgressRewards();

    // --- what the player has seen
    const TokenAndShopEventSavedData& SaveData() const;
    template <class Change>
    void ChangeSaveData(Change change) {
        if (!m_event) return;
        change(m_event->GetSavedDataOfType<TokenAndShopEventSavedData>());
        m_event->NoteProgress();
    }
    // Looks at once how far the event has got; otherwise it does that every second.
    void RequestStateUpdate() const {
        if (m_event) m_event->Update();
    }

    // Gives a screen that all such events share the texts, the pictures and the looks of this one.
    void DressObject(engine::Object& object) const;

private:
    engine::Ref<TokenAndShopEvent> m_event;
    UnlockableService& m_unlockables;
    EventCurrencyService& m_currencies;
    std::string m_theme, m_participationTask;
    engine::OrderedMap<std::string, int> m_difficultyToTokens;
    ShopPrizeDataFile m_prizes;
    KZREventLocalisationProvider m_texts;
    std::shared_ptr<Content::GMCK> m_skin;
};

}  // namespace Velmora
