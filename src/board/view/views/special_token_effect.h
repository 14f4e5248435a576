#pragma once

#include <string>
#include <vector>

#include "board/view/playback/mapped_time_model.h"
#include "board/view/playback/playback_context.h"

namespace Velmora::Grid {

// How a special token goes off: it swells, and then flashes, sends rockets along the lines that it clears, sparks to
// what it hits, or a piece of itself to what it strikes from afar, which may go off there in turn. Each special token
// uses some of these. The board does the damage; when the cells react to it stands in the token's playback file.
class SpecialTokenEffect : public engine::Component, public IOnRemoveAction {
public:
    void Setup(const OnRemoveActionSetupArgs& args) override;
    void CalculateViewTimings(const MappedTimeModel& times) override;
    void ApplyViewTimings(MappedTimeModel& times) override;
    void StartAction() override;
    void OnUpdate(float elapsed) override;
    void Finish() override {}
    float StartTime() const override { return m_startTime; }
    float Duration() const override { return m_swellTime + (HasStrikes() ? m_seekerDuration : 0); }

private:
    bool HasStrikes() const { return m_seeker && m_damages.size() > 1; }
    void Explode();
    void SendRockets(const GridDamageData& damage) const;
    void SendSparks() const;
    void SendSeekers() const;
    void Strike() const;
    static GridIndex TargetOf(const GridDamageData& strike);

    std::string m_sound;
    std::string m_strikeSound;
    ClipRef m_swelling;
    float m_swellTime = 0.1f;
    float m_holdTime = 0.2f;  // until something new may come into its cell
    engine::TemplateLink m_explosion;
    engine::TemplateLink m_rocket;  // along each line
    float m_rocketSpeed = 18;       // cells a second
    engine::TemplateLink m_spark;   // to each cell that was hit, the nearest first
    float m_sparkDuration = 0.16f;  // to the nearest one
    float m_sparkInterval = 0;      // longer to each further one
    engine::TemplateLink m_seeker;  // to each further strike
    float m_seekerDuration = 0.5f;
    engine::TemplateLink m_strikeExplosion;

    PlaybackContext* m_board = nullptr;
    const IGridViewAction* m_caller = nullptr;
    GridEntityPtr m_entity;
    std::vector<std::shared_ptr<const GridDamageData>> m_damages;  // its own blast, then those that it caused elsewhere
    std::vector<GridIndex> m_targets;                              // all that it hits or changes
    engine::ClipHandle m_playing;
    float m_startTime = 0;
    bool m_hasExploded = false;
    bool m_hasStruck = false;

    DESCRIBE(SpecialTokenEffect, (engine::Component), m_sound, m_strikeSound, m_swelling, m_swellTime, m_holdTime,
             m_explosion, m_rocket, m_rocketSpeed, m_spark, m_sparkDuration, m_sparkInterval, m_seeker,
             m_seekerDuration, m_strikeExplosion)
};

}  // namespace Velmora::Grid
