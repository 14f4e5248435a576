#pragma once

#include <string>
#include <vector>

#include "board/solvers/pattern_matcher.h"
#include "board/view/playback/grid_view_action.h"
#include "board/view/views/grid_view.h"

namespace Velmora::Grid {

// Draws over the board what was decided in the step that is being played, for those who look for faults: lines between
// the pieces that matched, and arrows for those that fall.
class GridDebugView {
public:
    struct Settings {
        engine::TemplateLink templateDebugConnection;  // points to the right, from the middle of a cell
        engine::TemplateLink templateDebugDirection;
        bool showingGridConnections = false;
        bool showingGravityMovement = false;
        DESCRIBE(Settings, (), templateDebugConnection, templateDebugDirection, showingGridConnections,
                 showingGravityMovement)
    };

    explicit GridDebugView(Settings settings) : m_settings(std::move(settings)) {}

    bool ShowsConnections() const { return m_settings.showingGridConnections; }
    void SetShowsConnections(bool isShown);
    bool ShowsMovements() const { return m_settings.showingGravityMovement; }
    void SetShowsMovements(bool isShown);
    bool IsShowing() const { return m_settings.showingGridConnections || m_settings.showingGravityMovement; }
    // In the place of what was drawn before.
    void Draw(const GridResolutionStage& stage, const GridView& board);
    void Clear();
    // Once it is over; the next step may have taken its place.
    void Clear(const GridResolutionStage& stage) {
        if (m_drawnStage == &stage) Clear();
    }

private:
    void DrawConnections(const GridResolutionStage& stage, const GridView& board);
    void DrawPattern(const MatchData& pattern, const GridView& board);
    void DrawMovements(const GridResolutionStage& stage, const GridView& board);
    void AddMarker(const engine::TemplateLink& marker, const GridView& board, GridIndex index, Direction direction,
                   float scale);

    Settings m_settings;
    std::vector<engine::Ref<engine::Object>> m_markers;
    const GridResolutionStage* m_drawnStage = nullptr;  // only to compare
};

// Draws a step when its time has come.
class ShowDebugMarkers final : public IGridViewAction {
public:
    ShowDebugMarkers(GridDebugView& debugView, const GridView& board, std::shared_ptr<const GridResolutionStage> stage,
                     float startTime)
        : m_debugView(debugView), m_board(board), m_stage(std::move(stage)) {
        m_startTime = startTime;
        m_duration = k_seconds;
    }
    void Start() override { m_debugView.Draw(*m_stage, m_board); }
    void Finish() override { m_debugView.Clear(*m_stage); }

private:
    static constexpr float k_seconds = 0.5f;
    GridDebugView& m_debugView;
    const GridView& m_board;
    std::shared_ptr<const GridResolutionStage> m_stage;
};

}  // namespace Velmora::Grid
