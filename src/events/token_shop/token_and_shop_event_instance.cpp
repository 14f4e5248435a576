/*
 * Joins an event's shop data with what the player owns and has saved. The constructor brings
 * rewards and tiers into order and names the unnamed ones, and the later lookups rely on that.
 * Progress isn't stored anywhere: it is counted afresh from the owned items, while the saved data
 * only remembers which rewards were given for it. The event may vanish at any time, so whatever
 * needs it checks for that first and falls back to a neutral answer.
 */
#include "events/token_shop/token_and_shop_event_instance.h"

#include <algorithm>

#include "core/utils/log_utils.h"
#include "economy/unlockables/world_builder_unlockable_utils.h"
#include "events/live/texts/kzr_event_localisation_key.h"

namespace Velmora {

namespace {

// All that an event says to the player.
const std::vector<std::string> k_locKeys{"l-shop-event-token-singular",
                                         "l-shop-event-token-plural",
                                         "t-shop-event-title",
                                         "l-shop-event-min-task",
                                         "l-shop-event-text",
                                         "l-shop-event-last-chance",
                                         "t-shop-event-help-title",
                                         "l-shop-event-help-step1-text",
                                         "l-shop-event-help-step2-text",
                                         "l-shop-event-help-step3-text",
                                         "t-shop-event-fullpreview",
                                         "t-shop-event-notenough-title",
                                         "l-shop-event-notenough-text",
                                         "l-shop-event-unusedtokens-text",
                                         "l-shop-event-tutorial1-text",
                                         "l-shop-event-tutorial2-text",
                                         "t-quit-and-lose",
                                         "l-shop-event-edit-mode-advice"};

TokenAndShopEventPurchasableItem ToItem(const ShopPrize& prize, const UnlockableService& unlockables) {
    TokenAndShopEventPurchasableItem item{.UnlockableID = prize.ID, .Cost = prize.Cost};
    // Neither problem keeps the item out of the shop. It is logged, and the item still counts in
    // the progress.
    if (!unlockables.IsValidUnlockable(prize.ID)) LogUtils::ErrorLog("A shop sells what nobody can own: " + prize.ID);
    const auto look = WorldBuilderUnlockableUtils::TryParseWBCollectionFromID(prize.ID);
    // Such an item keeps its ID and cost but has no collection, plot or choice.
    if (!look) {
        LogUtils::ErrorLog("A shop sells what is no thing for the world: " + prize.ID);
        return item;
    }
    item.CollectionName = look->collection;
    item.PlotID = look->plot;
    item.ChoiceID = look->choice;
    return item;
}

}  // namespace

// The getters for tokens and prizes throw from within the initialisers, so unusable data never
// leaves a half-built instance.
TokenAndShopEventInstance::TokenAndShopEventInstance(TokenAndShopEvent& event,
                                                     const TokenAndShopEventComponentProxy& content,
                                                     UnlockableService& unlockables, EventCurrencyService& currencies,
                                                     std::shared_ptr<Content::GMCK> skin)
    : m_event(&event),
      m_unlockables(unlockables),
      m_currencies(currencies),
      m_theme(content.GetTheme()),
      m_participationTask(content.GetParticipationTask()),
      // Levels are called "Medium" where events speak of normal ones.
      m_difficultyToTokens{
          {"Easy", content.GetEasyTokens()}, {"Medium", content.GetNormalTokens()}, {"Hard", content.GetHardTokens()}},
      m_prizes(content.GetShopPrizes()),
      m_skin(std::move(skin)) {
    // A copy, so the ID and the token count can still be asked for when the event is gone.
    TokenID = event.Id();
    // Keeps the order of the data, which is also the order in which TryGetFirstUnPurchased looks.
    for (const ShopPrize& prize : m_prizes.Prizes) PurchasableItems.push_back(ToItem(prize, unlockables));
    // Sorted before the numbering, because the numbers follow the thresholds. Being stable, it
    // leaves rewards with equal thresholds as the data has them, so their numbers don't vary from
    // start to start.
    std::ranges::stable_sort(m_prizes.ProgressRewards, {}, &ShopProgressReward::ProgressThreshold);
    // Rewards with an ID use up a place too: "", "a", "" become "1", "a", "3". Saves remember
    // these numbers, so putting a reward before an unnamed one in a running event changes which
    // one counts as given.
    for (int place = 1; ShopProgressReward & reward : m_prizes.ProgressRewards) {
        if (reward.ID.empty()) reward.ID = std::to_string(place);
        ++place;
    }
    // TryGetTokenRewardTier searches by halves and needs this order.
    std::ranges::stable_sort(m_prizes.ConclusionRewardTiers, {}, &ShopConclusionRewardTier::MaximumTokensForTier);
}

void TokenAndShopEventInstance::LoadTexts(const UI::RewardNames& names) {
    // Without the event there is nothing to read from, and the texts loaded before stay.
    if (!m_event) return;
    m_texts.Init(*m_event, k_locKeys);
    m_texts.DuplicateValue("l-shop-event-token-plural", "Tokens");
    // Not among the event's own texts, as the name comes from the reward itself. It is looked up
    // anew with each loading.
    m_texts.Add("Grand Prize", names.NameOf(GrandPrizeUnlockable()));
}

TokenAndShopEventState TokenAndShopEventInstance::State() const {
    // No event, no current state and a state with an unknown name all come out as NotVisible, so
    // callers need no case for them.
    const FSMState* state = m_event ? m_event->CurrentState() : nullptr;
    return state ? engine::EnumFromName<TokenAndShopEventState>(state->Id).value_or(TokenAndShopEventState::NotVisible)
                 : TokenAndShopEventState::NotVisible;
}

int TokenAndShopEventInstance::GetTokenRewardForMatchDifficulty(const std::string& difficulty) const {
    // The keys are those of levels, so "Medium" finds the normal tokens, whereas "Normal" finds
    // nothing and pays 0.
    if (const int* tokens = m_difficultyToTokens.Find(difficulty)) return *tokens;
    LogUtils::ErrorLog(fmt::format("{} pays nothing for levels that are called {}", ID(), difficulty));
    return 0;
}

const ShopConclusionRewardTier* TokenAndShopEventInstance::TryGetTokenRewardTier(int tokens) const {
    const auto& tiers = m_prizes.ConclusionRewardTiers;
    // Finds the first tier whose maximum is above the tokens. With maxima 10 and 50, 9 tokens get
    // the first tier, 10 already the second, and 50 or 200 run past the end and get the second as
    // well.
    const auto tier = std::ranges::upper_bound(tiers, tokens, {}, &ShopConclusionRewardTier::MaximumTokensForTier);
    if (tiers.empty()) return nullptr;
    // Who has saved more than anybody thought possible, gets what the last tier gives.
    return tier == tiers.end() ? &tiers.back() : &*tier;
}

const TokenAndShopEventPurchasableItem* TokenAndShopEventInstance::TryGetFirstUnPurchased() const {
    const auto first =
        std::ranges::find_if_not(PurchasableItems, [this](const auto& item) { return IsPurchased(item); });
    // None when everything is bought, and also when the shop is empty.
    return first == PurchasableItems.end() ? nullptr : &*first;
}

float TokenAndShopEventInstance::CurrentProgress() const {
    // Avoids dividing by zero, and keeps an empty shop from counting as complete.
    if (PurchasableItems.empty()) return 0;
    const auto bought = std::ranges::count_if(PurchasableItems, [this](const auto& item) { return IsPurchased(item); });
    // Three of four items give 0.75. With all of them bought a number is divided by itself, which
    // is exactly 1, so IsComplete can compare without a tolerance.
    return static_cast<float>(bought) / static_cast<float>(PurchasableItems.size());
}

std::string TokenAndShopEventInstance::GrandPrizeUnlockable() const {
    if (m_prizes.ProgressRewards.empty()) return {};
    // The last reward has the highest threshold because of the sorting in the constructor. Of its
    // things the first valid unlockable counts.
    const auto things = m_unlockables.GetValidUnlockableIdsFromRewards(m_prizes.ProgressRewards.back().Rewards);
    return things.empty() ? std::string() : things.front();
}

std::vector<ItemInformation> TokenAndShopEventInstance::TakeDueProgressRewards() {
    const auto& rewards = m_prizes.ProgressRewards;
    const float progress = CurrentProgress();
    std::vector<ItemInformation> due;
    // When the event is gone this does nothing, so nothing is due and nothing gets lost.
    ChangeSaveData([&](TokenAndShopEventSavedData& saved) {
        // Turns a bare count into the IDs that the constructor gives by place: 2 becomes "2" and
        // "1". It ends at 0, so this happens once for a save.
        for (; saved.RewardsGiven > 0; --saved.RewardsGiven)
            saved.GivenRewards.insert(std::to_string(saved.RewardsGiven));
        for (const ShopProgressReward& reward : rewards) {
            // The threshold is tested first, so a reward not reached yet is never marked as given.
            // With thresholds 0.25, 0.5 and 1, a progress of 0.5 and "1" already given, only "2"
            // is due.
            if (reward.ProgressThreshold > progress || !saved.GivenRewards.insert(reward.ID).second) continue;
            due.insert(due.end(), reward.Rewards.begin(), reward.Rewards.end());
        }
    });
    return due;
}

const TokenAndShopEventSavedData& TokenAndShopEventInstance::SaveData() const {
    // Static, because a reference to it is returned.
    static const TokenAndShopEventSavedData k_none;
    return m_event ? m_event->GetSavedDataOfType<TokenAndShopEventSavedData>() : k_none;
}

void TokenAndShopEventInstance::DressObject(engine::Object& object) const {
    KZREventLocalisationKey::RelocaliseObject(object, m_texts);
    Content::GMCKSelfDestruct::AttachGMCKAsSelfDestructing(&object, m_skin);
    m_skin->ReskinObject(object);
    // "Global" is applied after "Default", so it has the last word where both change the same
    // thing.
    for (const char* id : {"Default", "Global"}) {
        if (const UI::Tweak* tweak = m_prizes.UITweaks.Find(id)) tweak->Apply(object);
    }
}

}  // namespace Velmora
