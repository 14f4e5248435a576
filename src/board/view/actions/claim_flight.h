#pragma once

#include "board/resolution/grid_resolution_stage.h"
#include "board/view/playback/playback_context.h"
#include "board/view/views/shadow_token_controller.h"

namespace Velmora::Grid::GridViewActions {

// What flies to a counter: the piece's own view, when this is how it leaves the board, or a copy of it.
enum class ClaimFlyer { OwnView, Copy };

// Takes the view of a piece off the board, or makes a copy over a cell. None for pieces without a picture.
GridEntityView* TakeClaimFlyer(PlaybackContext& board, const GridResolutionStage& stage, const GridEntity& entity,
                               ClaimFlyer flyer, GridIndex cell);

// One picture on its way to a counter: it pops off its place, and then flies there in a curve, with its shadow on the
// ground and a trail behind it. All places lie in the world.
class ClaimFlight {
public:
    // The object belongs to the flight from now on. It is the view of a piece, or something that one carried. Those
    // that leave from one place spread their curves.
    void Begin(PlaybackContext& board, engine::Object& flyer, engine::Vec2 target, float spread = 1);
    // Both from 0 to 1; the flight begins where the other one ended.
    void PopOff(float progress);
    void Fly(float progress);
    // It has arrived, and is gone but for its trail.
    void Land();

    engine::Object* Flyer() const { return m_flyer.Get(); }
    // How large it leaves, for those that don't pop off, and how large it arrives.
    void SetScales(float start, float final) { m_startScale = start, m_finalScale = final; }

private:
    void Leave();
    void Place(engine::Vec2 position, float scale, float height);

    PlaybackContext* m_board = nullptr;
    engine::Ref<engine::Object> m_flyer;
    const TokenPlaybackInformation* m_playback = nullptr;
    engine::Ref<ShadowTokenController> m_shadow;
    engine::ClipHandle m_playing;
    engine::Vec2 m_start, m_end;
    engine::Vec2 m_firstPull, m_secondPull;
    float m_fullScale = 1;   // of the view as it stood on the board
    float m_startScale = 1;  // when the flight begins, as a part of that; and at its end
    float m_finalScale = 1;
    bool m_hasLeft = false;
};

}  // namespace Velmora::Grid::GridViewActions
