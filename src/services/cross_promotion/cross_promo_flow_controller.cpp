/*
 * Opens the popup with other games when the player has run out of ways to go on, or when a request
 * for it is waiting in the session. Two paths lead there: PlanStep adds a task to the plan for
 * entering the scene, and CheckCrossPromoTriggers reacts to a refill popup that closes. Both ask
 * ShouldOpenCrossPromo and end in OpenCrossPromoHub, which changes the flags they share: the
 * request in the session and WasShownUnasked in the service. Apart from that, a hash of the promo
 * ids is kept in the preferences, so that a changed set of games can be noticed.
 */
#include "services/cross_promotion/cross_promo_flow_controller.h"

#include <algorithm>

#include "core/scenes/world_builder_session_state.h"
#include "economy/ui/refills/energy_popup.h"
#include "economy/ui/refills/lives_popup.h"
#include "engine/scene/scene.h"
#include "match3/levels/level_menu.h"
#include "services/cross_promotion/cross_promo_hub_popup.h"
#include "world/story/task_manager.h"
#include "world/ui/cross_feature/replay_pastime.h"
#include "world/ui/level_popup_launcher.h"
#include "world/ui/scene_entry.h"
#include "world/ui/world_builder_ui_controller.h"

namespace Velmora {

namespace {

constexpr const char* k_seenState = "cross_promo_cta_state_hash";

// Made at the start, because it works through the event to which its constructor subscribes.
void BindCrossPromoFlow(engine::Container& container) { container.Single<CrossPromoFlowController>().AtStart(); }
REGISTER_INSTALLER(WorldBuilder, BindCrossPromoFlow);

}  // namespace

CrossPromoFlowController::CrossPromoFlowController(CrossPromoService& promos, engine::Preferences& preferences,
                                                   SceneEntrySequencer& sequencer, SceneEntry& sceneEntry,
                                                   WorldBuilderSessionState& session, WorldBuilderUIController& ui,
                                                   const TaskManager& tasks, const ILevelMenu& levels,
                                                   const ReplayPastime& replays)
    : m_promos(promos),
      m_preferences(preferences),
      m_sceneEntry(sceneEntry),
      m_session(session),
      m_ui(ui),
      m_tasks(tasks),
      m_levels(levels),
      m_replays(replays) {
    sequencer.PlanningEvent.Add(this, &CrossPromoFlowController::PlanStep);
}

// --- whether the player can go on

bool CrossPromoFlowController::CanPlayNarrative() const { return !m_tasks.GetPurchasedAndAffordableTasks().empty(); }
bool CrossPromoFlowController::CanPlayM3() const {
    // A heart is needed in either case. At the end of the content there must also be an
    // IAfterLastLevel that gives a next level; the injected one may be null, so it is tested
    // first.
    return m_levels.HasHeart() && (!m_levels.IsEndOfContent() || (m_afterLastLevel && m_afterLastLevel->NextLevel()));
}
bool CrossPromoFlowController::CanPlayHOG() const { return m_replays.HasEnergyToReplay(); }

bool CrossPromoFlowController::ShouldOpenCrossPromo(PromoType type) const {
    if (!CrossPromoReady()) return false;
    // A request passes even when the hub has been shown unasked in this run, but not when there is
    // no promo to show, since that is tested before.
    if (m_session.RequestPresentCrossPromo) return true;
    if (m_promos.WasShownUnasked) return false;
    if (type == PromoType::OutOfLives) return !CanPlayM3();
    // After M3 or HOG only that one way is looked at; otherwise all three must be closed. With no
    // hearts but energy left, the hub opens for OutOfLives and not for ProgressBlocked.
    return type == PromoType::OutOfEnergy ? !CanPlayHOG() : ShouldTriggerCrossPromo();
}

// --- when he is told

void CrossPromoFlowController::PlanStep(SceneEntryPlan& plan) {
    // Removed first, so that a second round of planning doesn't leave two subscriptions. This
    // stands before the early return below, because refill popups must be watched even when
    // nothing is planned now.
    m_popupManager->OnPopupClosedEvent.RemoveAll(this);
    m_popupManager->OnPopupClosedEvent.Add(this, &CrossPromoFlowController::CheckCrossPromoTriggers);
    const std::string& from = m_sceneEntry.TransitionedFromScene();
    const PromoType type = from == "M3"    ? PromoType::OutOfLives
                           : from == "HOG" ? PromoType::OutOfEnergy
                                           : PromoType::ProgressBlocked;
    if (!ShouldOpenCrossPromo(type)) return;
    plan.Add({.type = SequenceTaskType::OpenCrossPromo,
              .body =
                  [this, type](const SceneEntryTask::Pointer& task) {
                      task->MarkPopupShown();
                      // The task is completed only by this callback, so it must be called on every
                      // way out of OpenCrossPromoHub.
                      OpenCrossPromoHub(type, false, [task] { task->Complete(); });
                  },
              .waitsForTransition = true,
              .isPopup = true,
              .canWait = !m_session.RequestPresentCrossPromo});
}

// The popup that has closed is still the current one.
void CrossPromoFlowController::CheckCrossPromoTriggers() {
    constexpr const char* k_onlyLooked = "launch_via_top_menu";
    const auto* popup = dynamic_cast<const RefillPopup*>(m_popupManager->CurrentPopup());
    // The cast gives null for popups of other kinds and when there is none.
    if (!popup || popup->GoingToCrossFeature()) return;
    const bool isAboutEnergy = dynamic_cast<const EnergyPopup*>(popup) != nullptr;
    if (isAboutEnergy && popup->TryGetReasonForPopup() == k_onlyLooked) return;
    const PromoType type = isAboutEnergy ? PromoType::OutOfEnergy : PromoType::OutOfLives;
    // Over the replay list the hub is pushed on the current popup; otherwise it is queued.
    if (ShouldOpenCrossPromo(type)) OpenCrossPromoHub(type, m_ui.IsInStack(WorldBuilderUIMode::HogReplayListMode));
}

void CrossPromoFlowController::OpenCrossPromoHub(PromoType type, bool push, std::function<void()> onClosed) {
    // Cleared whatever the type, so one request opens the hub once. A Manual opening leaves the
    // other flag alone, and the hub may still come unasked later.
    m_session.RequestPresentCrossPromo = false;
    if (type != PromoType::Manual) m_promos.WasShownUnasked = true;
    auto* hub = m_popupManager->Make<CrossPromoHubPopup>();
    if (!hub) {
        // Without a hub no closing event will come, and the task of PlanStep would stay open.
        if (onClosed) onClosed();
        return;
    }
    hub->SetPromoType(type);
    if (onClosed) hub->OnPopupClosed.Add(this, std::move(onClosed));
    if (push) m_popupManager->PushPopup(*hub);
    else m_popupManager->EnqueuePopup(*hub);
}

// --- what he has seen

// The same in every run, whatever the order.
int CrossPromoFlowController::CurrentState() const {
    std::vector<std::string> ids;
    for (const auto& promo : m_promos.GetCrossPromoSequence()) ids.push_back(promo->Id);
    // The service may shuffle the sequence at each call, so the ids are sorted before they are
    // hashed.
    std::ranges::sort(ids);
    std::uint32_t state = 2166136261u;
    for (const std::string& id : ids) {
        // The space keeps neighbours apart: "ab", "c" gives "ab c " and "a", "bc" gives "a bc ".
        // The cast makes bytes above 127 count the same whether char is signed or not.
        for (const char c : id + ' ') state = (state ^ static_cast<unsigned char>(c)) * 16777619u;
    }
    return static_cast<int>(state);
}

bool CrossPromoFlowController::HasNews() const {
    // Games that only change places are no news, since the hash doesn't depend on their order.
    return m_preferences.Has(k_seenState) && m_preferences.GetInt(k_seenState) != CurrentState();
}

void CrossPromoFlowController::ResetCrossPromoState() { m_preferences.SetInt(k_seenState, CurrentState()); }

}  // namespace Velmora
