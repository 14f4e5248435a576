/*
 * Gathers the gifts that wait for the player at home and shows them as one step of the scene
 * entry. The sequencer's planning event calls PlanSteps, which sets up the stars button, collects
 * the gifts and, if there are some, adds a step that runs ShowGifts. That step ends only through
 * the last popup's callback. The reward targets come from the HUD and are null while there is
 * none.
 */
#include "world/ui/gifts/home_gifts.h"

#include "economy/ui/gifts/gift_award_placeholder_popup.h"
#include "engine/scene/scene.h"
#include "match3/settings/boosts_settings_models.h"
#include "world/choices/world_builder_controller.h"
#include "world/scene/camera_moves.h"
#include "world/scene/held_screen.h"
#include "world/ui/level_popup_launcher.h"
#include "world/ui/world_builder_hud.h"
#include "world/ui/world_builder_ui_controller.h"

namespace Velmora {

namespace {

void BindHomeGifts(engine::Container& container) {
    container.Single<OnboardingController>();
    container.Single<HomeGifts>().As<GiftAwardSettings>().AtStart();
}
REGISTER_INSTALLER(WorldBuilder, BindHomeGifts);

}  // namespace

HomeGifts::HomeGifts(SceneEntrySequencer& sequencer, WorldBuilderUIController& ui, LevelPopupLauncher& levelPopups,
                     UI::TopMenuController& topMenu, OnboardingController& onboarding,
                     GlobalRemoteSettingsProvider& settings, MatchThree::SilentLevelCompleteRewardData* boostGifts)
    : m_ui(ui),
      m_levelPopups(levelPopups),
      m_topMenu(topMenu),
      m_onboarding(onboarding),
      m_settings(settings),
      m_boostGifts(boostGifts) {
    sequencer.PlanningEvent.Add(this, &HomeGifts::PlanSteps);
}

// --- coming home

void HomeGifts::PlanSteps(SceneEntryPlan& plan) {
    // Stands before the early return, because the button is needed without gifts as well.
    OfferStars();
    // Collecting also clears the boosts from their store, so this list has to reach the step; it
    // is moved into the step's body.
    std::vector<GiftAward> gifts = CollectGifts();
    if (gifts.empty()) return;
    plan.Add({.type = SequenceTaskType::MatchThreeRewardPopup,
              .body =
                  [this, gifts = std::move(gifts)](const SceneEntryTask::Pointer& task) {
                      task->MarkPopupShown();
                      engine::RoutineRunner::Start(ShowGifts(gifts, task), this);
                  },
              .waitsForTransition = true,
              .isPopup = true});
}

// Both parameters are taken by value, because the routine may go on after the caller's arguments
// are gone.
engine::Routine HomeGifts::ShowGifts(std::vector<GiftAward> gifts, SceneEntryTask::Pointer task) {
    // The exchange lets the camera flight run once for a first visit, and the gifts are queued
    // only after it.
    if (std::exchange(m_isFirstVisit, false)) co_await ShowInn();
    for (std::size_t i = 0; i < gifts.size(); ++i) {
        // Of three gifts only the one at index 2 completes the task. An empty list would never
        // complete it, which PlanSteps rules out.
        const bool isLast = i + 1 == gifts.size();
        GiftAwardPlaceholderPopup::EnqueueGift(*m_popupManager, gifts[i], [task, isLast] {
            if (isLast) task->Complete();
        });
    }
}

// He sees it for the first time, and shall have a moment for it.
engine::Routine HomeGifts::ShowInn() {
    constexpr float k_time = 3.5f;
    constexpr float k_closer = 0.84f;
    CameraController& camera = m_world->CameraController();
    // Held as a local, so it lasts until the flight below has ended.
    const HeldScreen screen(&m_ui, WorldBuilderUIMode::UIHiddenMode);
    // The position stays and only the size shrinks: from 10 to 8.4 in 3.5 seconds.
    co_await FlyTo(camera, camera.Position(), camera.GetCameraOrthographicSize() * k_closer, k_time);
}

// Puts the welcome gift before the boosts, and ShowGifts keeps that order. Both are marked as
// credited, since the player owns them already.
std::vector<GiftAward> HomeGifts::CollectGifts() {
    std::vector<GiftAward> gifts;
    // Not earlier: who has no home yet would never see what it was.
    m_onboarding.CheckForInitialPlayAndApplyReward();
    if (auto first = m_onboarding.TakeNewRewards(); !first.empty()) {
        m_isFirstVisit = true;
        gifts.push_back({.rewards = std::move(first), .textKey = "T[WELCOME_GIFT]", .isCredited = true});
    }
    // The boost store may be null; then only the welcome gift, if there is one, is returned.
    if (!m_boostGifts || !m_boostGifts->HasRewards()) return gifts;
    GiftAward boosts{.rewards = m_boostGifts->GetRewards(), .textKey = "T[REWARD_BOOSTER]", .isCredited = true};
    // There is room to say what one of them does.
    if (boosts.rewards.size() == 1)
        boosts.descriptionKey = BoostTexts::Find(m_settings, boosts.rewards.front().ItemID).descriptionKey;
    gifts.push_back(std::move(boosts));
    // Cleared once the boosts are in the list, so the next homecoming doesn't show them again.
    m_boostGifts->ClearRewards();
    return gifts;
}

// The button beside the stars says how to come by more.
void HomeGifts::OfferStars() {
    const UI::CurrencyView* stars = m_topMenu.GetTopMenu().FindView(ItemBankTypes::k_star);
    const engine::Object* more = stars ? stars->GetObject().FindChild("More") : nullptr;
    auto* button = more ? more->Get<engine::Button>() : nullptr;
    if (!button) return;
    // Planning can happen more than once; without this, one press would run the handler several
    // times.
    button->ClickEvent().RemoveAll(this);
    button->ClickEvent().Add(this, [this] {
        // Checked at the time of the press, so the button does nothing while a popup is active.
        if (m_popupManager->HasNoActivePopup()) m_levelPopups.TellOfMoreStars("launch_via_top_menu");
    });
}

// --- where things fly

engine::Object* HomeGifts::BottomRightTarget() const { return m_ui.Hud() ? m_ui.Hud()->BoostRewardTarget() : nullptr; }

engine::Object* HomeGifts::BottomLeftTarget() const {
    return m_ui.Hud() ? m_ui.Hud()->BottomLeftRewardTarget() : nullptr;
}

}  // namespace Velmora
