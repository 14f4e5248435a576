#pragma once

#include <vector>

#include "board/model/grid_index.h"
#include "engine/base/signal_bus.h"
#include "match3/game/match_game_controller.h"
#include "match3/view/match_tutorial_bridge.h"
#include "ui/masks/ui_screen_mask.h"
#include "ui/text/localised_text.h"

namespace Velmora::MatchThree {

// Darkens all but the picked boost and the pieces that it may hit, until it is used or put away, and says what it does.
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
    void ShowHint(const std::string& boostID);
    void Clear();

    engine::Ref<UI::UIScreenMask> m_mask;
    engine::Ref<engine::Object> m_boosts;  // with all of them
    engine::Ref<UI::LocalisedText> m_hint;
    engine::OrderedMap<std::string, std::string> m_hints;  // texts by boost
    engine::Inject<engine::SignalBus> m_signalBus;
    engine::Inject<MatchGameController> m_game;
    engine::Inject<MatchTutorialBridge> m_tutorialBridge;
    bool m_isEnabled = true;
    DESCRIBE(BoostHighlightManager, (engine::Component), m_mask, m_boosts, m_hint, m_hints)
};

}  // namespace Velmora::MatchThree
