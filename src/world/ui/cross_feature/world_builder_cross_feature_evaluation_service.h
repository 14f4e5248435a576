#pragma once

#include <string>

#include "content/asset_resolution.h"
#include "economy/ui/refills/refill_popup.h"

namespace Velmora {

class CaseDataService;
class EpisodeLibrary;
class StoryProgressionManager;
class TaskManager;
class WorldBuilderUIController;
namespace HiddenObject {
class HOGLevelLibrary;
class HOGManager;
}  // namespace HiddenObject

// Sends a player who has to wait to the other half of the game: without hearts he can look for hidden things again,
// without energy he can go on with the story. Says nothing when he couldn't do anything there either.
class WorldBuilderCrossFeatureEvaluationService final : public IWaitingPastime {
public:
    WorldBuilderCrossFeatureEvaluationService(StoryProgressionManager& story, TaskManager& tasks,
                                              const EpisodeLibrary& episodes, CaseDataService& cases,
                                              HiddenObject::HOGLevelLibrary& levels, HiddenObject::HOGManager& replays,
                                              PlayerLivesController& lives, EnergyController& energy,
                                              WorldBuilderUIController& ui, GlobalRemoteSettingsProvider& settings,
                                              const Content::ResolvedAssetProvider& assetProvider)
        : m_story(story),
          m_tasks(tasks),
          m_episodes(episodes),
          m_cases(cases),
          m_levels(levels),
          m_replays(replays),
          m_lives(lives),
          m_energy(energy),
          m_ui(ui),
          m_settings(settings),
          m_assetProvider(assetProvider) {}

    const UI::CrossFeaturePanelModel* FindPastime(const std::string& missingItem) const override;
    void GoToPastime(const std::string& missingItem) override;

private:
    // The case that the player is at.
    std::optional<UI::CrossFeaturePanelModel> GetEnergyPopupCrossFeaturePanelModel() const;
    // The last scene that he has found and not mastered.
    std::optional<UI::CrossFeaturePanelModel> GetLivesPopupCrossFeature() const;
    std::string LastLevelToReplay() const;
    // What the cheapest of them costs; none when there is nothing to play again.
    std::optional<int> LowestReplayPrice() const;
    bool IsSwitchedOff() const;
    bool HasEnergyToReplay() const;

    StoryProgressionManager& m_story;
    TaskManager& m_tasks;
    const EpisodeLibrary& m_episodes;
    CaseDataService& m_cases;
    HiddenObject::HOGLevelLibrary& m_levels;
    HiddenObject::HOGManager& m_replays;
    PlayerLivesController& m_lives;
    EnergyController& m_energy;
    WorldBuilderUIController& m_ui;
    GlobalRemoteSettingsProvider& m_settings;
    const Content::ResolvedAssetProvider& m_assetProvider;
    mutable std::optional<UI::CrossFeaturePanelModel> m_model;  // what was asked for last
};

}  // namespace Velmora
