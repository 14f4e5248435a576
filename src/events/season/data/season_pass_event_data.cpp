/*
 * Joins the tiers from a season's files with the items that the operators set, then works out
 * which tier is reached, which gifts can be collected and when the season ends. BuildTiers reads
 * Terms, so Terms must be filled before it, and questions about tiers come after it. Progress is
 * not kept here: it is looked up in the current player's models at each call. A gift's state is
 * likewise worked out afresh from tokens, pass, unlock rules and collected ids.
 */
#include "events/season/data/season_pass_event_data.h"

#include <algorithm>

namespace Velmora {

namespace {

// Tiers of the files and of the operators both get their ids here, so those without an ID match by
// place: the third is "2" on both sides.
template <class Tier>
std::string IDOf(const Tier& tier, int index) {
    return tier.ID.empty() ? std::to_string(index) : tier.ID;
}

}  // namespace

void SeasonPassEventData::BuildTiers(const SeasonPassRawLocalData& local) {
    BaseDependencies = local.BaseDependencies;
    // Pointers that TryGetTierReward or GetTierRewardFromID gave earlier are invalid from here on.
    Tiers.clear();
    int total = 0;
    for (const SeasonPassRawLocalData::Tier& raw : local.Tiers) {
        const int index = static_cast<int>(Tiers.size());
        const auto rewardOf = [&raw, index](TierRewardType type, const SeasonPassRawLocalData::TierReward& given) {
            return Reward{.TierType = type,
                          .TierIndex = index,
                          .TierID = IDOf(raw, index),
                          .IsGiftbox = given.IsGiftbox,
                          .HOGMasteryID = given.HOGMasteryID,
                          .WBUnlockableID = given.WBUnlockableID,
                          .Series = given.Series};
        };
        // The files give the step from one tier to the next, and the sum is kept beside it: steps
        // of 0, 10 and 15 give totals of 0, 10 and 25.
        total += raw.TokensNeeded;
        Tiers.push_back({index, raw.TokensNeeded, total, rewardOf(TierRewardType::Free, raw.FreeRewards),
                         rewardOf(TierRewardType::Premium, raw.PremiumRewards), raw.Dependencies});
    }
    for (int index = 0; const SeasonPassRawGMCData::Tier& terms : Terms.Tiers) {
        const std::string id = IDOf(terms, index++);
        // Items find their tier by id, not by order. Terms for a tier that the files don't have
        // are passed over.
        const auto tier = std::ranges::find(Tiers, id, [](const SeasonPassTier& one) { return one.FreeReward.TierID; });
        if (tier == Tiers.end()) continue;
        tier->FreeReward.ItemRewards = terms.FreeRewards;
        tier->PremiumReward.ItemRewards = terms.PremiumRewards;
    }
}

// --- the player's record

SeasonPassEventProgress& SeasonPassEventData::SaveData() const {
    // This may add a record although the method is const, because the record belongs to the
    // player's models and not to this object.
    auto& events = m_services.models.GetOrRegisterForCurrentPlayer<SeasonPassProgressModel>().Events;
    if (SeasonPassEventProgress* known = events.Find(ID)) return *known;
    SeasonPassEventProgress& made = events[ID];
    made.ID = ID;
    made.Theme = Theme;
    return made;
}

DateTime SeasonPassEventData::EndTime() const {
    const SeasonPassEventProgress& progress = SaveData();
    return progress.HasBeenActivated ? progress.GetEnd(m_services.clock.UtcNow()) : GlobalEndTime;
}

void SeasonPassEventData::BringBackFromTheFuture() const {
    SeasonPassEventProgress& progress = SaveData();
    const DateTime now = m_services.clock.UtcNow();
    if (!PersonalPeriod::IsPossible(now)) return;
    if (progress.HasBeenActivated) progress.HeedClock(now);
    const bool isComplete = progress.HasBeenActivated && HasCollectedAllRewards();
    // Reopens the season only while time is left and a gift is still uncollected. In a season
    // never activated, isComplete is false, so time alone decides.
    if (now < EndTime() && !isComplete) progress.IsArchived = progress.CanTerminate = false;
}

// --- tokens and tiers

int SeasonPassEventData::CalculateTierFromTokens(int tokens) const {
    // Searches from the last tier back, so the highest one within reach wins, also among equal
    // totals. With totals of 0, 10 and 25, 12 tokens give tier 1.
    const auto reached = std::find_if(Tiers.rbegin(), Tiers.rend(), [tokens](const SeasonPassTier& tier) {
        return tier.TotalTokensNeeded <= tokens;
    });
    return reached == Tiers.rend() ? 0 : reached->Index;
}

int SeasonPassEventData::GetNextAvailableTier(int tierIndex) const {
    // The inner max keeps the upper bound at 0 when there are no tiers, since clamp needs a valid
    // range. With three tiers, 1 gives 2 and 2 stays 2.
    return std::clamp(tierIndex + 1, 0, std::max(0, static_cast<int>(Tiers.size()) - 1));
}

// --- gifts

const SeasonPassTierReward* SeasonPassEventData::TryGetTierReward(int tierIndex, TierRewardType type) const {
    if (tierIndex < 0 || tierIndex >= static_cast<int>(Tiers.size())) return nullptr;
    const SeasonPassTier& tier = Tiers[static_cast<std::size_t>(tierIndex)];
    return type == TierRewardType::Free ? &tier.FreeReward : &tier.PremiumReward;
}

const SeasonPassTierReward* SeasonPassEventData::GetTierRewardFromID(const std::string& rewardId) const {
    for (const SeasonPassTier& tier : Tiers) {
        for (const Reward* reward : {&tier.FreeReward, &tier.PremiumReward}) {
            if (reward->ID() == rewardId) return reward;
        }
    }
    return nullptr;
}

std::set<std::string>& SeasonPassEventData::Collected(TierRewardType type) const {
    // Hands out the record's own set, so that the insert in MarkAsCollected changes the player's
    // progress itself.
    SeasonPassEventProgress& progress = SaveData();
    return type == TierRewardType::Free ? progress.CollectedFreeTierRewards : progress.CollectedPremiumTierRewards;
}

TierRewardState SeasonPassEventData::StateOf(const Reward& reward) const {
    // Comes first, so that a gift already taken stays Collected even if the rules below would lock
    // it now.
    if (IsCollected(reward)) return TierRewardState::Collected;
    const bool isOpen = CurrentTier() >= reward.TierIndex && IsTierPrerequisitesMet(reward);
    return isOpen ? TierRewardState::Unlocked : TierRewardState::Locked;
}

bool SeasonPassEventData::IsTierPrerequisitesMet(const Reward& reward) const {
    const bool isFree = reward.TierType == TierRewardType::Free;
    if (!isFree && !HasPurchasedPremiumPass()) return false;
    const auto& rules = UnlockRules;
    const bool isInOrder = isFree ? rules.UnlockFreeTiersSequentially : rules.UnlockPremiumTiersSequentially;
    const auto& exempt =
        isFree ? rules.FreeTiersExemptFromSequentialUnlock : rules.PremiumTiersExemptFromSequentialUnlock;
    if (isInOrder && std::ranges::find(exempt, reward.TierIndex) == exempt.end()) {
        // Looks only at the tier directly before. For tier 0 the index is -1, which gives null, so
        // nothing holds it back. An exempt tier skips this test, but the tier after it still waits
        // for its gift.
        const Reward* before = TryGetTierReward(reward.TierIndex - 1, reward.TierType);
        if (before && !IsCollected(*before)) return false;
    }
    const auto& additional = isFree ? rules.AdditionalFreeTierPrerequisites : rules.AdditionalPremiumTierPrerequisites;
    const auto asked =
        std::ranges::find(additional, reward.TierIndex, &SeasonPassRewardEvaluatorConfig::TierPrerequisites::TierIndex);
    // A tier without an entry has no further conditions.
    return asked == additional.end() || m_services.prerequisites.AreAllPrerequisitesMet(asked->Prerequisites);
}

bool SeasonPassEventData::HasCollectedAllRewards() const {
    // all_of is true for an empty list, so without the first test a season with no tiers would
    // count as complete.
    return !Tiers.empty() && std::ranges::all_of(Tiers, [this](const SeasonPassTier& tier) {
        return IsCollected(tier.FreeReward) && IsCollected(tier.PremiumReward);
    });
}

bool SeasonPassEventData::HasCollectableReward() const {
    return std::ranges::any_of(Tiers, [this](const SeasonPassTier& tier) {
        return CanCollect(tier.FreeReward) || CanCollect(tier.PremiumReward);
    });
}

engine::OrderedMap<std::string, int> SeasonPassEventData::GetTotalEventRewards(TierRewardType type,
                                                                               bool includeGiftboxContents) const {
    engine::OrderedMap<std::string, int> totals;
    for (const SeasonPassTier& tier : Tiers) {
        const Reward& reward = type == TierRewardType::Free ? tier.FreeReward : tier.PremiumReward;
        // A closed box counts as one GiftBox whatever it holds: two boxes and a plain gift of 5 of
        // an item give GiftBox 2 and that item 5.
        if (reward.IsGiftbox && !includeGiftboxContents) {
            ++totals[k_itemGiftBox];
            continue;
        }
        for (const ItemInformation& item : reward.ItemRewards) totals[item.ItemID] += item.Quantity;
    }
    return totals;
}

std::vector<SeasonPassTierReward> SeasonPassEventData::GetAllUnclaimedPremiumPassRewards() const {
    std::vector<Reward> rewards;
    for (const SeasonPassTier& tier : Tiers) {
        if (tier.Index >= CurrentTier()) break;
        const Reward& reward = tier.PremiumReward;
        // A later reward of a series drops the earlier one and goes to the end of the list;
        // rewards without a series all stay.
        if (!reward.Series.empty())
            std::erase_if(rewards, [&reward](const Reward& earlier) { return earlier.Series == reward.Series; });
        rewards.push_back(reward);
    }
    return rewards;
}

SeasonPassDependencyData SeasonPassEventData::GetContentDependencyData(int fromTier, int toTier) const {
    SeasonPassDependencyData data;
    for (const SeasonPassTier& tier : Tiers) {
        if (tier.Index >= fromTier && tier.Index < toTier) data.Merge(tier.CombinedDependencyData());
    }
    // Stands outside the loop, so the season's own needs are included even when the range holds no
    // tier, as from 3 to 3.
    data.Merge(BaseDependencies);
    return data;
}

}  // namespace Velmora
