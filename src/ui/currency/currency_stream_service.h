#pragma once

#include <functional>
#include <string>

#include "core/audio/audio_dispatcher.h"
#include "economy/player/player.h"
#include "ui/currency/currency_stream_utils.h"
#include "ui/currency/top_menu_controller.h"

namespace Velmora::UI {

// Shows the player that something is his: it flies from where he got it to its counter, which counts up meanwhile.
class CurrencyStreamService {
public:
    struct Stream {
        std::string config;  // "Coin" or "coin_small", see CurrencyStreamConfigs
        std::string currency;
        int amount = 0;
        CurrencyStream::Place origin;
        engine::Ref<TopMenuView> topMenu;                       // none: the scene's own
        std::function<void(int remaining)> onCountUpdate = {};  // for a number at the source
        std::function<void()> onCompleted = {};
    };

    CurrencyStreamService(PlayerProvider& playerProvider, TopMenuController& topMenu, AudioDispatcher& audio)
        : m_playerProvider(playerProvider), m_topMenu(topMenu), m_audio(audio) {}

    // Lets the counter show what the player had before he got so much.
    void PrepareCurrencyView(const std::string& currency, int amount);
    // Ends, and says so, also when there is no such stream or counter. Only with its stage it ends silently.
    void PlayCurrencyStream(engine::Component& stage, Stream stream);

private:
    engine::Routine Play(engine::Component& stage, Stream stream);

    PlayerProvider& m_playerProvider;
    TopMenuController& m_topMenu;
    AudioDispatcher& m_audio;
};

}  // namespace Velmora::UI
