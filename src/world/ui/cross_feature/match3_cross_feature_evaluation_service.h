#pragma once

#include "core/persistence/settings/global_remote_settings_provider.h"
#include "economy/ui/refills/refill_popup.h"
#include "world/ui/cross_feature/replay_pastime.h"

namespace Velmora {

// Tells a player who has lost his last heart in a level what he can do at home meanwhile.
class Match3CrossFeatureEvaluationService final : public IWaitingPastime {
public:
    Match3CrossFeatureEvaluationService(ReplayPastime& replays, PlayerLivesController& lives,
                                        GlobalRemoteSettingsProvider& settings)
        : m_replays(replays), m_lives(lives), m_settings(settings) {}

    const UI::CrossFeaturePanelModel* FindPastime(const std::string& missingItem) const override;
    // Whoever has opened the popup leaves the level, and home knows what to open.
    void GoToPastime(const std::string& /*missingItem*/) override {}

private:
    ReplayPastime& m_replays;
    PlayerLivesController& m_lives;
    GlobalRemoteSettingsProvider& m_settings;
    mutable std::optional<UI::CrossFeaturePanelModel> m_model;  // what was asked for last
};

}  // namespace Velmora
