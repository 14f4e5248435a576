/*
 * Runs the season's main screen as a sequence of celebrations with free use in between. Init fills
 * the view and locks input, the end of the intro starts the ceremonies, and EndCeremony then
 * either gives input back or closes the screen. Presses go out as events, so stories, purchases
 * and previews are handled by the listeners. The input flag also decides whether the player may
 * close the popup and whether the end of the season closes it at once.
 */
#include "events/season/popups/season_pass_popup.h"

namespace Velmora {

REGISTER_COMPONENT(SeasonPassPopup);

void SeasonPassPopup::Init(SeasonPassEventData& season, std::string finishedTask) {
    m_season = &season;
    m_pendingCompleteRewardTaskID = std::move(finishedTask);
    m_title->SetKey(season.View.EventTitleLocaleKey);
    m_subTitle->SetKey(season.View.EventSubTitleLocaleKey);
    season.SaveData().HasNewTokens = false;
    m_rewardPanel->Init(season);
    m_rewardPanel->OnRewardCeremonyBegins.Add(this, [this] { SetInput(false); });
    m_rewardPanel->OnRewardCeremonyEnds.Add(this, &SeasonPassPopup::EndCeremony);
    // Input goes off first, so nothing else can be pressed between the request for the story and
    // the closing.
    m_rewardPanel->OnTaskRewardEvent.Add(this, [this](const std::string& task) {
        SetInput(false);
        OnTaskRewardEvent.Raise(task);
        Dismiss();
    });
    m_rewardPanel->OnPreviewPressedEvent.Add(
        this, [this](const SeasonPassTierReward& reward) { OnPreviewPressed.Raise({reward.WBUnlockableID}); });
    m_tierProgressMeter->Init(season);
    // What is celebrated at that moment is shown to its end first.
    m_timer->TimerExpiredEvent.Add(this, [this] {
        // The flag outlives this moment: when input is locked, EndCeremony finds it later and
        // closes the popup then.
        m_isTimeOver = true;
        if (m_isInputEnabled) Dismiss();
    });
    m_timer->Setup(season.EndTime(), "L[ENDED]");
    const std::vector<std::string> things = AllThingsForTheWorld();
    m_grandPrize->SetActive(!things.empty());
    // The last premium tier with something for the world provides the picture; back() needs the
    // check for an empty list.
    if (!things.empty()) m_grandPrizePicture->SetSprite(m_pictures->FindWorldBuilderItem(things.back()).thumbnail);
    ShowPass();
    // Input stays locked until PlayIntroCeremony opens it.
    SetInput(false);
}

void SeasonPassPopup::Launch() {
    AbstractPopupController::Launch();
    m_eventNotifier->NotifyListeners("OnSeasonPassEventPopupShown");
    CoverWorld(true);
}

void SeasonPassPopup::Show(AnimationCallback onViewShown) {
    AbstractPopupController::Show(std::move(onViewShown));
    CoverWorld(true);
}

void SeasonPassPopup::Hide(AnimationCallback onViewHidden) {
    AbstractPopupController::Hide(std::move(onViewHidden));
    CoverWorld(false);
}

void SeasonPassPopup::InstantHide() {
    AbstractPopupController::InstantHide();
    CoverWorld(false);
}

void SeasonPassPopup::CoverWorld(bool isCovered) {
    // This is a plain flag and not a count, so covering twice needs one uncovering. Every way out
    // has to reset it, or the override would outlast the popup.
    if (SpriteStreamingManager* pictures = m_worldPictures.Find()) pictures->StreamingKillSwitchOverride = isCovered;
}

void SeasonPassPopup::OnIntroComplete() { StartRoutine(PlayIntroCeremony(), true); }

// First what levels have brought, then the tier that it leads to, and at last the gift behind a story.
engine::Routine SeasonPassPopup::PlayIntroCeremony() {
    // Without Init there is nothing to celebrate, and input stays locked.
    if (!m_season) co_return;
    co_await m_tierProgressMeter->PlayTierProgressCeremony();
    co_await m_rewardPanel->PlayIntro();
    m_rewardPanel->RefreshDisplay(false);
    SetInput(true);
    // Taking the task out of the field makes sure that its gift is collected only once.
    const std::string task = std::exchange(m_pendingCompleteRewardTaskID, {});
    if (!task.empty()) m_rewardPanel->CollectRewardFromTask(task);
    // If collecting has begun a ceremony, input is off again and the end of that ceremony calls
    // EndCeremony. Otherwise it is called here, which also catches a season that ran out during
    // the intro.
    if (m_isInputEnabled) EndCeremony();
}

void SeasonPassPopup::EndCeremony() {
    // The state and the timer are both asked, since either may have ended the season while input
    // was locked.
    const bool isOn = m_season && m_season->EventState == SeasonPassEventState::Active && !m_isTimeOver;
    if (isOn) SetInput(true);
    else Dismiss();
}

void SeasonPassPopup::SetInput(bool isEnabled) {
    m_isInputEnabled = isEnabled;
    SetIsInteractive(isEnabled);
    // The scroll lock is the reverse of the input flag; changing the flag elsewhere would let the
    // two drift apart.
    m_rewardPanel->LockScroll(!isEnabled);
}

// --- the pass

void SeasonPassPopup::ShowPass() {
    const bool isBought = m_season->HasPurchasedPremiumPass();
    m_purchaseButton->SetActive(!isBought);
    m_purchasedMark->SetActive(isBought);
}

void SeasonPassPopup::ShowPremiumPassPurchased() {
    ShowPass();
    // The reward panel has to be redrawn too, because the purchase changes more than the button
    // and the mark.
    m_rewardPanel->RefreshDisplay(false);
}

std::vector<std::string> SeasonPassPopup::AllThingsForTheWorld() const {
    std::vector<std::string> things;
    // Only the premium row counts, in the order of the tiers. Init relies on that order for the
    // grand prize.
    for (const SeasonPassTier& tier : m_season->Tiers) {
        if (!tier.PremiumReward.WBUnlockableID.empty()) things.push_back(tier.PremiumReward.WBUnlockableID);
    }
    return things;
}

// --- what the player presses

void SeasonPassPopup::OnPlay() {
    SetConsumeContext("play_button");
    SetInput(false);
    OnPlayButtonPressed.Raise();
    Dismiss();
}

void SeasonPassPopup::OnPurchase() {
    // Unlike OnPlay this neither locks input nor dismisses, so the screen is still there for
    // ShowPremiumPassPurchased.
    SetConsumeContext("launch_purchase_premium_pass");
    OnPurchasePremiumButtonPressed.Raise();
}

void SeasonPassPopup::OnInfo() {
    SetConsumeContext("info_button");
    OnInfoButtonPressed.Raise();
}

void SeasonPassPopup::OnPreviewAll() {
    SetConsumeContext("preview_button");
    OnPreviewPressed.Raise(AllThingsForTheWorld());
}

}  // namespace Velmora
