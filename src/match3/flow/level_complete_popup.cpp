/*
 * Plays the stages of a won level in one main coroutine: the cheer, hero mode, bonus ceremonies,
 * the rewards, and their flight to the counters. Touches arrive in OnTouched and reach the
 * coroutine through two flags, m_isHeroModeActive and m_isWaitingForTap, which a stage sets before
 * it waits on them. SetupRewardUI fills m_rewardCeremonies and PlayRewardStreams launches them, so
 * the first must run before the second. m_streamsUnderWay counts the rewards in flight: above zero
 * it stops the counters that still run up, and back at zero it ends the last wait.
 */
#include "match3/flow/level_complete_popup.h"

#include "autotest/hooks/game_hooks.h"
#include "core/popups/held_overlay.h"
#include "core/utils/log_utils.h"
#include "engine/animation/easing.h"
#include "engine/base/frame_time.h"

namespace Velmora::MatchThree {

REGISTER_COMPONENT(LevelCompletePopup);

namespace {

bool IsShownLarge(const std::string& itemID) {
    return itemID == ItemBankTypes::k_star || itemID == ItemBankTypes::k_zeveTrophy;
}

}  // namespace

void LevelCompletePopup::Launch() {
    AbstractPopupController::Launch();
    LET_TESTS_CALL(this);
    StartRoutine(RunCeremony(), true);
}

// Whatever goes wrong in it, the player gets out.
engine::Routine LevelCompletePopup::RunCeremony() {
    try {
        co_await PlayStages();
    } catch (const std::exception& exception) {
        LogUtils::ExceptionLog(exception, "The ceremony of a won level broke off");
    }
    // Stands after the catch, so a finished ceremony and a broken one both come here.
    Dismiss();
}

engine::Routine LevelCompletePopup::PlayStages() {
    m_toastRoot->SetActive(true);
    PlaySound("victory_end");
    co_await engine::Seconds(m_toastSeconds);
    m_toastRoot->SetActive(false);
    OnToastCompleteEvent.Raise();

    {
        // The moves that are left go off on the board, which must be seen meanwhile.
        const HeldOverlay light(*manager, OverlayLook::Light);
        // The light overlay is held to the end of this block, so it also covers the short delay
        // after hero mode.
        co_await HeroMode();
        OnHeroModeCompleteEvent.Raise();
        co_await engine::Seconds(m_overlayAppearDelay);
    }
    co_await PlayBonusCeremonies();
    SetupRewardUI();
    OnIntroStart.Raise();
    m_rewardsRoot->SetActive(true);
    co_await engine::Seconds(m_introSeconds);
    OnIntroFinish.Raise();
    // Set only now, so a touch during the intro is forgotten and can't take the rewards before
    // they are all shown.
    m_isWaitingForTap = true;
    if (m_tapHint) m_tapHint->SetActive(true);
    TELL_TESTS(Rivet::RivetEventDefs::MatchThree::LevelComplete::WaitForTapEvent{});
    const auto untilTouched = engine::Until([this] { return !m_isWaitingForTap; });
    co_await untilTouched;

    OnTapped.Raise();
    PlaySound("ui_select");
    if (m_tapHint) m_tapHint->SetActive(false);
    co_await PlayRewardStreams();
}

engine::Routine LevelCompletePopup::HeroMode() {
    if (!m_game) co_return;  // testers open it away from a match
    // Set before the intro, so that a touch during the intro already counts as a wish to skip.
    m_isHeroModeActive = true;
    if (m_skipHint) m_skipHint->SetActive(true);
    if (HeroModeIntro) co_await HeroModeIntro();
    // The game may answer after the popup has gone; the Ref is then empty and the answer does
    // nothing.
    m_game->RequestHeroMode([self = engine::Ref(this)] {
        if (self) self->m_isHeroModeActive = false;
    });
    const auto untilOver = engine::Until([this] { return !m_isHeroModeActive; });
    co_await untilOver;
    if (m_skipHint) m_skipHint->SetActive(false);
}

void LevelCompletePopup::OnTouched() {
    // The flag is raised only after HeroMode has found a game, so m_game needs no check of its own
    // here.
    if (m_isHeroModeActive) {
        OnHeroModeSkippedEvent.Raise();
        m_game->SkipHeroMode();
    }
    m_isWaitingForTap = false;
}

engine::Routine LevelCompletePopup::PlayBonusCeremonies() {
    const BonusCeremonies* bonuses = m_bonusCeremonies.Find();
    if (!bonuses || !m_bonusRoot) co_return;
    for (const BonusCeremonies::Ceremony& ceremony : bonuses->All()) {
        // Raised before the ceremony starts, so one that reports its end at once isn't waited for
        // in vain. A touch ends the wait just as the callback does.
        m_isWaitingForTap = true;
        ceremony(*m_bonusRoot, [this] { m_isWaitingForTap = false; });
        const auto untilSeen = engine::Until([this] { return !m_isWaitingForTap; });
        co_await untilSeen;
        const auto shown = m_bonusRoot->Children();
        for (engine::Object* part : shown) part->Destroy();
    }
}

void LevelCompletePopup::SetupRewardUI() {
    if (!m_rewards) return;  // testers open it alone
    for (const auto& [itemID, quantity] : m_rewards->GetPendingRewards()) {
        m_rewardCeremonies.push_back(std::make_unique<MatchCompleteRewardCeremonyController>(
            ItemInformation{itemID, quantity}, m_playerProvider->Player().Inventory(), m_topMenu->GetTopMenu(),
            m_eventCurrencies.Find()));
    }
    // Rewards of equal order keep the sequence in which the tracker lists them. Counters are
    // created and streams started in this sequence.
    std::ranges::stable_sort(m_rewardCeremonies, {}, [](const auto& reward) { return reward->Order(); });
    for (const auto& reward : m_rewardCeremonies) {
        // A large reward goes into the one star image and gets no counter, so nothing counts up
        // for it.
        if (IsShownLarge(reward->Reward().ItemID))
            m_starImage->SetSprite(m_itemIcons->GetSprite(reward->Reward().ItemID));
        else if (auto* counter = reward->CreateCounter(m_rewardCounterContainer))
            StartRoutine(CountUp(*counter, reward->Reward().Quantity));
    }
}

// Until the rewards leave, which count down from the whole sum.
engine::Routine LevelCompletePopup::CountUp(UI::ItemInformationView& counter, int quantity) {
    // The counter may be destroyed while this routine sleeps, so after a wait it is reached
    // through the Ref and not through the parameter.
    const engine::Ref<UI::ItemInformationView> view(&counter);
    // Counting starts halfway through the intro; until then the time passed is negative and
    // Clamp01 holds progress at 0. With 0.7 s of intro and 0.8 s of counting it runs from 0.35 s
    // to 1.15 s.
    const double start = engine::Time::Now() + m_introSeconds / 2;
    counter.SetCostText(0);
    for (float progress = 0; progress < 1 && view && m_streamsUnderWay == 0;) {
        co_await engine::NextFrame();
        progress = engine::Clamp01(static_cast<float>(engine::Time::Now() - start) / m_countSeconds);
        const float part = engine::Eased(engine::Ease::EaseOutQuad, progress);
        // Checked again because a stream may have started during the frame's wait. Adding 0.5
        // rounds to the nearest whole: for 50 items at half time the easing gives 0.75, so 37.5 is
        // shown as 38.
        if (view && m_streamsUnderWay == 0)
            view->SetCostText(static_cast<int>(static_cast<float>(quantity) * part + 0.5f));
    }
}

engine::Routine LevelCompletePopup::PlayRewardStreams() {
    UI::TopMenuItems counters = UI::TopMenuItems::None;
    for (const auto& reward : m_rewardCeremonies)
        counters = counters | UI::TopMenuView::ConvertIDToTopMenuItemID(reward->ViewID());
    m_topMenu->GetTopMenu().SetItemStateUsingAnimation(counters, false);
    co_await engine::Seconds(0.25f);
    for (const auto& reward : m_rewardCeremonies) StartStream(*reward);
    m_isWaitingForTap = true;
    // Ends at once when no stream could start. After a touch, Finish is called on the rewards
    // still in flight as well as on those that have landed.
    const auto untilLanded = engine::Until([this] { return m_streamsUnderWay == 0 || !m_isWaitingForTap; });
    co_await untilLanded;
    for (const auto& reward : m_rewardCeremonies) reward->Finish();
    co_await engine::Seconds(0.1f);
}

// What nobody counts stays where it is.
void LevelCompletePopup::StartStream(MatchCompleteRewardCeremonyController& reward) {
    const bool isCoins = reward.Reward().ItemID == ItemBankTypes::k_coin;
    MatchCompleteRewardCeremonyController::Stage stage{.owner = this,
                                                       .picture = &m_starImage->GetObject(),
                                                       .corner = m_topLeftRewardTarget,
                                                       .onLanded = [this, isCoins] {
                                                           --m_streamsUnderWay;
                                                           if (!isCoins) PlaySound("victory_star_land");
                                                       }};
    if (isCoins) {
        stage.adjust = [this](UI::CurrencyStreamConfig& config) {
            const auto settings = m_remoteSettings->GetSettingsData<MatchThreeGameSettingsModel>();
            config.MAXAmountOfCurrencies = settings->heroModeMaximumAmountOfCoins;
            config.MINValuePerCurrency = settings->heroModeMinimumValuePerCoin;
        };
    }
    // Counted before the start, so that a landing reported from within StartCeremony finds its own
    // count to take off. A reward that doesn't start gives its count back below, or the wait for
    // landings would hang until a touch.
    ++m_streamsUnderWay;
    if (reward.StartCeremony(stage)) PlaySound(isCoins ? "victory_coins" : "victory_star");
    else --m_streamsUnderWay;
}

}  // namespace Velmora::MatchThree
