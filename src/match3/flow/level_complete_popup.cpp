#include "match3/flow/level_complete_popup.h"

#include "core/popups/popup_manager.h"
#include "core/utils/log_utils.h"
#include "engine/animation/easing.h"
#include "engine/base/frame_time.h"
#include "engine/base/resources.h"

namespace Velmora::MatchThree {

REGISTER_COMPONENT(LevelCompletePopup);

namespace {

// Things fly off as large as they were shown, and arrive as large as the icon of their counter.
engine::Vec2 ScaleToCover(const engine::Object& place) {
    constexpr float k_sizeOfFlyingPictures = 76;
    const float scale = place.WorldBounds().height / k_sizeOfFlyingPictures;
    return {scale, scale};
}

}  // namespace

void LevelCompletePopup::Launch() {
    AbstractPopupController::Launch();
    StartRoutine(RunCeremony(), true);
}

// Whatever goes wrong in it, the player gets out.
engine::Routine LevelCompletePopup::RunCeremony() {
    try {
        co_await PlayStages();
    } catch (const std::exception& exception) {
        LogUtils::ExceptionLog(exception, "The ceremony of a won level broke off");
    }
    Dismiss();
}

engine::Routine LevelCompletePopup::PlayStages() {
    m_toastRoot->SetActive(true);
    PlaySound("victory_end");
    co_await engine::Seconds(m_toastSeconds);
    m_toastRoot->SetActive(false);
    OnToastCompleteEvent.Raise();

    co_await HeroMode();
    OnHeroModeCompleteEvent.Raise();
    co_await engine::Seconds(m_overlayAppearDelay);

    manager->ShowOverlay();
    SetupRewardUI();
    m_rewardsRoot->SetActive(true);
    PlaySound("victory_star");
    co_await engine::Seconds(m_introSeconds);
    m_isWaitingForTap = true;
    if (m_tapHint) m_tapHint->SetActive(true);
    const auto untilTouched = engine::Until([this] { return !m_isWaitingForTap; });
    co_await untilTouched;

    PlaySound("ui_select");
    if (m_tapHint) m_tapHint->SetActive(false);
    co_await PlayRewardStreams();
}

// The moves that are left go off on the board, which must be seen meanwhile.
engine::Routine LevelCompletePopup::HeroMode() {
    m_isHeroModeActive = true;
    manager->HideOverlay();
    if (m_skipHint) m_skipHint->SetActive(true);
    if (HeroModeIntro) co_await HeroModeIntro();
    m_game->RequestHeroMode([self = engine::Ref(this)] {
        if (self) self->m_isHeroModeActive = false;
    });
    const auto untilOver = engine::Until([this] { return !m_isHeroModeActive; });
    co_await untilOver;
    if (m_skipHint) m_skipHint->SetActive(false);
}

void LevelCompletePopup::OnTouched() {
    if (m_isHeroModeActive) {
        OnHeroModeSkippedEvent.Raise();
        m_game->SkipHeroMode();
    }
    m_isWaitingForTap = false;
}

void LevelCompletePopup::SetupRewardUI() {
    for (const auto& [itemID, quantity] : m_rewards->GetPendingRewards()) {
        if (itemID == ItemBankTypes::k_star) continue;
        auto* counter =
            UI::ItemInformationView::Create(UI::ItemInformationView::ViewType::Default, m_rewardCounterContainer);
        if (!counter) continue;
        counter->Setup(quantity, itemID);
        m_rewardCounters[itemID] = counter;
        StartRoutine(CountUp(*counter, quantity));
    }
}

// Until the rewards leave, which count down from the whole sum.
engine::Routine LevelCompletePopup::CountUp(UI::ItemInformationView& counter, int quantity) {
    const engine::Ref<UI::ItemInformationView> view(&counter);
    const double start = engine::Time::Now() + m_introSeconds / 2;
    counter.SetCostText(0);
    for (float progress = 0; progress < 1 && view && m_streamsUnderWay == 0;) {
        co_await engine::NextFrame();
        progress = engine::Clamp01(static_cast<float>(engine::Time::Now() - start) / m_countSeconds);
        const float part = engine::Eased(engine::Ease::EaseOutQuad, progress);
        if (view && m_streamsUnderWay == 0)
            view->SetCostText(static_cast<int>(static_cast<float>(quantity) * part + 0.5f));
    }
}

engine::Routine LevelCompletePopup::PlayRewardStreams() {
    const auto& rewards = m_rewards->GetPendingRewards();
    UI::TopMenuItems counters = UI::TopMenuItems::None;
    for (const auto& [itemID, quantity] : rewards)
        counters = counters | UI::TopMenuView::ConvertIDToTopMenuItemID(itemID);
    m_topMenu->GetTopMenu().SetItemStateUsingAnimation(counters, false);
    co_await engine::Seconds(0.25f);
    for (const auto& [itemID, quantity] : rewards) StartStream(itemID, quantity);
    m_isWaitingForTap = true;
    const auto untilLanded = engine::Until([this] { return m_streamsUnderWay == 0 || !m_isWaitingForTap; });
    co_await untilLanded;
    // What still flies counts no more.
    m_streams.clear();
    for (const auto& [itemID, quantity] : rewards)
        m_playerProvider->Player().Inventory().SyncViewsWithInventory(itemID);
    co_await engine::Seconds(0.1f);
}

// What has no counter in the bar stays where it is.
void LevelCompletePopup::StartStream(const std::string& itemID, int amount) {
    const auto configs = engine::Resources::Record<UI::CurrencyStreamConfigs>(UI::CurrencyStreamConfigs::k_path);
    const UI::CurrencyStreamConfig* found = configs->Configs.Find(itemID);
    UI::TopMenuView& menu = m_topMenu->GetTopMenu();
    engine::Object* target = menu.GetViewIconTransform(itemID);
    if (!found || !target) return;
    const auto* counter = m_rewardCounters.Find(itemID);
    engine::Object* shown = counter && *counter ? &(*counter)->GetObject() : m_starImage.Get();
    engine::Object* icon = counter && *counter ? (*counter)->GetIconTransform() : nullptr;
    engine::Object* origin = icon ? icon : shown;
    UI::CurrencyStreamConfig config = *found;
    config.Amount = amount;
    if (itemID == ItemBankTypes::k_coin) {
        const auto settings = m_remoteSettings->GetSettingsData<MatchThreeGameSettingsModel>();
        config.MAXAmountOfCurrencies = settings->heroModeMaximumAmountOfCoins;
        config.MINValuePerCurrency = settings->heroModeMinimumValuePerCoin;
    }
    config.Origin = {origin, {}};
    config.Target = {target, {}};
    config.Scales = {ScaleToCover(*origin), ScaleToCover(*target)};
    config.TopMenuItem = menu.CurrentState();
    config.CurrencyStreamContainer = &GetObject();
    PlayerInventory& inventory = m_playerProvider->Player().Inventory();
    UI::CurrencyStreamHandler::Callbacks callbacks;
    if (counter) {
        callbacks.onCountUpdate = [view = *counter](int remaining) {
            if (view) view->SetCostText(remaining);
        };
    }
    callbacks.onAddCurrency = [&inventory, itemID](int value) { inventory.AddItemToInventoryViews(itemID, value); };
    callbacks.onCurrencyUpdate = [&inventory, itemID] { inventory.SyncViewsWithInventory(itemID); };
    callbacks.onFinalCurrencyLaunched = [from = engine::Ref(shown)] {
        if (from) from->SetActive(false);
    };
    callbacks.onCompleted = [this] { --m_streamsUnderWay; };
    ++m_streamsUnderWay;
    PlaySound(itemID == ItemBankTypes::k_coin ? "victory_coins" : "victory_star_land");
    m_streams.push_back(std::make_unique<UI::CurrencyStreamHandler>(m_topMenu.Find(), config, std::move(callbacks)));
    StartRoutine(m_streams.back()->PlayCurrencyStream(true));
}

}  // namespace Velmora::MatchThree
