#include "board/view/actions/flight_actions.h"

#include "board/view/views/flying_effect.h"

namespace Velmora::Grid::GridViewActions {

SpecialConversionEffectAction::SpecialConversionEffectAction(PlaybackContext& board, GridEntityPtr entity, int index)
    : EntityViewAction(board, std::move(entity)),
      m_delay(board.settings.heroMode.beamInterval * static_cast<float>(index)) {
    m_duration = m_delay + board.settings.heroMode.beamTravelTime;
}

void SpecialConversionEffectAction::Update(float elapsed) {
    if (elapsed < m_delay || std::exchange(m_isFlying, true)) return;
    m_board.PlaySound("heroMode/hero_mode_beam");
    const HeroModePlaybackSettings& settings = m_board.settings.heroMode;
    FlyingEffect::Send(settings.beam, m_board.particles.GetObject(), m_board.surroundings.GetLocationOfMoveCounter(),
                       m_board.gridView.GetWorldPositionForIndex(m_entity->Origin()), settings.beamTravelTime, 0.18f);
}

ClaimRewardFromEntityAction::ClaimRewardFromEntityAction(PlaybackContext& board, GridEntityPtr entity, int coins,
                                                         int index)
    : EntityViewAction(board, std::move(entity)),
      m_coins(coins),
      m_delay(board.settings.heroMode.coinInterval * static_cast<float>(index)) {
    m_duration = board.settings.heroMode.coinTravelTime;
}

void ClaimRewardFromEntityAction::Start() {
    m_board.PlaySound("heroMode/hero_mode_coin_fly");
    const HeroModePlaybackSettings& settings = m_board.settings.heroMode;
    FlyingEffect::Send(settings.coin, m_board.particles.GetObject(),
                       m_board.gridView.GetWorldPositionForIndex(m_entity->Origin()),
                       m_board.surroundings.GetLocationOfCoinCounter(), settings.coinTravelTime, -0.2f);
}

void ClaimRewardFromEntityAction::Finish() {
    m_board.surroundings.AddCoins(m_coins);
    m_board.PlaySound("heroMode/coin_collect");
}

PlayDischargeAction::PlayDischargeAction(PlaybackContext& board, GridEntityPtr entity, std::vector<GridIndex> targets)
    : EntityViewAction(board, std::move(entity)), m_targets(std::move(targets)) {
    m_duration = board.settings.pieceTravelTime;
}

void PlayDischargeAction::Start() {
    for (const GridIndex target : m_targets) {
        FlyingEffect::Send(m_board.settings.light, m_board.particles.GetObject(),
                           m_board.gridView.GetWorldPositionForIndex(m_entity->Origin()),
                           m_board.gridView.GetWorldPositionForIndex(target), m_duration, 0.2f);
    }
}

InterTokenMovementViewAction::InterTokenMovementViewAction(PlaybackContext& board, GridEntityPtr entity,
                                                           GridEntityPtr target)
    : EntityViewAction(board, std::move(entity)), m_target(std::move(target)) {
    m_duration = board.settings.pieceTravelTime;
}

void InterTokenMovementViewAction::ApplyViewTimings(MappedTimeModel& times) {
    const float from = std::max(m_startTime, times.GetSynchronizedTime(m_target->GridIndices()));
    times.SetTimeAtGridIndices(m_target->GridIndices(), from, std::max(0.0f, m_startTime + m_duration - from), this);
}

void InterTokenMovementViewAction::Start() {
    FlyingEffect::Send(m_board.settings.key, m_board.particles.GetObject(),
                       m_board.gridView.GetWorldPositionForIndex(m_entity->Origin()),
                       m_board.gridView.GetWorldPositionForIndex(m_target->Origin()), m_duration, 0.25f);
}

}  // namespace Velmora::Grid::GridViewActions
