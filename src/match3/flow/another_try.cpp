/*
 * Leads the player from a lost level to another attempt or out of it. Offer shows the lost heart
 * and opens the level popup; its play button restarts, or opens the lives popup when no heart is
 * left. From there a refill leads back to the level popup. Where a popup can't be shown, the level
 * is left, so that the player isn't stranded.
 */
#include "match3/flow/another_try.h"

#include "economy/ui/refills/lives_popup.h"
#include "engine/scene/scene.h"
#include "match3/flow/level_select_popup.h"

namespace Velmora::MatchThree {

REGISTER_COMPONENT(AnotherTry);

void AnotherTry::Offer() {
    m_game->OnQuit();
    const auto& loss = m_results->BookedLoss();
    const bool tookHeart = loss && loss->tookHeart;
    // Only a loss that took no heart leaves at once for want of one. If the last heart has just
    // gone, the level is still offered, and the lack shows when play is pressed.
    if (!tookHeart && !m_levels->HasHeart()) return Get<LevelExit>()->Leave();
    // Not waited for: the popup is launched while the heart is still going.
    if (tookHeart) StartRoutine(DeductLifeCeremony(loss->heartsBefore));
    LaunchLevelSelectPopup();
}

void AnotherTry::LaunchLevelSelectPopup() {
    LevelSelectPopup* popup =
        LevelSelectPopup::Create(GetObject().GetScene().GetContainer(), m_levelConfiguration->Request());
    if (!popup) return Get<LevelExit>()->Leave();
    if (const auto* resolver = m_game->Resolver(); resolver && resolver->ObjectiveModel()->Any())
        popup->ShowLoss(*resolver->ObjectiveModel());
    // Asked when the popup needs it, not now, as the hearts may change while it is open.
    popup->SkipAdPrerequisite = [levels = &m_levels.Get()] { return !levels->HasHeart(); };
    popup->OnPlayAction.Add(this, &AnotherTry::RestartLevel);
    popup->OnCloseWithNoFurtherFlow.Add(this, [this] { Get<LevelExit>()->Leave(); });
    m_popupManager->EnqueuePopup(*popup);
}

// The heart is gone already; now the player sees it go.
engine::Routine AnotherTry::DeductLifeCeremony(int heartsBefore) {
    PlayerInventory& inventory = m_playerProvider->Player().Inventory();
    // The views alone go back: with 3 hearts before and 2 left, they show 3 until the sync below
    // brings them to 2.
    inventory.OverrideItemInventoryViews(ItemBankTypes::k_lives, heartsBefore);
    m_topMenu->GetTopMenu().SetItemStateUsingAnimation(UI::TopMenuItems::Lives, false);
    co_await engine::Seconds(0.9f);
    m_audioDispatcher->Play("ui_toggle");
    inventory.SyncViewsWithInventory(ItemBankTypes::k_lives);
}

void AnotherTry::RestartLevel() {
    if (m_levels->HasHeart()) Get<LevelExit>()->PlayAgain();
    else LaunchOutOfLivesPopup();
}

void AnotherTry::LaunchOutOfLivesPopup() {
    const bool isShown = m_popupManager->Enqueue<LivesPopup>([this](LivesPopup& popup) {
        popup.SetLaunchContext("out_of_lives");
        popup.CloseWhenRefilled();
        popup.WhenGone(this, [this, &popup] {
            // Checked before the hearts, so that going to another feature wins over a refill.
            if (popup.GoingToCrossFeature()) Get<LevelExit>()->LeaveForPastime();
            else if (m_levels->HasHeart()) LaunchLevelSelectPopup();
            else Get<LevelExit>()->Leave();
        });
    });
    if (!isShown) Get<LevelExit>()->Leave();
}

}  // namespace Velmora::MatchThree
