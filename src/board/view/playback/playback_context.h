#pragma once

#include <optional>

#include "board/creation/grid_layering_provider.h"
#include "board/rules/grid_rule_container.h"
#include "board/view/playback/cascade_audio_player.h"
#include "board/view/playback/grid_view_action.h"
#include "board/view/playback/playback_settings.h"
#include "board/view/views/grid_view.h"
#include "core/particles/particle_system_manager.h"
#include "engine/base/frame_time.h"

namespace Velmora::Grid {

// What stands around a board: the counters that collected pieces fly to, and the place for announcements.
class IBoardSurroundings {
public:
    enum class Banner { Shuffle, NoMoves };

    virtual ~IBoardSurroundings() = default;
    // In the world; none for an objective that is not shown.
    virtual std::optional<engine::Vec2> GetLocationOfObjectiveView(NumericID objectiveID) const = 0;
    // One less, or one more, to go.
    virtual void ClaimObjective(NumericID objectiveID) = 0;
    virtual void UnclaimObjective(NumericID objectiveID) = 0;
    virtual void ShowBanner(Banner banner) = 0;
    // For what follows a win.
    virtual engine::Vec2 GetLocationOfMoveCounter() const = 0;
    virtual void TakeMove() = 0;  // it leaves the counter
    virtual engine::Vec2 GetLocationOfCoinCounter() const = 0;
    virtual void AddCoins(int count) = 0;
};

class GridDebugView;

// What the actions of one board work with.
struct PlaybackContext {
    const PlaybackSettings& settings;
    GridView& gridView;
    AudioDispatcher& audio;
    CascadeAudioPlayer& cascadeAudio;
    ParticleSystemManager& particles;
    IBoardSurroundings& surroundings;
    // Only for questions about templates, since the board may be at work.
    const GridRuleContainer& rules;
    GridDebugView* debugView = nullptr;
    const GridLayeringProvider* layering = nullptr;
    engine::OrderedMap<std::string, double> lastSounds = {};

    const IGridLayout& Layout() const { return gridView.Layout(); }
    GridEntityView* ViewOf(const GridEntity& entity) const { return gridView.GetGridEntityView(entity); }
    // A whole row that lands is heard as one.
    void PlaySound(const std::string& eventName) {
        constexpr double k_oneSound = 0.04;
        if (eventName.empty()) return;
        const double now = engine::Time::Now();
        const auto [last, isFirst] = lastSounds.emplace(eventName, now);
        if (!isFirst && now - std::exchange(last->second, now) < k_oneSound) return;
        audio.Play(eventName);
    }
    void PlayEffect(const engine::TemplateLink& effect, engine::Vec2 worldPosition) const {
        if (effect) particles.CreateParticleFX(effect, engine::Vec3(worldPosition));
    }
};

// Base of actions about one entity.
template <class Base = IGridViewAction>
class EntityViewAction : public Base {
protected:
    EntityViewAction(PlaybackContext& board, GridEntityPtr entity) : m_board(board), m_entity(std::move(entity)) {}
    GridEntityView* View() const { return m_board.ViewOf(*m_entity); }

    PlaybackContext& m_board;
    GridEntityPtr m_entity;
};

// The entity's cells after a move.
inline GridIndexList CellsWithOffset(const GridEntity& entity, CoordinateOffset offset) {
    GridIndexList cells;
    for (const GridIndex index : entity.GridIndices()) cells.push_back(index + offset);
    return cells;
}
inline std::span<const GridIndex> SpanOf(const GridIndexList& cells) { return {cells.data(), cells.size()}; }

}  // namespace Velmora::Grid
