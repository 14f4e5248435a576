/*
 * Fills one reward card and keeps it in step with the season. Init comes first: it hides the
 * optional parts and then turns on what the reward calls for. After that UpdateUI can run as often
 * as needed; it asks the season about this reward, stores a state and a lock reason, and sets the
 * marks and buttons from them. GetMessageLocaKey reads those two stored values, so it tells what
 * the last UpdateUI found.
 */
#include "events/season/popups/season_pass_reward_entry.h"

#include "core/utils/log_utils.h"
#include "engine/animation/animator.h"
#include "ui/text/localisation_utils.h"

namespace Velmora {

REGISTER_COMPONENT(SeasonPassRewardEntry);

namespace {

// A part that isn't set is skipped, so a card's layout may do without it.
void Show(const engine::Ref<engine::Object>& part, bool isShown = true) {
    if (part) part->SetActive(isShown);
}

}  // namespace

void SeasonPassRewardEntry::Init(const SeasonPassEventData& season, const SeasonPassTierReward& reward, bool isFilm) {
    // The season is only referred to, because UpdateUI asks it again each time, while the reward
    // is copied.
    m_season = &season;
    m_reward = reward;
    // Whatever the layout leaves switched on is hidden here, so the steps below only have to turn
    // things on.
    for (const auto& part : {m_giftBox, m_cornerGiftBox, m_filmMark, m_sceneMark, m_previewButton}) Show(part, false);
    m_item->GetObject().SetActive(false);
    for (const auto& item : m_pair) item->GetObject().SetActive(false);
    m_picture->GetObject().SetActive(false);
    m_title->GetObject().SetActive(false);
    // The story has to come before ShowContent, which looks at whether the picture is on to choose
    // what fits beside it.
    if (reward.TierType == TierRewardType::Free) ShowStory(isFilm);
    ShowContent();
}

// --- what is in it

void SeasonPassRewardEntry::ShowStory(bool isFilm) {
    const engine::SpriteRef thumbnail = m_pictures->FindNarrativeTaskThumbnail(*m_season, m_reward.TierIndex);
    // Without a thumbnail the title and the film mark stay off too, and ShowContent treats the
    // card as one without a story.
    if (!thumbnail) return;
    ShowPicture(thumbnail);
    std::string title;
    if (LocalisationUtils::TryGetLocalisedTextFromKey(m_reward.TaskID(), title)) ShowTitle(title);
    Show(m_filmMark, isFilm);
}

void SeasonPassRewardEntry::ShowContent() {
    // The picture was hidden in Init, so it can only be on here because ShowStory found a
    // thumbnail. A chest then takes the corner box; without a story it takes the big one.
    const bool hasStory = m_picture->GetObject().IsActive();
    switch (m_reward.ViewType()) {
        case TierRewardViewType::WorldBuilderItem: return ShowWorldBuilderItem();
        case TierRewardViewType::HOGUnlocked: return ShowHOGScene();
        case TierRewardViewType::SingleBasicReward:
        case TierRewardViewType::DoubleBasicReward:
            // Plain items are drawn only when the card has no story; otherwise the corner box
            // stands for them and a warning is logged.
            if (!hasStory) return ShowItems();
            LogUtils::WarningLog(m_reward.ID() + " has a story and no gift box, which there is no room for");
            return Show(m_cornerGiftBox);
        case TierRewardViewType::FreeRewardChest:
        case TierRewardViewType::PremiumRewardChest: return Show(hasStory ? m_cornerGiftBox : m_giftBox);
        // Nothing is added for these two, so a free card shows its story alone, if it has one.
        case TierRewardViewType::GrandPrizeRewardChest:
        case TierRewardViewType::NoRewards: return;
    }
}

void SeasonPassRewardEntry::ShowPicture(const engine::SpriteRef& picture) {
    if (!picture) return;
    m_picture->GetObject().SetActive(true);
    m_picture->SetSprite(picture);
}

void SeasonPassRewardEntry::ShowTitle(const std::string& text) {
    m_title->GetObject().SetActive(!text.empty());
    m_title->SetText(text);
}

// What is found replaces a story's picture and title one by one: with no thumbnail the story's
// picture stays, and with no label key its title does.
void SeasonPassRewardEntry::ShowWorldBuilderItem() {
    const auto item = m_pictures->FindWorldBuilderItem(m_reward.WBUnlockableID);
    ShowPicture(item.thumbnail);
    if (!item.labelKey.empty()) ShowTitle(LocalisationUtils::GetLocalisedTextFromKey(item.labelKey));
}

void SeasonPassRewardEntry::ShowHOGScene() {
    const std::string& level = m_reward.HOGMasteryID;
    ShowPicture(m_pictures->FindHOGMasteryThumbnail(*m_season, level));
    m_pictures->RegisterSceneIcon(*m_season, level);
    const std::string key = m_pictures->FindHOGTitleLocaleKey(level);
    if (!key.empty()) ShowTitle(LocalisationUtils::GetLocalisedTextFromKey(key));
    Show(m_sceneMark);
}

void SeasonPassRewardEntry::ShowItems() {
    const auto show = [this](const engine::Ref<UI::RegularRewardItemView>& view, const ItemInformation& item) {
        view->GetObject().SetActive(true);
        view->Setup(item, m_icons->GetSprite(item.ItemID));
    };
    const auto& items = m_reward.ItemRewards;
    // One item has a view of its own. Otherwise the loop ends at the shorter of the two lists, and
    // views without an item stay hidden from Init.
    if (items.size() == 1) return show(m_item, items.front());
    for (std::size_t i = 0; i < std::min(items.size(), m_pair.size()); ++i) show(m_pair[i], items[i]);
}

engine::Vec3 SeasonPassRewardEntry::RewardPlace() const { return m_content->WorldPosition(); }

// --- how it stands

void SeasonPassRewardEntry::UpdateUI(bool areCollectButtonsDisabled) {
    if (!m_season) return;
    // Read before m_state is overwritten. NONE means that the card has not been drawn yet, so a
    // button that is there from the start doesn't pop up.
    const bool isFirst = m_state == States::NONE;
    const TierRewardState state = m_season->StateOf(m_reward);
    m_state = state == TierRewardState::Collected  ? States::CLAIMED
              : state == TierRewardState::Unlocked ? States::CLAIMABLE
                                                   : States::LOCKED;
    // Cleared when the card is not locked, so that an old reason neither keeps the padlock on nor
    // gives a message.
    m_lockState = m_state == States::LOCKED ? FindLockState() : LockStates::NONE;
    Show(m_content, m_state != States::CLAIMED);
    Show(m_claimedMark, m_state == States::CLAIMED);
    Show(m_previewButton, !m_reward.WBUnlockableID.empty() && !m_isPreviewDisabled && m_state != States::CLAIMED);
    const bool isPremium = m_reward.TierType == TierRewardType::Premium;
    Show(m_light, m_state == States::CLAIMABLE && isPremium);
    // Without the pass a premium card is closed. If only progress is lacking, a premium card gets
    // the padlock and a free one doesn't; waiting for earlier gifts never brings it.
    const bool isClosed =
        m_lockState == LockStates::LOCKED_BY_PASS || (m_lockState == LockStates::LOCKED_BY_PROGRESS && isPremium);
    Show(m_padlock, isClosed && !m_isPadlockDisabled);
    // Only cards of the current tier wait. With tier 4 being celebrated, a claimable card of tier
    // 3 keeps its button, and the one of tier 4 gets it at a later update without the flag.
    const bool waits = areCollectButtonsDisabled && m_reward.TierIndex == m_season->CurrentTier();
    ShowCollectButton(m_state == States::CLAIMABLE && !waits, !isFirst);
    Show(m_waitingButton, m_lockState == LockStates::LOCKED_BY_PREVIOUS && !waits);
}

void SeasonPassRewardEntry::ShowCollectButton(bool isShown, bool popsUp) {
    // Has to be read before SetActive. The button pops up only when it goes from hidden to shown,
    // not at each refresh.
    const bool wasShown = m_collectButton->IsActive();
    m_collectButton->SetActive(isShown);
    auto* animator = m_collectButton->Get<engine::Animator>();
    if (animator && isShown && !wasShown && popsUp) animator->SetTrigger("Present");
}

SeasonPassRewardEntry::LockStates SeasonPassRewardEntry::FindLockState() const {
    // The pass is asked for first, so it outranks progress. For a player on tier 3, a locked
    // premium gift of tier 5 reads as locked by the pass if he has none, and by progress if he has
    // it; a locked free gift of tier 3 reads as waiting for the previous ones.
    if (m_reward.TierType == TierRewardType::Premium && !m_season->HasPurchasedPremiumPass())
        return LockStates::LOCKED_BY_PASS;
    return m_season->CurrentTier() < m_reward.TierIndex ? LockStates::LOCKED_BY_PROGRESS
                                                        : LockStates::LOCKED_BY_PREVIOUS;
}

std::string SeasonPassRewardEntry::GetMessageLocaKey() const {
    // Has to be checked before the lock state, which is NONE for a claimed card just as for a
    // claimable one.
    if (m_state == States::CLAIMED) return "L[REWARD_ALREADY_CLAIMED]";
    switch (m_lockState) {
        case LockStates::LOCKED_BY_PASS: return "L[GET_DRAVEL_PASS_TO_UNLOCK_THIS_REWARD]";
        case LockStates::LOCKED_BY_PROGRESS: return "L[KEEP_PLAYING_TO_RANK_UP]";
        case LockStates::LOCKED_BY_PREVIOUS: return "L[COLLECT_PREVIOUS_REWARDS]";
        case LockStates::NONE: break;
    }
    return {};
}

}  // namespace Velmora
