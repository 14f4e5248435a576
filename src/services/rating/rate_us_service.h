#pragma once

#include <functional>
#include <string>

#include "core/persistence/serialization/game_data_model_provider.h"
#include "core/persistence/settings/global_remote_settings_provider.h"
#include "core/popups/popup_manager.h"
#include "engine/base/signal_bus.h"
#include "services/rating/rate_us_settings_model.h"
#include "services/records/service_models.h"
#include "story/tutorials/tutorial_controller.h"

namespace Velmora {

// Asks the player now and then, after a good moment, whether he likes the game; who does is taken to the page where he
// can say so. Never more than three times a year, and never where there is no such page.
class RateUsService : public engine::Tracked {
public:
    static constexpr std::size_t k_triggersAllowedPerYear = 3;
    static constexpr std::chrono::days k_year{365};

    RateUsService(const GlobalRemoteSettingsProvider& settings, GameDataModelProvider& models,
                  engine::SignalBus& signalBus, Tutorial::TutorialController& tutorials);

    bool ShouldTriggerRateUs(RateUsTriggerType fromWhere, const std::string& parameters) const;
    // Has the question asked at home. False when it isn't time for it.
    bool TryQueueRateUs(RateUsTriggerType fromWhere, const std::string& parameters);

    bool ShouldLaunchPopup() const { return m_popupQueued && !m_tutorials.HasActiveTutorial(); }
    // The action comes when the popup has closed, whatever the answer.
    bool TryLaunchQueuedPopup(PopupManager& popups, std::function<void()> onCloseAction);

private:
    RateUsDataModel& Answers() const { return m_models.GetOrRegisterForCurrentPlayer<RateUsDataModel>(); }
    void Save() const;
    void OnYes();
    void OnClosed(bool wasLiked);

    const GlobalRemoteSettingsProvider& m_settings;
    GameDataModelProvider& m_models;
    engine::SignalBus& m_signalBus;
    Tutorial::TutorialController& m_tutorials;
    bool m_popupQueued = false;
};

}  // namespace Velmora
