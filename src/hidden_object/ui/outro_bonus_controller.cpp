/*
 * Plays one bonus of the outro: Populate sets the texts, PlayInto shows them, waits and dismisses
 * them, and then reports the landing. The second component listens for that landing and spawns an
 * effect at the base score.
 */
#include "hidden_object/ui/outro_bonus_controller.h"

#include "ui/text/localisation_utils.h"

namespace Velmora::HiddenObject {

REGISTER_COMPONENT(HOGOutroPopupBonusController);
REGISTER_COMPONENT(HOGOutroPopupVFXController);

void HOGOutroPopupBonusController::Populate(const std::string& titleKey, int score) {
    if (m_titleText) m_titleText->Populate(titleKey);
    if (m_scoreText) m_scoreText->SetText("+" + LocalisationUtils::GetLocalisedDouble(score));
}

void HOGOutroPopupBonusController::Clear() {
    // Stopping the routine also drops its pending landing, so neither the event nor the callback
    // follows.
    StopRoutines();
    Hide();
}

void HOGOutroPopupBonusController::PlayInto(std::function<void()> onLanded) {
    StartRoutine(ShowThenLand(std::move(onLanded)));
}

engine::Routine HOGOutroPopupBonusController::ShowThenLand(std::function<void()> onLanded) {
    // Hides first, so that each bonus makes its entrance anew.
    Hide();
    bool isThere = false, isGone = false;
    Present([&isThere] { isThere = true; }, true);
    co_await engine::Until([&isThere] { return isThere; });
    co_await engine::Seconds(m_showTime);
    Dismiss([&isGone] { isGone = true; });
    co_await engine::Until([&isGone] { return isGone; });
    // Listeners hear of the landing before the callback, which may already start the next bonus.
    ScoreLandedEvent();
    onLanded();
}

void HOGOutroPopupVFXController::OnStart() {
    if (!m_bonusController) return;
    m_bonusController->ScoreLandedEvent.Add(this, [this] {
        if (m_baseScore && m_scoreLandedVFX) m_scoreLandedVFX.Instantiate(m_baseScore);
    });
}

}  // namespace Velmora::HiddenObject
