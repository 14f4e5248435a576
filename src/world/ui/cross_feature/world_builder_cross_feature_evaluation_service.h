#pragma once

#include <string>

#include "core/persistence/settings/global_remote_settings_provider.h"
#include "economy/ui/refills/refill_popup.h"
#include "world/ui/cross_feature/replay_pastime.h"

namespace Velmora {

class CaseDataService;
class EpisodeLibrary;
class StoryProgressionManager;
class TaskManager;
class WorldBuilderUIController;

// Sends a player who has to wait to the other half of the game: without hearts he can look for hidden things again,
// without energy he can go on with the story. Says nothing when he couldn't do anything there either.
class WorldBuilderCrossFeatureEvaluationService final : public IWaitingPastime {
public:
    WorldBuilderCrossFeatureEvaluationService(StoryProgressionManager& story, TaskManager& tasks,
                                              const EpisodeLibrary& episodes, CaseDataService& cases,
                                              ReplayPastime& replays, PlayerLivesController& lives,
                                              WorldBuilderUIController& ui, GlobalRemoteSettingsProvider& settings)
        : m_story(story),
          m_tasks(tasks),
          m_episodes(episodes),
          m_cases(cases),
          m_replays(replays),
          m_lives(lives),
          m_ui(ui),
          m_settings(settings) {}

    const UI::CrossFeaturePanelModel* FindPastime(const std::string& missingItem) const override;
    void GoToPastime(const std::string& missingItem) override;

private:
    // The case that the player is at.
    std::optional<UI::CrossFeaturePanelModel> GetEnergyPopupCrossFeaturePanelModel() const;
    bool IsSwitchedOff() const;

    StoryProgressionManager& m_story;
    TaskManager& m_tasks;
    const EpisodeLibrary& m_episodes;
    CaseDataService& m_cases;
    ReplayPastime& m_replays;
    PlayerLivesController& m_lives;
    WorldBuilderUIController& m_ui;
    GlobalRemoteSettingsProvider& m_settings;
    mutable std::optional<UI::CrossFeaturePanelModel> m_model;  // what was asked for last
};

}  // namespace Velmora
