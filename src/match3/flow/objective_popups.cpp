#include "match3/flow/objective_popups.h"

#include "ui/text/localisation_utils.h"

namespace Velmora::MatchThree {

REGISTER_COMPONENT(ObjectiveInfoPopup);
REGISTER_COMPONENT(LevelLostPopup);
REGISTER_COMPONENT(QuitLevelPopup);

void ObjectiveInfoPopup::Setup(int level, const GameObjectiveModel& objectives) {
    if (m_titleText) m_titleText->Populate("T[LEVEL_NUMBER]", {{{"LEVEL", std::to_string(level)}}});
    m_objectivesDisplay->SetUpObjectives(objectives);
}

void LevelLostPopup::Setup(const GameObjectiveModel& objectives, int coinsPerContinue) {
    m_coinsPerContinue = coinsPerContinue;
    m_objectivesDisplay->SetUpObjectives(objectives);
    if (m_missingText && !ObjectivesDisplay::AreNearlyMet(objectives)) m_missingText->Populate("I[MUCH_IS_MISSING]");
    if (m_playOnButton) m_playOnButton->Show(coinsPerContinue, HasEnoughCoinsToContinue());
    const int coins = m_playerProvider->Player().Inventory().TryGetItemQuantity(ItemBankTypes::k_coin).value_or(0);
    if (m_purseText) m_purseText->SetText(LocalisationUtils::GetLocalisedDouble(coins));
    if (m_offer) m_offer->SetActive(HasEnoughCoinsToContinue());
    if (m_notEnough) m_notEnough->SetActive(!HasEnoughCoinsToContinue());
}

LevelLostPopup& LevelLostPopup::SetPrimaryButtonAction(std::function<void()> playOn) {
    m_primaryAction = std::move(playOn);
    return *this;
}

LevelLostPopup& LevelLostPopup::SetSecondaryButtonAction(std::function<void()> giveUp) {
    m_secondaryAction = std::move(giveUp);
    return *this;
}

bool LevelLostPopup::HasEnoughCoinsToContinue() {
    return m_playerProvider->Player().Inventory().TryGetItemQuantity(ItemBankTypes::k_coin) >= m_coinsPerContinue;
}

void LevelLostPopup::PrimaryButtonCallback() {
    if (!CanActionButtons()) return;
    if (!HasEnoughCoinsToContinue()) {
        PlaySound("ui_error");
        if (m_notEnough) m_notEnough->SetActive(true);
        return;
    }
    PlaySound("ui_select");
    if (m_primaryAction) m_primaryAction();
    Dismiss();
}

void LevelLostPopup::OnCloseButtonPressed() {
    if (!CanActionButtons()) return;
    PlaySound("ui_select");
    if (m_secondaryAction) m_secondaryAction();
    Dismiss();
}

QuitLevelPopup& QuitLevelPopup::SetQuitButtonAction(std::function<void()> quit) {
    m_quitAction = std::move(quit);
    return *this;
}

void QuitLevelPopup::QuitActionCallback() {
    if (IsDismissing()) return;
    PlaySound("ui_select");
    if (m_quitAction) m_quitAction();
    Dismiss();
}

}  // namespace Velmora::MatchThree
