#pragma once

#include "core/persistence/settings/global_remote_settings_provider.h"
#include "core/persistence/settings/social_linking_settings_model.h"
#include "core/popups/popup_manager.h"
#include "core/utils/event_notifier.h"
#include "economy/player/player.h"
#include "progression/prerequisites_service.h"
#include "services/accounts/reward/link_rewards_due.h"
#include "world/ui/scene_entry_sequencer.h"

namespace Velmora {

// Rewards the player once for each account that he links: when he comes home, or at once when he links it there.
class SocialLogInRewardController : public engine::Tracked {
public:
    SocialLogInRewardController(SceneEntrySequencer& sequencer, GlobalRemoteSettingsProvider& settings,
                                KZRPrerequisitesService& prerequisites, GameDataModelProvider& models,
                                PlayerProvider& playerProvider, GameManagerBridge& gmBridge, EventNotifier& notifier);

    // Who has just linked an account need not have come far in the levels.
    bool ShouldGiveRewards(bool ignoreMatchLevel) const;
    // The reward is his now; he sees it when the popups before it are closed.
    void EnqueueRewardsPopup(std::function<void()> onComplete = {});

private:
    void PlanStep(SceneEntryPlan& plan);
    void MarkRewardClaimed(SocialNetwork network);

    GlobalRemoteSettingsProvider& m_settings;
    KZRPrerequisitesService& m_prerequisites;
    GameDataModelProvider& m_models;
    PlayerProvider& m_playerProvider;
    GameManagerBridge& m_gmBridge;
    EventNotifier& m_notifier;
    engine::Inject<PopupManager> m_popupManager;
};

}  // namespace Velmora
