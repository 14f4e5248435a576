#pragma once

#include "board/view/views/flying_effect.h"
#include "board/view/views/grid_entity_view.h"
#include "core/audio/audio_dispatcher.h"
#include "match3/view/match3_ui_controller.h"

namespace Velmora::MatchThree {

// The feast of a win for which no move was left to go off: stars fly from the counter of moves to pieces of the board,
// and a coin comes back from each.
class HeroModeView : public engine::Component {
public:
    // The coins that it brings.
    int BeamCount() const { return m_beamCount; }
    engine::Routine PlayHeroModeIntro();
    // Lets it end soon.
    void SkipHeroModeIntro() { m_isTapped = true; }

private:
    engine::Routine PlayTokenTransformationEffect(engine::Vec2 target);
    engine::Vec2 PickToken() const;
    void Send(const engine::TemplateLink& effect, engine::Vec2 from, engine::Vec2 to, float duration, float arc);

    engine::Ref<Match3UIController> m_hud;
    engine::Ref<engine::Object> m_boardArea;
    engine::Ref<engine::Object> m_effects;  // the place for what flies
    engine::TemplateLink m_transformBeamTemplate;
    engine::TemplateLink m_coinTemplate;
    int m_beamCount = 5;
    float m_timeBetweenBeams = 0.25f;
    float m_beamMovementDuration = 0.45f;
    float m_coinTravelTime = 0.6f;
    float m_pauseAtEnd = 0.5f;

    std::vector<engine::Ref<Grid::FlyingEffect>> m_heroModeStreamEffects;
    int m_outstandingEffects = 0;
    bool m_isTapped = false;
    bool m_isHeroModeComplete = false;
    engine::Inject<AudioDispatcher> m_audioDispatcher;
    DESCRIBE(HeroModeView, (engine::Component), m_hud, m_boardArea, m_effects, m_transformBeamTemplate, m_coinTemplate,
             m_beamCount, m_timeBetweenBeams, m_beamMovementDuration, m_coinTravelTime, m_pauseAtEnd)
};

}  // namespace Velmora::MatchThree
