#pragma once

#include <vector>

#include "board/model/grid_index.h"
#include "engine/base/signal_bus.h"
#include "match3/game/match_game_controller.h"
#include "match3/view/match_tutorial_bridge.h"
#include "ui/masks/ui_screen_mask.h"

namespace Velmora::MatchThree {

// Darkens all but the pieces that the picked boost may hit, until it is used or put away.
class BoostHighlightManager : public engine::Component {
public:
    // Tutorials darken the screen in their own way.
    void SetIsEnabled(bool isEnabled) { m_isEnabled = isEnabled; }

protected:
    void OnStart() override;
    void OnDestroyed() override;

private:
    static constexpr float k_alpha = 0.5f;

    void HighlightBoostTargets(const std::vector<Grid::GridIndex>& targets);

    engine::Ref<UI::UIScreenMask> m_mask;
    std::vector<engine::Ref<engine::Object>> m_alsoInTheLight;
    engine::Inject<engine::SignalBus> m_signalBus;
    engine::Inject<MatchGameController> m_game;
    engine::Inject<MatchTutorialBridge> m_tutorialBridge;
    bool m_isEnabled = true;
    DESCRIBE(BoostHighlightManager, (engine::Component), m_mask, m_alsoInTheLight)
};

}  // namespace Velmora::MatchThree
