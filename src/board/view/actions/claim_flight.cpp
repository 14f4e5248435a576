/*
 * Takes a piece's view off the board, or makes a temporary one, and moves it along a curve to a
 * target point. Begin has to come before PopOff and Fly, as it sets the board, playback and start
 * values that they read. The caller keeps the clock and passes progress from 0 to 1. The first
 * call of Fly also runs Leave, which adds the trail, shadow and sound, and Land destroys the flyer
 * at the end.
 */
#include "board/view/actions/claim_flight.h"

#include <cmath>
#include <numbers>

#include "engine/base/random.h"

namespace Velmora::Grid::GridViewActions {

using engine::Vec2;

namespace {

constexpr int k_flyingOrder = 7;

// Who set out first flies in front, so that a whole row doesn't flicker.
float NextDepth() {
    constexpr float k_step = 0.1f, k_closest = -100;
    static float depth = k_closest;
    // Gives out -100, -99.9 and so on, and starts again at -100 before the depth would rise above
    // 0. The counter is static, so all flights share it.
    return std::exchange(depth, depth + k_step > 0 ? k_closest : depth + k_step);
}

// What breaks stays where it stood, and something small flies to the counter.
bool BreaksInPlace(const GridEntityView& view) {
    const TokenPlaybackInformation& playback = view.Playback();
    // A piece with a claim animation flies itself, even if it has a removal animation too.
    return playback.removeAnimation && !playback.claimObjectiveAnimation &&
           view.Placement() == GridEntityView::PlacementType::AtOrigin;
}

void BreakInPlace(PlaybackContext& board, GridEntityView& view) {
    const TokenPlaybackInformation& playback = view.Playback();
    board.PlaySound(playback.removalAudioEvent);
    // In front of what flies, which only comes out as it falls apart.
    view.SetLayer("Effects");
    view.SetSortingOrder(k_flyingOrder + 1);
    if (auto* player = view.Get<engine::ClipPlayer>()) player->Start(playback.removeAnimation);
    // The view goes away by itself once its clip is over, so the caller has to carry on with
    // another one.
    view.GetObject().DestroyAfter(LengthOf(playback.removeAnimation));
}

}  // namespace

GridEntityView* TakeClaimFlyer(PlaybackContext& board, const GridResolutionStage& stage, const GridEntity& entity,
                               ClaimFlyer flyer, GridIndex cell) {
    GridEntityView* view = flyer == ClaimFlyer::OwnView ? board.ViewOf(entity) : nullptr;
    if (view) {
        view->DestroyClipGraph();
        // From here on the view's end is decided by the flight or the breaking, so the board must
        // no longer find it under this ID.
        board.gridView.ForgetEntityView(entity.ID());
        board.PlayEffect(view->RemoveEffect(), view->GetObject().WorldPosition().XY());
    }
    const bool isBroken = view && BreaksInPlace(*view);
    if (isBroken) BreakInPlace(board, *view);
    const bool isOwnView = view && !isBroken;
    // Reached for a copy, for a piece without a view and for one that breaks in place.
    if (!isOwnView) {
        view = board.gridView.CreateTemporaryEntityView(entity, stage.GridEntityModel());
        if (!view) return nullptr;
    }
    if (!isOwnView || view->Placement() == GridEntityView::PlacementType::None) {
        view->ShowCollected();
        view->GetObject().SetWorldPosition(engine::Vec3(board.gridView.GetWorldPositionForIndex(cell)));
    }
    constexpr float k_sizeOfBits = 0.62f;
    if (isBroken) view->GetObject().SetScale(k_sizeOfBits);
    view->GetObject().SetParent(&board.gridView.GetObject(), true);
    return view;
}

void ClaimFlight::Begin(PlaybackContext& board, engine::Object& flyer, Vec2 target, float spread) {
    static const TokenPlaybackInformation silent;
    const ClaimFlightSettings& claim = board.settings.claim;
    m_board = &board;
    m_flyer = &flyer;
    flyer.SetActive(true);
    auto* view = flyer.Get<GridEntityView>();
    // Flyers without an entity view get an empty playback, so that the later reads of sounds and
    // clip lengths need no check. It is static because the pointer is kept for the whole flight.
    m_playback = view ? &view->Playback() : &silent;
    if (view) view->SetSortingOrder(k_flyingOrder);
    for (engine::Drawable* drawable : flyer.GetAll<engine::Drawable>()) drawable->SetLayer("Effects");
    m_start = flyer.WorldPosition().XY();
    m_end = target;
    // Later scales are multiplied by this one, so bits of a broken piece stay at 0.62 of the size
    // throughout.
    m_fullScale = flyer.Scale().x;
    SetScales(claim.popOffScale.LastValue(), claim.finalScale);
    // A random range of 0.2 with a spread of 1.5 gives 0.3, so each pull is multiplied by
    // something between 0.7 and 1.3.
    const float range = claim.randomRange * spread;
    m_firstPull = claim.firstPull * engine::Random::Range(1 - range, 1 + range);
    m_secondPull = claim.secondPull * engine::Random::Range(1 - range, 1 + range);
    flyer.SetWorldPosition({m_start, NextDepth()});
    if (view) m_playing = view->PlayPausedAnimationClip(m_playback->claimObjectiveAnimation);
}

void ClaimFlight::PopOff(float progress) {
    const ClaimFlightSettings& claim = m_board->settings.claim;
    Place(m_start + claim.popOffOffset * engine::Eased(engine::Ease::EaseOutQuad, progress),
          claim.popOffScale.At(progress), 0);
}

void ClaimFlight::Leave() {
    m_hasLeft = true;
    const ClaimFlightSettings& claim = m_board->settings.claim;
    // Read again because the pop-off has moved the flyer; from the old start the curve would begin
    // with a jump back.
    m_start = m_flyer->WorldPosition().XY();
    if (claim.trail) claim.trail.Instantiate(m_flyer.Get());
    const auto* view = m_flyer->Get<GridEntityView>();
    if (claim.shadow && view) {
        engine::Object& shadow = claim.shadow.Instantiate(m_flyer->Parent());
        if (auto* picture = shadow.Get<engine::SpriteRenderer>()) picture->SetSprite(view->RepresentativeView());
        m_shadow = shadow.Get<ShadowTokenController>();
        if (m_shadow) m_shadow->SetAnimationTrigger("Fly");
    }
    m_board->PlaySound(m_playback->startFlyAudioEvent);
}

void ClaimFlight::Fly(float progress) {
    if (!m_flyer) return;
    if (!m_hasLeft) Leave();
    const ClaimFlightSettings& claim = m_board->settings.claim;
    // Both pulls are offsets from the start, also the one that shapes the end of the curve.
    const Vec2 position = engine::CubicBezier(m_start, m_start + m_firstPull, m_start + m_secondPull, m_end,
                                              engine::Eased(claim.easeMethod, progress));
    // Set by progress and not by seconds, so that the clip spans the flight however long it lasts.
    // The sine below is 0 at both ends and 1 halfway, where the shadow is furthest away.
    m_playing.SetTime(progress * LengthOf(m_playback->claimObjectiveAnimation));
    Place(position, engine::Lerp(m_startScale, m_finalScale, claim.flyingScale.At(progress)),
          std::sin(progress * std::numbers::pi_v<float>));
}

void ClaimFlight::Place(Vec2 position, float scale, float height) {
    if (!m_flyer) return;
    // Keeps the depth given in Begin, on which the order of the flyers rests.
    const float depth = m_flyer->WorldPosition().z;
    m_flyer->SetWorldPosition({position, depth});
    m_flyer->SetScale(m_fullScale * scale);
    if (!m_shadow) return;
    engine::Object& shadow = m_shadow->GetObject();
    shadow.SetWorldPosition({position + m_board->settings.claim.shadowOffset * height, depth});
    shadow.SetScale(scale / GridView::k_unitsPerCell);
}

void ClaimFlight::Land() {
    // Comes before the check of the flyer, as the shadow is a separate object and has to go even
    // when the flyer no longer exists.
    if (m_shadow) {
        constexpr float k_shadowFades = 0.12f;
        m_shadow->SetAnimationTrigger("Land");
        m_shadow->GetObject().DestroyAfter(k_shadowFades);
    }
    if (!m_flyer) return;
    m_board->PlaySound(m_playback->endFlyAudioEvent);
    // A piece that only popped off never reached the end point, so no landing is shown there.
    if (m_hasLeft) m_board->PlayEffect(m_board->settings.claim.landing, m_end);
    m_flyer->Call("DetachAndLive", nullptr, true);
    m_flyer->Destroy();
}

}  // namespace Velmora::Grid::GridViewActions
