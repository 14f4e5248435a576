#pragma once

#include <vector>

#include "board/view/views/grid_view.h"
#include "core/audio/audio_dispatcher.h"
#include "match3/game/match_game_controller.h"

namespace Velmora::MatchThree {

struct GridGravityOverlaySettings {
    float tickDuration = 0.07f;  // from one cell to the next
    engine::TemplateLink arrow;  // points to the right
    float arrowSeconds = 0.5f;
    Grid::GravityIdleAnimationInformation wobble;  // of the pieces there
    DESCRIBE(GridGravityOverlaySettings, (), tickDuration, arrow, arrowSeconds, wobble)
};

// Shows on boards where pieces don't simply fall down which way they go: while the player thinks, a wave runs from
// where pieces come in along the cells that they pass.
class GridGravityOverlay {
public:
    using Settings = GridGravityOverlaySettings;

    GridGravityOverlay(Grid::BoardIdleAnimationService& boardIdleAnimationService,
                       MatchGameControllerProvider& matchGameControllerProvider, AudioDispatcher& audioDispatcher,
                       const Settings& settings);
    ~GridGravityOverlay();
    GridGravityOverlay(const GridGravityOverlay&) = delete;
    GridGravityOverlay& operator=(const GridGravityOverlay&) = delete;

private:
    // One cell of the flow. The order is the length of the longest way to it.
    struct Node {
        Grid::GridIndex index;
        Grid::Direction direction;
        int order = 0;
    };
    void OnMatchGameControllerChanged(MatchGameController* controller);
    void OnNewGrid();
    static std::vector<Node> FindFlow(const Grid::GridResolver& resolver);
    engine::Routine IdleAnimation();
    void Show(const Grid::GridView& board, const Node& node, const std::vector<NumericID>& pieces) const;

    Grid::BoardIdleAnimationService& m_boardIdleAnimationService;
    MatchGameControllerProvider& m_matchGameControllerProvider;
    AudioDispatcher& m_audioDispatcher;
    const Settings& m_settings;
    MatchGameController* m_game = nullptr;
    std::vector<Node> m_flow;  // by their order
};

}  // namespace Velmora::MatchThree
