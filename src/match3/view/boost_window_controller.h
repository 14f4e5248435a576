#pragma once

#include <vector>

#include "core/audio/audio_dispatcher.h"
#include "core/persistence/serialization/game_data_model_provider.h"
#include "economy/player/player.h"
#include "engine/base/signal_bus.h"
#include "engine/scene/drawable.h"
#include "match3/game/match_game_controller.h"
#include "match3/settings/boosts_settings_models.h"
#include "match3/view/boost_display.h"

namespace Velmora::MatchThree {

// The boosts beside the board. The player picks one, and his next touch on the board uses it.
class BoostWindowController : public engine::Component {
public:
    // A boost was pressed that can't be used now, for being locked or for want of any.
    engine::Event<const std::string& /* boost */, bool /* is locked */> OnBoostUnavailable;

    void OnBoostClicked(int slot);
    void SetInputEnabled(bool isEnabled);
    void RefreshBoostDisplay();

protected:
    void OnStart() override;
    void OnDestroyed() override;

private:
    static constexpr int k_none = -1;
    static constexpr const char* k_activeSound = "pregameBoost_isActive";  // as long as a boost is picked

    bool IsLocked(const std::string& boostID) const;
    int AmountOf(const std::string& boostID) const {
        return m_playerProvider->Player().Inventory().TryGetItemQuantity(boostID).value_or(0);
    }
    void DeselectBoosts();

    std::vector<engine::Ref<BoostDisplay>> m_boostSlots;  // in the order of k_boostIdentifiers
    engine::Ref<engine::CanvasGroup> m_canvasGroup;
    int m_selectedIndex = k_none;
    std::unique_ptr<BoostsSettingsModel> m_settings;

    engine::Inject<engine::SignalBus> m_signalBus;
    engine::Inject<PlayerProvider> m_playerProvider;
    engine::Inject<GameDataModelProvider> m_models;
    engine::Inject<ISceneRemoteSettingsDataProvider> m_remoteSettings;
    engine::Inject<AudioDispatcher> m_audioDispatcher;
    engine::Inject<MatchGameController> m_game;
    DESCRIBE(BoostWindowController, (engine::Component), m_boostSlots, m_canvasGroup, OnBoostClicked)
};

}  // namespace Velmora::MatchThree
