#pragma once

#include <string>
#include <vector>

#include "board/view/playback/mapped_time_model.h"
#include "board/view/playback/playback_context.h"

namespace Velmora::Grid {

// How a special token goes off: it swells, and then flashes, sends rockets along the lines that it clears, beams to what it
// hits, or a piece of itself to what it strikes from afar. Each special token uses some of these. The board does the
// damage; the delays of the cells stand in the token's playback file.
class SpecialTokenEffect : public engine::Component, public IOnRemoveAction {
public:
    void Setup(const OnRemoveActionSetupArgs& args) override;
    void CalculateViewTimings(const MappedTimeModel& times) override;
    void ApplyViewTimings(MappedTimeModel& times) override;
    void StartAction() override;
    void OnUpdate(float elapsed) override;
    void Finish() override {}
    float StartTime() const override { return m_startTime; }
    float Duration() const override { return m_swellTime; }

private:
    void Explode();
    void SendRockets();
    void SendBeams();
    void SendSeekers();

    std::string m_sound;
    ClipRef m_swelling;
    float m_swellTime = 0.1f;
    float m_holdTime = 0.2f;  // until something new may come into its cell
    engine::TemplateLink m_explosion;
    engine::TemplateLink m_rocket;      // along each line
    float m_rocketSpeed = 18;           // cells a second
    engine::TemplateLink m_beam;        // to each cell that was hit
    float m_beamDuration = 0.16f;       // to the nearest one
    float m_beamInterval = 0;           // longer to each further one
    engine::TemplateLink m_seeker;      // to each further strike
    float m_seekerDuration = 0.5f;

    PlaybackContext* m_board = nullptr;
    const IGridViewAction* m_caller = nullptr;
    GridEntityPtr m_entity;
    std::vector<std::shared_ptr<const GridDamageData>> m_damages;  // its own blast, then those that it caused elsewhere
    engine::ClipHandle m_playing;
    float m_startTime = 0;
    bool m_hasExploded = false;

    DESCRIBE(SpecialTokenEffect, (engine::Component), m_sound, m_swelling, m_swellTime, m_holdTime, m_explosion, m_rocket, m_rocketSpeed,
             m_beam, m_beamDuration, m_beamInterval, m_seeker, m_seekerDuration)
};

// Something that flies from one place to another, and is gone then: a rocket, a seeker, a spark.
class FlyingEffect : public engine::Component {
public:
    // In the world. The arc is how far it swings to the side, as a part of the way.
    void Fly(engine::Vec2 from, engine::Vec2 to, float duration, float arc = 0);

protected:
    void Update() override;

private:
    engine::TemplateLink m_landing;
    bool m_turns = true;  // towards where it flies
    engine::Ease m_ease = engine::Ease::Linear;

    engine::Vec2 m_from, m_to, m_pull;
    float m_duration = 0, m_time = 0;
    DESCRIBE(FlyingEffect, (engine::Component), m_landing, m_turns, m_ease)
};

}  // namespace Velmora::Grid
