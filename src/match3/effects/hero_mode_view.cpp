/*
 * Sends beams one after another from the move counter to pieces of the board, each followed by a
 * coin that flies to the coin counter. The intro starts one routine per beam and waits until their
 * shared count is back at zero or the player has tapped. It then sets the flag that makes routines
 * still under way stop without paying their coin.
 */
#include "match3/effects/hero_mode_view.h"

#include "engine/base/frame_time.h"
#include "engine/base/random.h"

namespace Velmora::MatchThree {

REGISTER_COMPONENT(HeroModeView);

engine::Routine HeroModeView::PlayHeroModeIntro() {
    m_isTapped = m_isHeroModeComplete = false;
    m_outstandingEffects = 0;
    for (int beam = 0; beam < m_beamCount && !m_isTapped; ++beam) {
        StartRoutine(PlayTokenTransformationEffect(PickToken()));
        // With the default values the beams start 0.25 s apart, the fifth at 1.0 s. Its coin lands
        // 0.45 + 0.6 s later, at 2.05 s, and the pause ends the intro at about 2.55 s.
        const double next = engine::Time::Now() + m_timeBetweenBeams;
        const auto untilNext = engine::Until([this, next] { return m_isTapped || engine::Time::Now() >= next; });
        co_await untilNext;
    }
    const auto untilLanded = engine::Until([this] { return m_isTapped || m_outstandingEffects == 0; });
    co_await untilLanded;
    co_await engine::Seconds(m_pauseAtEnd);
    // Set before the effects are destroyed, so that no routine sends a new one afterwards.
    m_isHeroModeComplete = true;
    if (!m_isTapped) co_return;
    for (const auto& effect : m_heroModeStreamEffects) {
        if (effect) effect->GetObject().Destroy();
    }
}

void HeroModeView::Send(const engine::TemplateLink& effect, engine::Vec2 from, engine::Vec2 to, float duration,
                        float arc) {
    m_heroModeStreamEffects.emplace_back(Grid::FlyingEffect::Send(effect, *m_effects, from, to, duration, arc));
}

engine::Routine HeroModeView::PlayTokenTransformationEffect(engine::Vec2 target) {
    ++m_outstandingEffects;
    m_audioDispatcher->Play("heroMode/hero_mode_beam");
    const float arc = engine::Random::Range(0, 2) == 1 ? 0.24f : -0.24f;
    Send(m_transformBeamTemplate, m_hud->GetLocationOfMoveCounter(), target, m_beamMovementDuration, arc);
    co_await engine::Seconds(m_beamMovementDuration);
    if (m_isHeroModeComplete) co_return;
    m_audioDispatcher->Play("heroMode/hero_mode_beam_land");
    // The coin takes the opposite arc to the beam that called for it.
    Send(m_coinTemplate, target, m_hud->GetLocationOfCoinCounter(), m_coinTravelTime, -arc);
    co_await engine::Seconds(m_coinTravelTime);
    // The counter shows the whole sum by now.
    if (m_isHeroModeComplete) co_return;
    m_audioDispatcher->Play("heroMode/hero_mode_coin_counter");
    m_hud->AddCoins(1);
    --m_outstandingEffects;
}

// The middle of the board when there is none.
engine::Vec2 HeroModeView::PickToken() const {
    auto tokens = m_boardArea->GetAll<Grid::GridEntityView>(false);
    // Pieces without an active swap animation don't count as targets. Nothing remembers earlier
    // picks, so two beams may choose the same piece.
    std::erase_if(tokens, [](const auto* view) { return view->Playback().swap.active.empty(); });
    if (tokens.empty()) return m_boardArea->WorldBounds().Center();
    return tokens[static_cast<std::size_t>(engine::Random::Range(0, static_cast<int>(tokens.size())))]
        ->GetObject()
        .WorldPosition()
        .XY();
}

}  // namespace Velmora::MatchThree
