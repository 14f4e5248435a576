/*
 * Shows one vault's window and leads the player through buying and emptying it. Setup takes the
 * tier and the coins once; from then on GetState derives one of five states from them, the expiry
 * time and the purchase flag, and UpdateView turns that state into texts, buttons, marks and
 * timer. The main button collects, closes or buys by the same state. A purchase arrives in two
 * parts: the opened-vault event sets the flag and the amount, and the shop's answer then shows
 * them. The coins fly out before the window is dismissed.
 */
#include "events/vault/vault_popup.h"

#include "core/utils/log_utils.h"
#include "core/utils/text_format.h"
#include "store/purchase/iap_settings_model.h"
#include "ui/text/localisation_utils.h"

namespace Velmora {

REGISTER_COMPONENT(VaultPopup);
REGISTER_COMPONENT(VaultInfoPopup);

namespace {

std::string Localised(int coins) { return LocalisationUtils::GetLocalisedDouble(coins); }

}  // namespace

// The order counts: the tier is verified before it is read, because verifying may choose another
// one, and the view is drawn last from the stored values.
void VaultPopup::Setup(const std::string& key, bool isFirstOpen) {
    m_key = key;
    m_vaultID = m_vaults->GetVaultID(key);
    m_isFirstOpen = isFirstOpen;
    m_vaults->Tiers().VerifyValidTier(m_vaultID);
    // If the settings have no such tier, a default one stands in, so the code below can use m_tier
    // without asking.
    m_tier = m_vaults->Tiers().TryGetCurrentVaultTierSettingsData(m_vaultID).value_or(VaultTierSettingsModel{});
    m_coins = m_vaults->Tiers().GetOrCreateVaultSaveData(m_vaultID).CurrentCoins;
    m_timer->TimerExpiredEvent.Add(this, &VaultPopup::UpdateView);
    // This notes the purchase but leaves the view alone; ShowBought redraws it when the shop's
    // answer comes. The event names its vault, and that of another vault is passed over.
    m_vaults->VaultOpenedEvent.Add(this, [this](const std::string& vaultID, int coins) {
        if (vaultID != m_vaultID) return;
        m_isBought = true;
        m_coins = coins;
    });
    // The shop has answered after all.
    m_purchases->LatePurchaseEvent.Add(this, [this](const std::string& productID) {
        // A purchase with the tin still closed is one that hasn't been shown yet. TakeUntold is
        // asked only in that case.
        const bool isNews = m_isBought && !m_openTin->IsActive();
        if (isNews && m_purchases->TakeUntold(productID)) ShowBought();
    });
    // The session lasts until BeginDismissing ends it.
    m_ceremony->StartSession(IAPCeremonyController::StoreTypes::special_offer);
    m_notReachedMinText->Populate("I[VAULT_INSUFFICIENT_COINS]", {{{"MIN_VAULT_COINS", Localised(m_tier.MinCoins)}}});
    UpdateView();
}

void VaultPopup::Launch() {
    AbstractPopupController::Launch();
    m_eventNotifier->NotifyListeners("OnVaultEventPopupShown");
}

void VaultPopup::BeginDismissing() {
    m_ceremony->EndSession();
    AbstractPopupController::BeginDismissing();
}

// --- how it stands

VaultPopup::State VaultPopup::GetState() const {
    // A purchase outranks the clock, so a vault that runs out after it was bought still shows its
    // coins and not its end.
    if (m_isBought) return State::Bought;
    const auto end = m_vaults->GetExpiryTime(m_key);
    // The timer has run out in its last second.
    const bool isOver = end && m_timeService->GetTimeUntil(*end) < std::chrono::seconds(1);
    // With a minimum of 500, 499 coins give Filling and 500 give Ready; when the time is up, the
    // same amounts give Over and LastChance. A vault without an expiry time doesn't become over.
    const bool isEnough = m_coins >= m_tier.MinCoins;
    if (isOver) return isEnough ? State::LastChance : State::Over;
    return isEnough ? State::Ready : State::Filling;
}

std::string VaultPopup::CaptionKey(State state) const {
    switch (state) {
        case State::Filling: return m_isFirstOpen ? "I[NEW_VAULT]" : "I[BEAT_MORE_LEVELS]";
        // A full vault is in the state Ready as well, so the two are told apart here.
        case State::Ready: return IsFull() ? "I[VAULT_IS_FULL]" : "I[VAULT_REACHED_MIN]";
        case State::LastChance: return "I[VAULT_OVER_LAST_CHANCE]";
        case State::Over: return "I[VAULT_OVER]";
        case State::Bought: return "I[VAULT_UNLOCKED]";
    }
    return {};
}

// Runs at Setup, when the timer expires and after a purchase. It sets the parts both on and off,
// so it can follow any change of state; the close button is the exception, which is hidden here
// and not brought back.
void VaultPopup::UpdateView() {
    const State state = GetState();
    m_caption->SetKey(CaptionKey(state));
    m_coinContainer->SetActive(state != State::Over);
    m_progressBar->GetObject().SetActive(state != State::Over);
    m_closedTin->SetActive(state != State::Bought);
    m_openTin->SetActive(state == State::Bought);
    m_warning->SetActive(state != State::Over && state != State::Bought);
    ShowCoins(m_coins);
    UpdateMarks(state);
    UpdateTimer(state);

    const bool isDisabled = state == State::Filling;
    m_primaryButton->GetObject().SetActive(!isDisabled);
    m_disabledButton->GetObject().SetActive(isDisabled);
    if (state == State::Over) m_primaryText->SetKey("B[CONTINUE]");
    else if (state == State::Bought) m_primaryText->SetKey("B[CLAIM_REWARD]");
    else {
        // The price may be empty, and then a plain word stands on the button. Both texts are
        // filled, whichever of the two buttons is on show.
        const std::string price = m_purchases->GetProductPriceString(ProductID());
        for (const auto& text : {m_primaryText, m_disabledText}) {
            if (price.empty()) text->SetKey("B[BUY]");
            else text->SetText(price);
        }
    }
    m_infoButton->SetActive(state == State::Filling || state == State::Ready);
    if (state == State::Over || state == State::Bought) HideCloseButton();
}

// The amount is a parameter because CollectCoins calls this with what remains, while m_coins keeps
// the whole sum.
void VaultPopup::ShowCoins(int coins) const {
    const float proportion = m_tier.MaxCoins > 0 ? static_cast<float>(coins) / static_cast<float>(m_tier.MaxCoins) : 0;
    constexpr float k_barFillStartingProportion = 0.03f;  // an empty bar can be seen as well
    // This maps 0 to 1 onto 0.03 to 1: a half-full vault gives 0.5 * 0.03 + 0.5 = 0.515, and a
    // full one exactly 1.
    m_progressBar->SetValue((1 - proportion) * k_barFillStartingProportion + proportion);
    // Picture i appears above i / n. With four pictures and a proportion of 0.5, the first two are
    // on, and the third stays off because 0.5 isn't more than 2 / 4. An empty vault shows none.
    for (std::size_t i = 0; i < m_progressImages.size(); ++i)
        m_progressImages[i]->SetActive(proportion >
                                       static_cast<float>(i) / static_cast<float>(m_progressImages.size()));
    if (m_isBought) m_coinLabel->SetText(Localised(coins));
    else
        m_coinLabel->Populate("L[VAULT_HOLDS]",
                              {{{"COINS", Localised(coins)}, {"MAX_VAULT_COINS", Localised(m_tier.MaxCoins)}}});
}

void VaultPopup::UpdateMarks(State state) const {
    using enum CoinAmountContainerController::VisualState;
    const bool isEnough = m_coins >= m_tier.MinCoins, isBought = state == State::Bought;
    const auto place = [this](const CoinAmountContainerController& mark, int coins) {
        // The divisor is at least 1, so a tier with a maximum of 0 doesn't divide by zero.
        const float proportion = static_cast<float>(coins) / static_cast<float>(std::max(m_tier.MaxCoins, 1));
        m_progressBar->AttachObject(std::min(proportion, 1.0f), mark.GetObject(), -62);
    };
    place(*m_zeroCoinAmount, 0);
    place(*m_thresholdCoinAmount, m_tier.MinCoins);
    place(*m_maxCoinAmount, m_tier.MaxCoins);
    m_zeroCoinAmount->Show(0, isBought ? Hidden : Normal);
    m_thresholdCoinAmount->Show(m_tier.MinCoins, isBought ? Hidden : isEnough ? Reached : Next);
    // The next goal moves on: it is the threshold until enough is in, then the maximum. In
    // LastChance a maximum that wasn't reached is Normal, as it is no goal any more.
    m_maxCoinAmount->Show(m_tier.MaxCoins, isBought                ? Hidden
                                           : IsFull()              ? Reached
                                           : state == State::Ready ? Next
                                                                   : Normal);
}

void VaultPopup::UpdateTimer(State state) const {
    const auto end = m_vaults->GetExpiryTime(m_key);
    m_timer->GetObject().SetActive(end && state != State::Bought);
    // Past the end a fixed text takes the place of the countdown, so Setup of the timer is left
    // for a vault that still runs.
    if (state == State::LastChance) m_timer->ForceTimerLocalisedText("I[LAST_CHANCE]");
    else if (state == State::Over) m_timer->ForceTimerLocalisedText("L[ENDED]");
    else if (end && state != State::Bought) m_timer->Setup(*end, "I[LAST_CHANCE]");
}

std::string VaultPopup::ProductID() const {
    const auto products = m_settings->GetDataModelCopy<IAPSettingsModel>();
    // The pointer leads into the local copy of the settings and mustn't be kept beyond this
    // function.
    const auto* purchasable = products ? products->TryGet(m_tier.PurchaseableIdentifier) : nullptr;
    if (purchasable) return purchasable->storeIDs.IdFor(k_currentStore);
    LogUtils::ErrorLog(fmt::format("[Vault] {} has nothing that opens it", m_vaultID));
    return {};
}

// --- what the player does

void VaultPopup::OnPrimaryButtonPressed() {
    // The window is locked before the choice, so a second press during a purchase or the flight of
    // the coins does nothing. Buying unlocks it again by its callbacks; the other ways end in
    // Dismiss.
    if (!IsInteractive()) return;
    SetIsInteractive(false);
    switch (GetState()) {
        case State::Bought: StartRoutine(CollectCoins()); break;
        case State::Over:
            m_vaults->CloseFinishedVault(m_key);
            Dismiss();
            break;
        // Ready and LastChance come here. In Filling the button that leads here is hidden.
        default: Buy();
    }
}

void VaultPopup::Buy() {
    SetIsClosableByUser(false);
    // Both callbacks hold a Ref and test it, because the answer may come when the window is gone.
    // If nothing was bought, closing and pressing are allowed again.
    m_ceremony->InitiatePurchase({.productId = ProductID(),
                                  .onBought =
                                      [self = engine::Ref(this)] {
                                          if (self) self->ShowBought();
                                      },
                                  .onNotBought =
                                      [self = engine::Ref(this)] {
                                          if (!self) return;
                                          self->SetIsClosableByUser(true);
                                          self->SetIsInteractive(true);
                                      }});
}

// VaultOpenedEvent has to come before this: UpdateView reaches the state Bought by the flag that
// the event sets.
void VaultPopup::ShowBought() {
    m_currencyStreams->PrepareCurrencyView(ItemBankTypes::k_coin, m_coins);
    SetIsInteractive(true);
    UpdateView();
}

// The bar falls as they leave.
engine::Routine VaultPopup::CollectCoins() {
    m_primaryButton->GetObject().SetActive(false);
    UI::CurrencyStreamService::Stream stream{ItemBankTypes::k_coin, ItemBankTypes::k_coin, m_coins};
    stream.origin.object = m_vaultImage;
    stream.onCountUpdate = [this](int remaining) { ShowCoins(remaining); };
    // The callback has to be in the stream before the stream is moved away; without it the routine
    // would wait for ever and the window would stay.
    co_await engine::UntilDone([&](auto done) {
        stream.onCompleted = done;
        m_currencyStreams->PlayCurrencyStream(*this, std::move(stream));
    });
    SetConsumeContext("purchased");
    Dismiss();
}

// The text with the minimum was filled in Setup, so the trigger is enough.
void VaultPopup::OnPrimaryButtonPressedWhileDisabled() { m_notReachedMinPrompt->SetTrigger("Show"); }

// Where there is no way back, the one button is the way on.
void VaultPopup::OnBackButtonPressed() {
    const State state = GetState();
    if (state == State::Over || state == State::Bought) OnPrimaryButtonPressed();
    else AbstractPopupController::OnBackButtonPressed();
}

void VaultPopup::OnInfoButtonPressed() {
    // The stored tier is handed over, so both windows give the same numbers even if the settings
    // change meanwhile.
    if (IsInteractive()) manager->Push<VaultInfoPopup>([this](VaultInfoPopup& popup) { popup.Setup(m_tier); });
}

void VaultInfoPopup::Setup(const VaultTierSettingsModel& tier) {
    const auto* manager = LocalisationUtils::LocalisationManager();
    // Without a manager the default number symbols serve.
    const auto symbols = manager ? manager->NumbersLocalisationManager.CurrentCultureInfo.Numbers : NumberSymbols{};
    m_coinText->Populate("I[HINT_INTRO_2]",
                         {{{"VAULT_COIN_MULTIPLIER", FormatNumber(tier.CoinMultiplier, "0.##", symbols)}}});
    m_vaultText->Populate("I[HINT_INTRO_3]", {{{"MIN_VAULT_COINS", Localised(tier.MinCoins)},
                                               {"MAX_VAULT_COINS", Localised(tier.MaxCoins)}}});
}

}  // namespace Velmora
