/*
 * Lays out a season's gifts in two rows of cards, with a track whose marks stand over the middle
 * of each tier, and carries out what the player presses. Init builds it all and has to come first,
 * since the other methods work on the season and the cards it stores. A press on a claimable card
 * either hands a due story to the listener, who comes back through CollectRewardFromTask, or goes
 * straight to Collect. There the gift is granted first and shown afterwards by ShowGift, which
 * ends by refreshing the cards.
 */
#include "events/season/popups/season_pass_reward_panel.h"

#include <algorithm>

#include "analytics/signals/event_signals.h"
#include "economy/ui/gifts/gift_award_utils.h"
#include "economy/unlockables/world_builder_unlockable_utils.h"
#include "engine/base/storage/joint_write.h"
#include "ui/text/localisation_utils.h"
#include "world/story/task_action.h"

namespace Velmora {

REGISTER_COMPONENT(SeasonPassTierMarker);
REGISTER_COMPONENT(SeasonPassRewardPanel);

namespace {

GiftAwardPopupType BoxOf(const SeasonPassTierReward& reward) {
    // Gifts for the world and unlocked scenes get the kind without a bounce. Plain items, and a
    // grand prize too, fall to the default.
    switch (reward.ViewType(false)) {
        case TierRewardViewType::FreeRewardChest: return GiftAwardPopupType::SeasonPassEventFreeGiftbox;
        case TierRewardViewType::PremiumRewardChest: return GiftAwardPopupType::SeasonPassEventPremiumGiftbox;
        case TierRewardViewType::WorldBuilderItem:
        case TierRewardViewType::HOGUnlocked: return GiftAwardPopupType::SeasonPassNakedRewardsNoBounce;
        default: return GiftAwardPopupType::SeasonPassNakedRewards;
    }
}

bool IsForTheWorld(const ItemInformation& item) {
    return WorldBuilderUnlockableUtils::TryParseWBCollectionFromID(item.ItemID).has_value();
}

}  // namespace

void SeasonPassTierMarker::OnMarkerIndexSet(int markerIndex) {
    // Players count from one.
    for (const auto& number : m_numbers) number->SetText(LocalisationUtils::GetLocalisedDouble(markerIndex + 1));
}

void SeasonPassTierMarker::OnMarkComplete() {
    m_open->SetActive(false);
    m_reached->SetActive(true);
}

void SeasonPassRewardPanel::Init(SeasonPassEventData& season) {
    m_season = &season;
    // With the default sizes, ten tiers take 10 * 236 = 2360, and the content is 2360 + 2 * 34 =
    // 2428 wide. The track is one tier shorter, 2124, as it loses half a tier at both ends.
    const float width = m_tierWidth * static_cast<float>(season.Tiers.size());
    m_contentRoot->SetSize({width + 2 * m_sideRoom, m_contentRoot->Size().y});
    FillRow(TierRewardType::Free, m_freeEntry, *m_freeRow);
    FillRow(TierRewardType::Premium, m_premiumEntry, *m_premiumRow);
    FillTrack(width - m_tierWidth);
    // The cards must exist by now, as this gives them their first state. ScrollTo in turn needs
    // the content size set above.
    RefreshDisplay(season.HasPendingTierUpgradeCeremony());
    ScrollTo(FocusedTier());
}

void SeasonPassRewardPanel::FillRow(TierRewardType type, const engine::TemplateLink& look, engine::Object& row) {
    for (const SeasonPassTier& tier : m_season->Tiers) {
        auto* entry = look.Instantiate(&row).Get<SeasonPassRewardEntry>();
        if (!entry) return;
        const SeasonPassTierReward& reward = *m_season->TryGetTierReward(tier.Index, type);
        // Whether the gift's task has a cinematic decides on the film mark, which only a free card
        // with a story picture shows.
        entry->Init(*m_season, reward, m_tasks->HasAction(*m_season, reward.TaskID(), TaskActionType::ShowCinematic));
        entry->OnCollectPressedEvent.Add(this, &SeasonPassRewardPanel::OnCollectPressed);
        entry->OnInfoPressedEvent.Add(this, [this](const SeasonPassRewardEntry& pressed) { ShowInfo(pressed); });
        entry->OnPreviewPressedEvent.Add(
            this, [this](const SeasonPassRewardEntry& pressed) { OnPreviewPressedEvent.Raise(pressed.Reward()); });
        // Both rows share this list, free cards first, so a search by task meets a free card
        // before a premium one.
        m_entries.emplace_back(entry);
    }
}

// From the middle of the first tier to the middle of the last one.
void SeasonPassRewardPanel::FillTrack(float width) {
    const std::size_t tiers = m_season->Tiers.size();
    // One tier has no way to go, and the marks below would be divided by tiers - 1 = 0.
    m_track->GetObject().SetActive(tiers > 1);
    if (tiers < 2) return;
    m_track->GetObject().SetSize({width, m_track->GetObject().Size().y});
    m_trackFill->SetSize({width - m_trackFrame, m_trackFill->Size().y});
    // The marks are spread evenly from 0 to 1: five tiers stand at 0, 0.25, 0.5, 0.75 and 1.
    // PlayIntro places the progress by the same rule, so the bar stops exactly at a mark.
    std::vector<ProgressReward> marks;
    for (std::size_t i = 0; i < tiers; ++i)
        marks.push_back(
            {.threshold = static_cast<float>(i) / static_cast<float>(tiers - 1), .thumbnail = "SeasonPassTierMarker"});
    m_track->PopulateRewards(std::move(marks));
}

engine::Routine SeasonPassRewardPanel::PlayIntro() {
    const int last = static_cast<int>(m_season->Tiers.size()) - 1;
    const int seen = m_season->SaveData().LastSeenTier, now = m_season->CurrentTier();
    // Has to come before the first use of place, which divides by last.
    if (last < 1) co_return;
    // With eleven tiers, last seen at 2 and now at 5, the track jumps to 4 / 10 = 0.4 and then
    // counts to 0.5.
    const auto place = [last](int tier) { return static_cast<float>(tier) / static_cast<float>(last); };
    // Of several new tiers only the last one is counted.
    m_track->UpdateProgress(place(now > seen ? now - 1 : now),
                            {.shouldAnimate = false, .shouldMarkMarkersAsComplete = true});
    m_track->MarkIgnoreAnyRewardsBelowProgress(m_track->GetCurrentProgress());
    if (now > seen) co_await m_track->CountProgressRoutine(place(now), true);
    // Stored only after the count, so an intro that is stopped halfway is played again the next
    // time.
    m_season->SaveData().LastSeenTier = now;
}

void SeasonPassRewardPanel::RefreshDisplay(bool areCollectButtonsDisabled) {
    // Kept for Collect, which redraws with the same setting when nothing was granted.
    m_areCollectButtonsDisabled = areCollectButtonsDisabled;
    for (const auto& entry : m_entries) entry->UpdateUI(areCollectButtonsDisabled);
}

// --- what is seen first

int SeasonPassRewardPanel::FocusedTier() const {
    // A new tier that is still to be celebrated goes before any older gift that waits.
    if (m_season->HasPendingTierUpgradeCeremony()) return m_season->CurrentTier();
    // What can be taken now, or else where the player is.
    for (const SeasonPassTier& tier : m_season->Tiers) {
        if (m_season->CanCollect(tier.FreeReward) || m_season->CanCollect(tier.PremiumReward)) return tier.Index;
    }
    return m_season->CurrentTier();
}

void SeasonPassRewardPanel::ScrollTo(int tier) {
    const float view = m_scroll->GetObject().Size().x, hidden = m_contentRoot->Size().x - view;
    // When all the content fits into the view there is nothing to scroll, and the division below
    // would have no valid divisor.
    if (hidden <= 0) return;
    // Brings the middle of the tier to the middle of the view. With the default sizes, content of
    // 2428 and a view of 1000, tier 4 has its middle at 34 + 4.5 * 236 = 1096, which gives (1096 -
    // 500) / 1428, about 0.42. For tier 0 the result is negative and is clamped to 0.
    const float middle = m_sideRoom + (static_cast<float>(tier) + 0.5f) * m_tierWidth;
    m_scroll->SetNormalizedPosition({engine::Clamp01((middle - view / 2) / hidden), 0});
}

// --- what the player presses

// The hint stays inside the panel; only its tail follows the card all the way.
void SeasonPassRewardPanel::ShowInfo(const SeasonPassRewardEntry& entry) {
    const std::string key = entry.GetMessageLocaKey();
    // A claimable card has no message, so no hint opens.
    if (key.empty()) return;
    engine::Object& hint = m_toolTip->GetObject();
    // Set as a world position and read back as a local one, which turns the card's place into the
    // coordinates that the clamping works in.
    hint.SetWorldPosition(entry.RewardPlace());
    const engine::Vec3 card = hint.LocalPosition();
    // In a panel of 1000 with a hint of 400 and the default margin, room is 300 and tailRoom 140.
    // A card at 380 puts the hint at 300 and its tail at 80; for a card at 480 the tail stops at
    // 140. Neither value may be negative, because std::clamp needs its lower bound not to exceed
    // the upper one.
    const float room = (GetObject().Size().x - hint.Size().x) / 2, tailRoom = hint.Size().x / 2 - m_tailMargin;
    const float x = std::clamp(card.x, -room, room);
    hint.SetLocalPosition({x, card.y, card.z});
    const engine::Vec3 tail = m_toolTipTail->LocalPosition();
    m_toolTipTail->SetLocalPosition({std::clamp(card.x - x, -tailRoom, tailRoom), tail.y, tail.z});
    m_toolTip->ShowTooltip(key);
}

void SeasonPassRewardPanel::OnCollectPressed(SeasonPassRewardEntry& entry) {
    // Another finger may have opened something over it, such as the preview of a gift.
    if (m_popupManager->CurrentPopup() != GetObject().GetInParents<AbstractPopupController>()) return;
    // The state is that of the last refresh. A card that can't be taken answers the press with the
    // reason.
    if (entry.GetState() != SeasonPassRewardEntry::States::CLAIMABLE) return ShowInfo(entry);
    const std::string task = entry.Reward().TaskID();
    // Nothing is granted yet when a story is due; the card stays claimable until
    // CollectRewardFromTask is called with this task.
    if (m_tasks->IsTaskDue(*m_season, task)) OnTaskRewardEvent.Raise(task);
    else Collect(entry);
}

void SeasonPassRewardPanel::CollectRewardFromTask(const std::string& taskId) {
    const auto entry =
        std::ranges::find_if(m_entries, [&](const auto& one) { return one->Reward().TaskID() == taskId; });
    if (entry != m_entries.end() && (*entry)->GetState() == SeasonPassRewardEntry::States::CLAIMABLE) Collect(**entry);
}

void SeasonPassRewardPanel::Collect(SeasonPassRewardEntry& entry) {
    std::vector<ItemInformation> granted;
    {
        // Both the grant and the saving of world objects run while this lives, and the braces end
        // it before any ceremony starts.
        const engine::JointWrite together;
        granted = m_rewards->Collect(*m_season, entry.Reward());
        m_worldObjects->Save(granted);
    }
    // Nothing granted means nothing to celebrate, so neither ceremony event is raised.
    if (granted.empty()) return RefreshDisplay(m_areCollectButtonsDisabled);
    StartRoutine(ShowGift(&entry, std::move(granted)), true);
}

engine::Routine SeasonPassRewardPanel::ShowGift(engine::Ref<SeasonPassRewardEntry> entry,
                                                std::vector<ItemInformation> granted) {
    OnRewardCeremonyBegins.Raise();
    const SeasonPassTierReward& reward = entry->Reward();
    // Collect has already granted the rewards, hence isCredited: this routine only shows them.
    GiftAward gift{.rewards = granted, .textKey = "T[SEASON_GIFT]", .type = BoxOf(reward), .isCredited = true};
    gift.startPosition = entry->RewardPlace();
    gift.occasion =
        reward.TierType == TierRewardType::Free ? ItemReceivedSignal::k_seasonFree : ItemReceivedSignal::k_seasonPaid;
    // The card's own content makes way for the gift that starts from its place. The refresh below
    // keeps it hidden once the card counts as claimed.
    entry->HideReward();
    co_await engine::UntilDone([&](auto done) { GiftAwardUtils::Award(gift, done); });
    // One item for the world is enough to hide the popups, and they stay hidden until its ceremony
    // is over.
    if (std::ranges::any_of(granted, IsForTheWorld)) {
        m_popupManager->Hide();
        co_await m_worldObjects->PerformCeremonies(granted);
        m_popupManager->Show();
    }
    // Also clears the remembered flag, so a button of the current tier that was waiting can appear
    // now.
    RefreshDisplay(false);
    // Whoever has taken the last gift is done with the season.
    if (m_season->RequestStateUpdate) m_season->RequestStateUpdate();
    // Comes last, so listeners find the cards already refreshed.
    OnRewardCeremonyEnds.Raise();
}

}  // namespace Velmora
