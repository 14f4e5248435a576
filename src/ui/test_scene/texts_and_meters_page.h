/*
 * Declares a page that shows texts, meters and currency at work without a running game. The
 * references in DESCRIBE are expected from outside, the injected members give access to player,
 * items, top menu and audio, and the rest is state kept between presses.
 */
#pragma once

#include <memory>

#include "core/popups/popup_manager.h"
#include "economy/inventory/item_manager_provider.h"
#include "economy/player/player.h"
#include "ui/currency/currency_stream_utils.h"
#include "ui/currency/top_menu_controller.h"
#include "ui/items/item_information_view.h"
#include "ui/meters/linear_progress_meter.h"
#include "ui/meters/radial_progress_meter.h"
#include "ui/meters/timer_view.h"
#include "ui/text/animated_text.h"
#include "ui/text/text_animator_controller.h"
#include "ui/tweaks/popup_reskinner.h"

namespace Velmora::UI {

// The page of texts, meters, counters and icons: brings to life what stands still without a game behind it.
class TextsAndMetersPage : public engine::Component {
public:
    void SayAgain();
    void Skip();
    void Fill();
    void AskName();
    void WinCoins();
    void ChangeSkin();
    void ChangeMenu();

protected:
    void OnStart() override;
    void Update() override;

private:
    // A coroutine, since loading the items takes time; OnStart lets it run without waiting for it.
    engine::Task<> FillPurse();
    void ShowItems();

    engine::Ref<engine::Label> m_speech;
    engine::Ref<TimerView> m_timer;
    engine::Ref<AnimatedText> m_verdict;  // on how full the meter is
    // Trails m_progress, moved a little in each Update(); the radial meter repeats its value.
    engine::Ref<LinearProgressMeter> m_meter;
    // Gets each new target at once from Fill(), without the steps of Update().
    engine::Ref<LinearProgressMeter> m_smoothMeter;
    engine::Ref<RadialProgressMeter> m_radialMeter;
    engine::Ref<engine::Object> m_items;
    engine::Ref<engine::Object> m_purse;  // where coins come from
    engine::Ref<PopupManager> m_popups;
    engine::Inject<ItemManagerProvider> m_itemManagerProvider;
    engine::Inject<PlayerProvider> m_playerProvider;
    engine::Inject<TopMenuController> m_topMenuController;
    engine::Inject<AudioDispatcher> m_audioDispatcher;
    // A member because the routine started by WinCoins() goes on using the handler after that
    // method has returned.
    std::unique_ptr<CurrencyStreamHandler> m_stream;
    // The target of the meters, from 0 to 1. OnStart already calls Fill() once, so 0.65 is the
    // first one set.
    float m_progress = 0.3f;
    bool m_hasSkin = false;
    DESCRIBE(TextsAndMetersPage, (engine::Component), m_speech, m_timer, m_verdict, m_meter, m_smoothMeter,
             m_radialMeter, m_items, m_purse, m_popups, SayAgain, Skip, Fill, AskName, WinCoins, ChangeSkin, ChangeMenu)
};

}  // namespace Velmora::UI
