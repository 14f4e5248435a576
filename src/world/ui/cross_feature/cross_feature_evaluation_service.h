#pragma once

#include <optional>
#include <string>

#include "core/persistence/settings/global_remote_settings_provider.h"
#include "economy/ui/refills/refill_popup.h"
#include "world/ui/cross_feature/replay_pastime.h"
#include "world/ui/cross_feature/story_pastime.h"

namespace Velmora {

class WorldBuilderUIController;

// Sends a player who has to wait to the other half of the game: without hearts he can look for hidden things again,
// without energy he can go on with the story. Says nothing when he couldn't do anything there either.
class CrossFeatureEvaluationService : public IWaitingPastime {
public:
    CrossFeatureEvaluationService(const ReplayPastime& replays, const StoryPastime& story,
                                  const GlobalRemoteSettingsProvider& settings)
        : m_replays(replays), m_story(story), m_settings(settings) {}

    const UI::CrossFeaturePanelModel* FindPastime(const std::string& missingItem) const override;
    // Outside home, whoever has opened the popup leaves the scene, and home knows what to open.
    void GoToPastime(const std::string& /*missingItem*/) override {}

protected:
    const ReplayPastime& m_replays;

private:
    bool IsSwitchedOff() const;

    const StoryPastime& m_story;
    const GlobalRemoteSettingsProvider& m_settings;
    mutable std::optional<UI::CrossFeaturePanelModel> m_model;  // what was asked for last
};

class Match3CrossFeatureEvaluationService final : public CrossFeatureEvaluationService {
public:
    using CrossFeatureEvaluationService::CrossFeatureEvaluationService;
};

class HOGCrossFeatureEvaluationService final : public CrossFeatureEvaluationService {
public:
    using CrossFeatureEvaluationService::CrossFeatureEvaluationService;
};

// At home the player is there already.
class WorldBuilderCrossFeatureEvaluationService final : public CrossFeatureEvaluationService {
public:
    WorldBuilderCrossFeatureEvaluationService(const ReplayPastime& replays, const StoryPastime& story,
                                              const GlobalRemoteSettingsProvider& settings,
                                              WorldBuilderUIController& ui)
        : CrossFeatureEvaluationService(replays, story, settings), m_ui(ui) {}

    void GoToPastime(const std::string& missingItem) override;

private:
    WorldBuilderUIController& m_ui;
};

}  // namespace Velmora
