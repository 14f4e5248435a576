/*
 * Keeps a popup in step with a resource that refills over time. Update compares the resource's
 * mode, amount and remaining seconds with what was last shown and redraws only what changed, or
 * closes if a transition rule says so. A refill sets m_wasRefilled, which stops that polling and
 * hands the display to the CelebrateRefill routine until it dismisses the popup.
 */
#include "economy/ui/refills/refill_popup.h"

#include <algorithm>
#include <cmath>

#include "engine/animation/easing.h"
#include "ui/text/localisation_utils.h"

namespace Velmora {

// Going from Empty to BelowMax gets no rule, so a first unit that isn't enough only refreshes the
// popup.
void RefillPopup::CloseWhenRefilled() {
    for (const Mode full : {Mode::AtSoftMax, Mode::AboveSoftMax, Mode::Infinite}) {
        AddTransitionRule(Mode::Empty, full, StateTransitionRule::CLOSE_POPUP);
        AddTransitionRule(Mode::BelowMax, full, StateTransitionRule::CLOSE_POPUP);
    }
}

void RefillPopup::Launch() {
    AbstractPopupController::Launch();
    LocalisationUtils::SubscribeLocaleChangedEvent(this, &RefillPopup::ShowMode);
    // Must come before ShowPastime, which relies on the m_mode set here.
    ShowMode();
    ShowPastime();
}

// --- what it shows

const RefillPopup::Texts& RefillPopup::TextsFor(Mode mode) const {
    switch (mode) {
        case Mode::Empty: return m_empty;
        case Mode::BelowMax: return m_belowMax;
        case Mode::AtSoftMax: return m_full;
        case Mode::AboveSoftMax: return m_aboveMax;
        case Mode::Infinite: return m_unlimited;
    }
    return m_full;
}

// Redraws everything from the resource's present state. It also serves as the handler for a change
// of language, so it has to be repeatable.
void RefillPopup::ShowMode() {
    m_mode = Resource().GetResourcesState();
    const bool isWaiting = IsWaiting(m_mode);
    for (const auto& part : m_refillParts) part->SetActive(isWaiting);
    m_purse->SetActive(isWaiting);
    m_okButton->SetActive(!isWaiting);
    m_titleText->Populate(TextsFor(m_mode).title);
    const ItemInformation price{ItemBankTypes::k_coin, Resource().GetResourceSettingsModel().RefillCost()};
    if (isWaiting) Get<UI::Checkout>()->Offer({price});
    else Get<UI::Checkout>()->Offer({});
    m_shownAmount = Amount();
    ShowAmount(static_cast<float>(m_shownAmount));
    // No real count of seconds is negative, so ShowTime writes the text anew even if the time is
    // the same but the mode or language is not.
    m_shownSeconds = -1;
    ShowTime();
    OfferMore();
}

void RefillPopup::ShowTime() {
    const DateTime end =
        m_mode == Mode::Infinite ? Resource().GetEndTimeOfInfiniteResources() : Resource().GetTimeOfNextResourceAward();
    // Rounded up and never below zero: 61.2 seconds left show as 62, and 0 appears only once the
    // moment has come.
    const auto seconds =
        std::max<std::int64_t>(0, static_cast<std::int64_t>(std::ceil(TotalSeconds(end - DateTime::UtcNow()))));
    // Update calls this every frame; the text is formatted only when the second changes.
    if (std::exchange(m_shownSeconds, seconds) == seconds) return;
    const std::string time = LocalisationUtils::GetLocalisedTimeFormat(
        std::chrono::seconds(seconds), Core::Localisation::TimeFormatType::CompactVariable);
    m_statusText->SetText(LocalisationUtils::GetLocalisedTextWithNamedParamsFromKey(TextsFor(m_mode).text,
                                                                                    LocalisationUtils::k_time, time));
}

void RefillPopup::Update() {
    // During the celebration the amount differs from m_shownAmount; without this, ShowMode would
    // jump to the final number and a rule could close the popup early.
    if (m_wasRefilled || IsDismissing()) return;
    const Mode mode = Resource().GetResourcesState();
    if (mode != m_mode) {
        const auto rule = m_transitionRules.find({m_mode, mode});
        if (rule != m_transitionRules.end() && rule->second == StateTransitionRule::CLOSE_POPUP) return Dismiss();
        ShowMode();
        return ShowPastime();
    }
    // The amount can change within one mode, as from 2 to 3 of 5, both BelowMax.
    if (Amount() != m_shownAmount) return ShowMode();
    ShowTime();
}

// --- a refill

void RefillPopup::OnRefillPressed() {
    if (IsDismissing() || m_wasRefilled || !IsWaiting(m_mode)) return;
    // Taken before the purchase, as the count-up starts from it. With 2 of 5, the player buys 3.
    const int before = Amount();
    const int missing = Resource().GetItemSoftMax() - before;
    if (missing <= 0 || !Get<UI::Checkout>()->TryBuy({{Resource().ResourceId(), missing}}, BoughtRefill(missing)))
        return;
    Resource().RefillResources();  // the waiting begins anew
    SetConsumeContext("purchase_with_coins");
    Celebrate(before);
}

void RefillPopup::Celebrate(int before) {
    // Set before the routine starts, so that neither Update nor another press interferes.
    m_wasRefilled = true;
    StartRoutine(CelebrateRefill(before, Amount()));
}

// The player sees what he has got come in before the popup closes.
engine::Routine RefillPopup::CelebrateRefill(int before, int after) {
    PlayRefillSound();
    for (const auto& part : m_refillParts) part->SetActive(false);
    m_okButton->SetActive(true);  // for those in a hurry
    // There is nothing to wait for any longer.
    if (m_crossFeaturePanel) m_crossFeaturePanel->GetObject().SetActive(false);
    // A single unit may leave the supply short of the soft maximum; then the text stays as it is.
    if (after >= Resource().GetItemSoftMax()) m_statusText->Populate(m_full.text);
    for (float time = 0; time < m_countUpSeconds; time += engine::Time::Delta()) {
        ShowAmount(engine::Eased(engine::Ease::EaseOutQuad, static_cast<float>(before), static_cast<float>(after),
                                 time / m_countUpSeconds));
        co_await engine::NextFrame();
    }
    // The loop ends at or past the full time without drawing it, so the exact final amount is set
    // here.
    ShowAmount(static_cast<float>(after));
    co_await engine::Seconds(m_postCompleteDelay);
    Dismiss();
}

// --- meanwhile

void RefillPopup::ShowPastime() {
    // The pastime is optional, and it is asked only while something is missing.
    const UI::CrossFeaturePanelModel* pastime =
        m_pastime && IsWaiting(m_mode) ? m_pastime->FindPastime(Resource().ResourceId()) : nullptr;
    // What it says already, it needn't say again.
    if (std::exchange(m_isPastimeShown, pastime != nullptr) && pastime) return;
    m_crossFeaturePanel->GetObject().SetActive(pastime != nullptr);
    // Only active children are aligned, so the panel must be switched on or off first.
    m_alignmentController->AlignAllActiveChildUIComponents();
    if (!pastime) return;
    m_crossFeaturePanel->Setup(*pastime);
    m_crossFeaturePanel->OnActionButtonPressedEvent.Add(this, &RefillPopup::OnCrossFeatureSelected);
    m_crossFeaturePanel->Present();
}

void RefillPopup::OnCrossFeatureSelected() {
    if (IsDismissing() || m_wasRefilled) return;
    // Set before the dismissal begins, so that GoingToCrossFeature is already true for whoever
    // hears of the closing.
    m_crossFeaturePanelActionSelected = true;
    SetConsumeContext("launch_task_popup");
    // Going elsewhere waits until the popup has closed. m_pastime is bound here, since the panel
    // is set up only when it has found something.
    DismissAndThen([this] {
        OnCrossFeatureActionEvent.Raise();
        m_pastime->GoToPastime(Resource().ResourceId());
    });
}

}  // namespace Velmora
