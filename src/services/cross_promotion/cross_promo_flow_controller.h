#pragma once

#include <functional>

#include "analytics/signals/player_signals.h"
#include "core/popups/popup_manager.h"
#include "engine/base/preferences.h"
#include "services/cross_promotion/cross_promo_service.h"

namespace Velmora {

class IAfterLastLevel;
class ILevelMenu;
class ReplayPastime;
class SceneEntry;
class SceneEntryPlan;
class SceneEntrySequencer;
class TaskManager;
class WorldBuilderUIController;
struct WorldBuilderSessionState;

// Decides at home when the player is told of other games without having asked: when he can't go on here, and only once
// in a run of the game. Remembers too which games he has seen.
class CrossPromoFlowController : public engine::Tracked {
public:
    using PromoType = CrossPromoSignal::PromotionType;

    CrossPromoFlowController(CrossPromoService& promos, engine::Preferences& preferences,
                             SceneEntrySequencer& sequencer, SceneEntry& sceneEntry, WorldBuilderSessionState& session,
                             WorldBuilderUIController& ui, const TaskManager& tasks, const ILevelMenu& levels,
                             const ReplayPastime& replays);

    bool CrossPromoReady() const { return m_promos.IsAnyPromoAvailableForPopup(); }
    bool CanPlayNarrative() const;
    bool CanPlayM3() const;
    bool CanPlayHOG() const;
    // Nothing is left to do here.
    bool ShouldTriggerCrossPromo() const { return !CanPlayNarrative() && !CanPlayM3() && !CanPlayHOG(); }

    // Over the current popup, or when all are closed.
    void OpenCrossPromoHub(PromoType type, bool push, std::function<void()> onClosed = {});

    // There are others than when he looked last. Who never looked isn't pestered.
    bool HasNews() const;
    void ResetCrossPromoState();

private:
    bool ShouldOpenCrossPromo(PromoType type) const;
    void PlanStep(SceneEntryPlan& plan);
    void CheckCrossPromoTriggers();
    int CurrentState() const;

    CrossPromoService& m_promos;
    engine::Preferences& m_preferences;
    SceneEntry& m_sceneEntry;
    WorldBuilderSessionState& m_session;
    WorldBuilderUIController& m_ui;
    const TaskManager& m_tasks;
    const ILevelMenu& m_levels;
    const ReplayPastime& m_replays;
    engine::Inject<PopupManager> m_popupManager;
    engine::Inject<IAfterLastLevel> m_afterLastLevel;
};

}  // namespace Velmora
