#pragma once

#include "core/audio/audio_dispatcher.h"
#include "engine/scene/template.h"
#include "hidden_object/replay/hog_manager.h"
#include "ui/currency/top_menu_controller.h"

namespace Velmora::HiddenObject {

// Shows what a replay costs: energy flies from its counter to where it is spent. The price is paid already; the counter
// goes down when the first icon leaves it.
class EnergySpendCeremony : public engine::Component {
public:
    // Ends when everything has landed, and at once when there is nothing to fly or nowhere to fly from.
    engine::Routine Play(int cost, engine::Ref<engine::Object> target);

private:
    static constexpr int k_streamOrder = 30;

    bool Fly(int cost, engine::Object& target, std::function<void()> onLanded);

    engine::TemplateLink m_energyTemplate, m_startFX, m_landFX, m_spendingIndicator;
    engine::Vec3 m_purchaseWithEnergy1Offset;  // where the arc is pulled to, from the counter and from the target
    engine::Vec3 m_purchaseWithEnergy2Offset;
    float m_endDelay = 0.5f;  // seconds in which the spent amount is read
    engine::Inject<HOGManager> m_replays;
    engine::Inject<UI::TopMenuController> m_topMenu;
    engine::Inject<PlayerProvider> m_playerProvider;
    engine::Inject<AudioDispatcher> m_audioDispatcher;
    DESCRIBE(EnergySpendCeremony, (engine::Component), m_energyTemplate, m_startFX, m_landFX, m_spendingIndicator,
             m_purchaseWithEnergy1Offset, m_purchaseWithEnergy2Offset, m_endDelay)
};

}  // namespace Velmora::HiddenObject
