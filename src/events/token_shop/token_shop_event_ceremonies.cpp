/*
 * Plays what follows a purchase and what closes the event. The progress popup counts its bar from
 * the progress last seen to the current one and lets the bar hand out the gifts on the way. The
 * final popup obtains the conclusion reward in Setup, and PlayCeremony then merely shows it,
 * working from copies because the event is gone by then. In both, Setup has to run before the
 * routine.
 */
#include "events/token_shop/token_shop_event_ceremonies.h"

#include "analytics/signals/event_signals.h"
#include "economy/ui/gifts/gift_award_utils.h"
#include "engine/base/resources.h"
#include "engine/base/storage/joint_write.h"

namespace Velmora {

REGISTER_COMPONENT(TokenShopEventProgressPopup);
REGISTER_COMPONENT(TokenShopEventFinalRewardPopup);

// --- progress

void TokenShopEventProgressPopup::Setup(TokenAndShopEventInstance& event) {
    m_event = &event;
    event.DressObject(GetObject());
    const float seen = event.SaveData().SeenProgress;
    std::vector<ProgressReward> rewards;
    for (const ShopProgressReward& reward : event.Prizes().ProgressRewards) {
        // Thresholds up to and including the seen progress are left out, as the bar starts there.
        // With 0.4 seen, a reward at 0.4 is dropped and one at 0.5 stays.
        if (reward.ProgressThreshold > seen)
            rewards.push_back({reward.ProgressThreshold, reward.ProgressIcon, reward.Rewards, reward.AwardPopupType});
    }
    m_progressBar->PopulateRewards(std::move(rewards));
    m_progressBar->GiftOccasion = ItemReceivedSignal::k_tokenAndShopProgress;
    m_progressBar->ForceUpdateBarVisuals(seen);
    // A gift has the screen to itself.
    m_progressBar->OnGiftAwardBegins.Add(this, [this] { manager->Hide(); });
    m_progressBar->OnGiftAwardEnds.Add(this, [this] { manager->Show(); });
}

engine::Routine TokenShopEventProgressPopup::ShowProgress() {
    const float progress = m_event->CurrentProgress();
    // Saved before the bar moves, so a count that is cut short isn't played again. Setup has to
    // read the old value before this.
    m_event->ChangeSaveData([progress](auto& saved) { saved.SeenProgress = progress; });
    co_await engine::Seconds(0.3f);
    co_await m_progressBar->CountProgressRoutine(progress);
    co_await engine::Seconds(0.6f);
    Dismiss();
}

// --- the end

void TokenShopEventFinalRewardPopup::Setup(TokenAndShopEventInstance& event) {
    event.DressObject(GetObject());
    m_tokenID = event.ID();
    m_tokens = event.Tokens();
    // The event and its currency are gone when the last ceremony begins.
    m_currencies->SetPrimaryCurrencyView(m_tokenID);
    // Lives to the end of Setup and so spans the giving of the reward.
    const engine::JointWrite together;
    m_rewards = m_events->GiveConclusionReward(event);
}

engine::Routine TokenShopEventFinalRewardPopup::PlayCeremony() {
    // With no tokens left there is nothing to fly, but a reward can still be shown.
    if (m_tokens > 0) co_await FlyTokens();
    if (!m_rewards.empty()) {
        // Setup has already obtained these rewards, hence isCredited: the ceremony is for show.
        GiftAward gift{.rewards = m_rewards,
                       .textKey = "T[TOKENS_LEFT]",
                       .type = GiftAwardPopupType::TokenShopEventDefault,
                       .isCredited = true};
        gift.startPosition = m_prize->WorldPosition();
        gift.occasion = ItemReceivedSignal::k_tokenAndShopFinal;
        manager->Hide();
        co_await engine::UntilDone([&](auto done) { GiftAwardUtils::Award(std::move(gift), done); });
    }
    Dismiss(true);
}

engine::Routine TokenShopEventFinalRewardPopup::FlyTokens() {
    const auto configs = engine::Resources::Record<UI::CurrencyStreamConfigs>(UI::CurrencyStreamConfigs::k_path);
    const UI::CurrencyStreamConfig* found = configs->Configs.Find(EventCurrencyService::k_currencyViewID);
    UI::TopMenuView& topMenu = m_topMenu->GetTopMenu();
    // The flight starts at the counter's icon, so the view has to be up before the icon is looked
    // up.
    co_await engine::UntilDone(
        [&](auto done) { topMenu.PresentCurrencyView(EventCurrencyService::k_currencyViewID, done); });
    engine::Object* counter = topMenu.GetViewIconTransform(EventCurrencyService::k_currencyViewID);
    // Without a configuration or a counter the flight is skipped, and the currency view is still
    // dismissed below.
    if (found && counter) {
        UI::CurrencyStreamConfig stream = *found;
        stream.Amount = m_tokens;
        stream.Picture = m_pictures->FindSprite(m_tokenID);
        stream.Origin = {counter, {}};
        stream.Target = {m_prize, {}};
        stream.CurrencyStreamContainer = &GetObject();
        PlaySound("victory_coins");
        int shown = m_tokens;
        // The callback gets the tokens that remain, while the view takes a difference: from 10 to
        // 7 it passes -3. It refers to the local count, which stays alive because the stream is
        // awaited within this block.
        UI::CurrencyStreamHandler handler(nullptr, stream, {.onCountUpdate = [this, &shown](int remaining) {
                                              m_currencies->IncrementPrimaryEventCurrencyView(remaining - shown);
                                              shown = remaining;
                                          }});
        co_await handler.PlayCurrencyStream(true);
    }
    m_topMenu->GetTopMenu().DismissCurrencyView(EventCurrencyService::k_currencyViewID);
}

}  // namespace Velmora
