/*
 * Setup hands the level's goals to the display, and the buttons run actions that were stored
 * beforehand. Each button callback first checks whether the popup may act, then plays its sound,
 * runs the action and dismisses the popup. LevelLostPopup also needs Setup to give the checkout
 * its price, since the primary button asks there whether the player can pay.
 */
#include "match3/flow/objective_popups.h"

namespace Velmora::MatchThree {

REGISTER_COMPONENT(ObjectiveInfoPopup);
REGISTER_COMPONENT(LevelLostPopup);
REGISTER_COMPONENT(QuitLevelPopup);

void ObjectiveInfoPopup::Setup(const LevelRequest& request, const GameObjectiveModel& objectives) {
    if (m_titleText) m_titleText->Populate(request.titleKey, {{{"LEVEL", std::to_string(request.Number())}}});
    m_objectivesDisplay->SetUpObjectives(objectives);
}

void LevelLostPopup::Setup(const GameObjectiveModel& objectives, int coinsPerContinue) {
    m_objectivesDisplay->SetUpObjectives(objectives);
    // When the goals are nearly met, the text keeps the words it already has.
    if (m_missingText && !ObjectivesDisplay::AreNearlyMet(objectives)) m_missingText->Populate("I[MUCH_IS_MISSING]");
    Get<UI::Checkout>()->Offer({{ItemBankTypes::k_coin, coinsPerContinue}});
}

LevelLostPopup& LevelLostPopup::SetPrimaryButtonAction(std::function<void()> playOn) {
    m_primaryAction = std::move(playOn);
    return *this;
}

LevelLostPopup& LevelLostPopup::SetSecondaryButtonAction(std::function<void()> giveUp) {
    m_secondaryAction = std::move(giveUp);
    return *this;
}

void LevelLostPopup::PrimaryButtonCallback() {
    if (!CanActionButtons()) return;
    // The popup stays open and keeps its action, so the player can press again once he has the
    // coins.
    if (!HasEnoughCoinsToContinue()) return Get<UI::Checkout>()->TurnAway();
    PlaySound("ui_select");
    if (m_primaryAction) m_primaryAction();
    Dismiss();
}

void LevelLostPopup::OnCloseButtonPressed() {
    // The panel is asked last, so a press that comes too early doesn't reach it.
    if (!CanActionButtons() || m_areYouSurePanel->HoldsBack()) return;
    PlaySound("ui_select");
    if (m_secondaryAction) m_secondaryAction();
    Dismiss();
}

QuitLevelPopup& QuitLevelPopup::SetQuitButtonAction(std::function<void()> quit) {
    m_quitAction = std::move(quit);
    return *this;
}

void QuitLevelPopup::QuitActionCallback() {
    if (IsDismissing() || m_areYouSurePanel->HoldsBack()) return;
    PlaySound("ui_select");
    if (m_quitAction) m_quitAction();
    Dismiss();
}

}  // namespace Velmora::MatchThree
