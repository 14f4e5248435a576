/*
 * Sells the season's pass and celebrates it once it is bought. Setup looks up the product and its
 * bundle, splits the pass from its extras and connects the purchase item; Launch then starts a
 * watch that closes the popup when the season's time is up. A purchase made here leads through
 * ShowPass to a gift popup, while one that arrives late only raises the success event and closes.
 * Whether the user may close the popup is the shared switch that keeps the watch from cutting off
 * a payment or a gift. The mid-event kind shows single unclaimed rewards in place of totals.
 */
#include "events/season/popups/season_pass_purchase_popup.h"

#include "analytics/signals/event_signals.h"
#include "core/utils/log_utils.h"
#include "economy/settings/economy_settings_model.h"
#include "economy/ui/gifts/gift_award_utils.h"
#include "store/purchase/iap_settings_model.h"
#include "ui/text/localisation_utils.h"

namespace Velmora {

REGISTER_COMPONENT(SeasonPassPurchasePopup);
REGISTER_COMPONENT(SeasonPassMidEventPurchasePopup);

void SeasonPassPurchasePopup::Setup(SeasonPassEventData& season, const std::string& purchasableIdentifier) {
    m_season = &season;
    m_title->SetKey(season.View.PurchasePremiumPassTitleLocaleKey);
    m_subTitle->SetKey(season.View.PurchasePremiumPassSubTitleLocaleKey);
    m_information->SetKey(season.View.PurchasePremiumPassInformationLocaleKey);
    SetupRewardDisplays();
    // The displays hold text with numbers already put in, so they are built anew when the language
    // changes.
    LocalisationUtils::SubscribeLocaleChangedEvent(this, [this](auto&&...) { SetupRewardDisplays(); });

    const auto settings = m_settings->GetDataModelCopy<IAPSettingsModel>();
    const auto economy = m_settings->GetDataModelCopy<EconomySettingsModel>();
    const auto* purchasable = settings ? settings->TryGet(purchasableIdentifier) : nullptr;
    // An unknown product leaves the popup open without anything to buy; the rest of Setup is
    // skipped.
    m_item->GetObject().SetActive(purchasable != nullptr);
    if (!purchasable) {
        return LogUtils::ErrorLog(
            fmt::format("[SeasonPass] cannot setup purchase popup with purchasable ID <{}>, it "
                        "can't be found in the IAP settings.",
                        purchasableIdentifier));
    }
    const auto* bundle = economy ? economy->purchasebaleBundles.Find(purchasable->bundleIdentifier) : nullptr;
    if (bundle) m_provisions = bundle->ContentToItemInformation();
    const auto isPass = [&season](const auto& item) { return item.ItemID == season.PremiumPassUnlockableID(); };
    // The pass is taken out so that m_provisions holds only the extras. Nothing erased means that
    // the bundle lacks this season's pass or wasn't found, and both stop the sale. Past this check
    // bundle can't be null, which the Init of the item below relies on.
    if (std::erase_if(m_provisions, isPass) == 0) {
        m_item->GetObject().SetActive(false);
        return LogUtils::ErrorLog(fmt::format("{} can't be sold in the season {}: it doesn't hold the season's pass",
                                              purchasableIdentifier, season.Theme));
    }
    for (std::size_t i = 0; i < m_extras.size(); ++i) {
        // Slots without an item are hidden. A bundle of the pass, coins and one boost leaves two
        // extras, so slots 0 and 1 are shown and the others are not. Items beyond the last slot
        // get no picture here but are still part of the gift in ShowPass.
        m_extras[i]->GetObject().SetActive(i < m_provisions.size());
        if (i < m_provisions.size()) m_extras[i]->Setup(m_provisions[i], m_icons->GetSprite(m_provisions[i].ItemID));
    }
    m_item->Init(*purchasable, *bundle);
    m_ceremony->StartSession(IAPCeremonyController::StoreTypes::special_offer);
    // While a payment is pending the player can't close the popup, and CloseWithTheSeason waits as
    // well, since it asks for the same switch.
    m_item->OnPendingStateChangedEvent.Add(this, [this](bool isPending) {
        SetIsClosableByUser(!isPending);
        if (isPending) HideCloseButton();
        else ShowCloseButton();
    });
    // Its payment has come after all; he hears of it when this is closed.
    m_purchases->LatePurchaseEvent.Add(this, [this](const std::string&) {
        // The identifier of the late purchase is ignored; what counts is whether the season now
        // has its pass. Other late purchases leave the popup open as long as it hasn't.
        if (!m_season || !m_season->HasPurchasedPremiumPass()) return;
        PurchaseSuccessfulEvent.Raise();
        Dismiss();
    });
    m_item->OnBoughtEvent.Add(this, [this] { StartRoutine(ShowPass(), true); });
}

void SeasonPassPurchasePopup::Launch() {
    AbstractPopupController::Launch();
    StartRoutine(CloseWithTheSeason(), true);
}

// Nobody pays for what he can't collect any more. What is being paid, or shown, goes on to its end.
engine::Routine SeasonPassPurchasePopup::CloseWithTheSeason() {
    // Both conditions must hold at the same moment. If time runs out during a payment, the popup
    // stays until it may be closed again. A season that is gone counts as over.
    const auto untilOver =
        engine::Until([this] { return IsClosableByUser() && (!m_season || m_season->TimeLeft() <= TimeSpan::zero()); });
    co_await untilOver;
    Dismiss();
}

void SeasonPassPurchasePopup::BeginDismissing() {
    // Ends the session that Setup began, whichever way the popup closes.
    m_ceremony->EndSession();
    AbstractPopupController::BeginDismissing();
}

engine::Routine SeasonPassPurchasePopup::ShowPass() {
    SetConsumeContext("purchased");
    SetIsInteractive(false);
    // This holds back CloseWithTheSeason too, which could otherwise dismiss the popup and break
    // off the gift.
    SetIsClosableByUser(false);
    // Listeners hear of the purchase before the gift is shown, so they needn't wait for the player
    // to close it.
    PurchaseSuccessfulEvent.Raise();
    co_await HideRoutine();
    // The pass was erased from m_provisions in Setup, so it is put in front here and the extras
    // follow it.
    GiftAward gift{.rewards = {{m_season->PremiumPassUnlockableID(), 1}},
                   .textKey = m_season->View.PurchasePremiumPassTitleLocaleKey,
                   .type = GiftAwardPopupType::PremiumPass,
                   .isCredited = true};
    gift.rewards.insert(gift.rewards.end(), m_provisions.begin(), m_provisions.end());
    gift.occasion = ItemReceivedSignal::k_seasonPassPurchase;
    // The gift lives in the frame of this routine, which waits for done, so the lambda may hold it
    // by reference.
    co_await engine::UntilDone([&](auto done) { GiftAwardUtils::Award(gift, done); });
    Dismiss(true);
}

// What is free for a while is counted in seconds.
void SeasonPassPurchasePopup::SetupRewardDisplays() {
    const auto totals = Season().GetTotalEventRewards(TierRewardType::Premium, false);
    const auto sumOf = [&totals](std::initializer_list<const char*> ids) {
        int sum = 0;
        for (const char* id : ids) {
            // An item that the season doesn't give counts as zero.
            if (const int* amount = totals.Find(id)) sum += *amount;
        }
        return sum;
    };
    const auto show = [this](std::size_t line, const char* key, int number) {
        // A layout with fewer texts simply leaves out the later lines.
        if (line < m_rewardTexts.size())
            m_rewardTexts[line]->Populate(key, {LocalisationUtils::GetLocalisedDouble(number)});
    };
    using Items = ItemBankTypes;
    show(0, "L[PREMIUM_PASS_COINS]", sumOf({Items::k_coin}));
    show(1, "L[PREMIUM_PASS_GIFT_BOXES]", sumOf({SeasonPassEventData::k_itemGiftBox}));
    show(
        2, "L[PREMIUM_PASS_BOOSTS]",
        sumOf({Items::k_boostM3InGameFreeSwap, Items::k_boostM3InGameRemoveMultiple, Items::k_boostM3InGameRemoveOne}));
    constexpr int k_hour = 3600;
    // The times of the three boosts are added up to one number before they are turned into hours.
    const int seconds = sumOf({Items::k_boostM3PreGameAreaBombUnlimited, Items::k_boostM3PreGameColourBombUnlimited,
                               Items::k_boostM3PreGameDoubleRocketUnlimited});
    // Only whole hours are shown, and the other key is used when something is left over. 7200
    // seconds give 2 with the plain key; 5400 give 1 with the PLUS key, as 1800 remain.
    const char* key =
        seconds % k_hour == 0 ? "L[PREMIUM_PASS_PRE_GAME_BOOST_TIME]" : "L[PREMIUM_PASS_PRE_GAME_BOOST_TIME_PLUS]";
    if (m_rewardTexts.size() > 3)
        m_rewardTexts[3]->Populate(
            key, {{{LocalisationUtils::k_time, LocalisationUtils::GetLocalisedDouble(seconds / k_hour)}}});
}

void SeasonPassMidEventPurchasePopup::SetupRewardDisplays() {
    // The old entries go first, or a change of language would add the same rewards again. The loop
    // runs over a copy of the list, so destroying a child can't disturb it.
    for (engine::Object* shown : std::vector(m_strip->Children())) shown->Destroy();
    auto rewards = Season().GetAllUnclaimedPremiumPassRewards();
    SeasonPassEventUtils::SortRewardListForMidEventPurchasePopup(rewards);
    for (const SeasonPassTierReward& reward : rewards) {
        auto* entry = m_rewardTemplate.Instantiate(m_strip).Get<SeasonPassRewardEntry>();
        // A template without the entry component would fail for each reward alike, so filling
        // stops at the first.
        if (!entry) return;
        entry->DisablePreviewButton();
        entry->DisablePadlock();
        entry->Init(Season(), reward, false);
        entry->UpdateUI(false);
    }
}

}  // namespace Velmora
