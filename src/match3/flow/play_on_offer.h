/*
 * Turns running out of moves into an offer and tells the caller how it ended. The tracker gives
 * the price and the payments take it, while the game gets its moves only after the coins are paid.
 */
#pragma once

#include <functional>

#include "core/audio/background_music_dispatcher.h"
#include "core/popups/popup_manager.h"
#include "economy/player/advance_payments.h"
#include "engine/base/signal_bus.h"
#include "match3/flow/play_on_tracker.h"
#include "match3/game/match_attempt_recorder.h"

namespace Velmora::MatchThree {

// Some more moves for coins, when the last one is gone. The price rises with every time.
class PlayOnOffer : public engine::Component {
public:
    // Giving up, a payment that fails and a popup that can't be shown all end in onDeclined.
    void Make(std::function<void()> onAccepted, std::function<void()> onDeclined);

protected:
    void OnStart() override;

private:
    static constexpr int k_numberOfMovesOnContinue = 5;
    // Paying and redeeming must use the same name to mean the same payment.
    static constexpr const char* k_payment = "PlayOn";

    bool TryContinueGameWithMoves();

    engine::Ref<PopupManager> m_popupManager;
    // Empty until OnStart, and Make reads the price from it without a check.
    std::unique_ptr<PlayOnTracker> m_playOnTracker;

    engine::Inject<MatchGameController> m_game;
    engine::Inject<ISceneRemoteSettingsDataProvider> m_remoteSettings;
    engine::Inject<AdvancePayments> m_payments;
    engine::Inject<MatchAttemptRecorder> m_attempt;
    engine::Inject<engine::SignalBus> m_signalBus;
    engine::Inject<BackgroundMusicDispatcher> m_music;

    DESCRIBE(PlayOnOffer, (engine::Component), m_popupManager)
};

}  // namespace Velmora::MatchThree
