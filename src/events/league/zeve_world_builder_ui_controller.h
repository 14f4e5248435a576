#pragma once

#include "content/content_gate.h"
#include "core/popups/popup_manager.h"
#include "core/scenes/world_builder_session_state.h"
#include "events/league/zeve_event_controller.h"
#include "events/timed/triggerable_event_controller.h"
#include "world/ui/level_popup_launcher.h"

namespace Velmora {

// The league at home. It opens from its icon, from the end of the story's levels, and by itself when the player comes
// back from one of its levels or has won something.
class ZeVEWorldBuilderUIController : public IAfterLastLevel, public engine::Tracked {
public:
    ZeVEWorldBuilderUIController(EoCLeagueController& leagues, ZeVEEventController& zeve,
                                 TriggerableEventController& items, SceneEntrySequencer& sequencer,
                                 LevelPopupLauncher& levelPopups, WorldBuilderSessionState& session);

    // Each follows the popup that is open now, if there is one.
    void LaunchMainPopup(const std::string& launchContext);
    void LaunchInfoPopup();
    void LaunchLevelSelectPopup(const LevelRequest& level);
    // Gives the player what he has won and shows it; then comes what the league has next.
    void ClaimReward(EoCLeagueInstance& league);

    std::optional<LevelRequest> NextLevel() override;
    bool IsTakingPart() override { return m_zeve.GetPlayersCurrentScore().has_value(); }
    AbstractPopupController* MakeNews() override;

private:
    void PlanSteps(SceneEntryPlan& plan);
    engine::Routine PassGateAndLaunch(std::string launchContext);
    engine::Routine ShowAtEntry(SceneEntryTask::Pointer task);

    EoCLeagueController& m_leagues;
    ZeVEEventController& m_zeve;
    TriggerableEventController& m_items;
    LevelPopupLauncher& m_levelPopups;
    WorldBuilderSessionState& m_session;
    engine::Inject<PopupManager> m_popupManager;
    engine::Inject<Content::IContentGate> m_contentGate;
};

}  // namespace Velmora
