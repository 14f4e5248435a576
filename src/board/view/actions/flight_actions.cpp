/*
 * Moves beams, coins and lights between the board and the counters around it. Constructors work
 * out the lengths, from the place in a row or the number of targets, so that the flights are
 * staggered. Update then compares the elapsed time with those values, either to send an effect
 * that flies by itself or, for coins, to place the picture. The counters change when a beam leaves
 * and when a coin arrives.
 */
#include "board/view/actions/flight_actions.h"

#include <cmath>
#include <numbers>

#include "board/view/views/flying_effect.h"
#include "engine/base/random.h"

namespace Velmora::Grid::GridViewActions {

SpecialConversionEffectAction::SpecialConversionEffectAction(PlaybackContext& board, GridEntityPtr entity, int index)
    : EntityViewAction(board, std::move(entity)),
      m_delay(board.settings.heroMode.beamInterval * static_cast<float>(index)),
      m_travelTime(board.settings.heroMode.beamTravelTime +
                   board.settings.heroMode.beamTravelTimeExtension * static_cast<float>(index)) {
    // Later beams leave later and also fly longer. With an interval of 0.1, a travel time of 0.5
    // and an extension of 0.05, index 2 waits 0.2, flies 0.6 and ends at 0.8.
    m_duration = m_delay + m_travelTime;
}

void SpecialConversionEffectAction::Update(float elapsed) {
    // The flag is set only once the delay is over, and from then on stops every later call, so one
    // move is taken and one beam sent.
    if (elapsed < m_delay || std::exchange(m_isFlying, true)) return;
    m_board.surroundings.TakeMove();
    m_board.PlaySound("heroMode/hero_mode_beam");
    const HeroModePlaybackSettings& settings = m_board.settings.heroMode;
    const float arc = engine::Random::Range(0, 2) == 1 ? 0.24f : -0.24f;
    FlyingEffect::Send(settings.beam, m_board.particles.GetObject(), m_board.surroundings.GetLocationOfMoveCounter(),
                       m_board.gridView.GetWorldPositionForIndex(m_entity->Origin()), m_travelTime, arc);
}

ClaimRewardFromEntityAction::ClaimRewardFromEntityAction(PlaybackContext& board, GridEntityPtr entity, int coins,
                                                         int index, float firingTime)
    : EntityViewAction(board, std::move(entity)),
      m_coins(coins),
      m_start(board.gridView.GetWorldPositionForIndex(m_entity->Origin())),
      m_target(board.surroundings.GetLocationOfCoinCounter()) {
    const HeroModePlaybackSettings& settings = board.settings.heroMode;
    m_startTime = firingTime + settings.coinInterval * static_cast<float>(index);
    const float distance = (m_target - m_start).Length();
    // Index and distance both lengthen the flight, but it is never shorter than the minimum. With
    // factors of 0.1 and 0.2, index 2 over a distance of 4 takes 1.0.
    m_duration =
        std::max(settings.coinMinimumTravelTime, settings.coinTravelTimeStaggerFactor * static_cast<float>(index) +
                                                     settings.coinTravelTimeDistanceFactor * distance);
    // Capped by the distance, so that a coin with a short way to go doesn't swing out too far.
    m_amplitude =
        std::min(engine::Random::Range(settings.coinOscillationMinAmplitude, settings.coinOscillationMaxAmplitude),
                 settings.coinMaxAmplitudeToDistanceRatio * distance);
    if (engine::Random::Range(0, 2) == 1) m_amplitude = -m_amplitude;
}

void ClaimRewardFromEntityAction::Start() {
    m_board.PlaySound("heroMode/hero_mode_coin_fly");
    // It rings as it springs out.
    m_board.PlaySound("heroMode/hero_mode_coin_land");
    const engine::TemplateLink& coin = m_board.settings.heroMode.coin;
    if (coin) m_coin = &coin.Instantiate(&m_board.particles.GetObject());
    // Sets place and scale at once, before the first regular update.
    Update(0);
}

// It draws back before it goes, and swings once to each side.
void ClaimRewardFromEntityAction::Update(float elapsed) {
    if (!m_coin) return;
    using enum engine::Ease;
    const HeroModePlaybackSettings& settings = m_board.settings.heroMode;
    const float progress = engine::Clamp01(elapsed / m_duration);
    // One full sine wave: it peaks at a quarter, is back to 0 halfway, peaks on the other side at
    // three quarters, and ends at 0, so the coin meets its target.
    const float swing = std::sin(2 * std::numbers::pi_v<float> * progress) * m_amplitude;
    m_coin->SetWorldPosition(engine::Vec3(engine::Vec2{engine::Eased(EaseInBack, m_start.x, m_target.x, progress),
                                                       engine::Lerp(m_start.y, m_target.y, progress) + swing}));
    m_coin->SetScale(engine::Eased(EaseOutBack, settings.coinInitialScale, settings.coinFinalScale, progress));
}

void ClaimRewardFromEntityAction::Finish() {
    // Paid on arrival, and also when there was no coin to show.
    m_board.surroundings.AddCoins(m_coins);
    m_board.PlaySound("heroMode/hero_mode_coin_counter");
    m_board.PlaySound("heroMode/coin_collect");
    if (!m_coin) return;
    m_coin->Call("DetachAndLive", nullptr, true);
    m_coin->Destroy();
}

PlayDischargeAction::PlayDischargeAction(PlaybackContext& board, GridEntityPtr entity, std::vector<GridIndex> targets)
    : EntityViewAction(board, std::move(entity)), m_targets(std::move(targets)) {
    // Lasts until the last light arrives: three targets, an interval of 0.1 and a travel time of
    // 0.4 give 0.6. The check keeps size() - 1 from wrapping around when there are no targets.
    if (!m_targets.empty()) m_duration = TimeToFire(m_targets.size() - 1) + board.settings.pieceTravelTime;
}

void PlayDischargeAction::ApplyViewTimings(MappedTimeModel& times) {
    // Each target is held from the moment its own light leaves until that light arrives.
    for (std::size_t i = 0; i < m_targets.size(); ++i)
        times.SetTimeAtGridIndex(m_targets[i], m_startTime + TimeToFire(i), m_board.settings.pieceTravelTime, this);
}

void PlayDischargeAction::Update(float elapsed) {
    // A loop, so that one long frame sends all the lights that have come due. The count carries
    // over between calls, and no light goes twice.
    for (; m_lightsSent < m_targets.size() && TimeToFire(m_lightsSent) <= elapsed; ++m_lightsSent) {
        FlyingEffect::Send(m_board.settings.light, m_board.particles.GetObject(),
                           m_board.gridView.GetWorldPositionForIndex(m_entity->Origin()),
                           m_board.gridView.GetWorldPositionForIndex(m_targets[m_lightsSent]),
                           m_board.settings.pieceTravelTime, m_lightsSent % 2 ? 0.25f : -0.25f);
    }
}

}  // namespace Velmora::Grid::GridViewActions
