#pragma once

#include <functional>
#include <string>
#include <vector>

#include "board/view/playback/mapped_time_model.h"
#include "board/view/playback/playback_context.h"
#include "core/audio/multiple_audio_trigger_dispatcher.h"
#include "core/services/haptic_feedback.h"
#include "engine/animation/particles.h"

namespace Velmora::Grid {

class FlyingEffect;

// How a special token goes off: it swells, and then flashes and sends something to what it hits: rockets along the
// lines that it clears, a ray to each piece, or a piece of itself to what it strikes from afar, which may go off there
// in turn. Each special token uses some of these. The board does the damage. How long it swells and when each cell
// reacts stands in the token's playback file, and whatever flies to the cells arrives in time for that.
class SpecialTokenEffect : public engine::Component, public IOnRemoveAction {
public:
    void Setup(const OnRemoveActionSetupArgs& args) override;
    void CalculateViewTimings(const MappedTimeModel& times) override;
    void ApplyViewTimings(MappedTimeModel& times) override;
    void StartAction() override;
    void OnUpdate(float elapsed) override;
    void Finish() override;
    float StartTime() const override { return m_startTime; }
    float Duration() const override { return m_duration; }
    float FiringTime() const override { return m_firingTime; }

protected:
    void OnDestroyed() override;

private:
    // What it hits or changes, one piece each.
    struct Target {
        GridIndex cell;
        NumericID entity;
        float reaction = 0;  // seconds after its own start
        bool isTransformed = false;
        std::string category;  // its colour
    };
    struct Step {
        float time;
        std::function<void()> play;
    };

    void At(float time, std::function<void()> play) { m_steps.push_back({time, std::move(play)}); }
    void FindTargets();
    void PlanRockets(std::size_t explosion);
    void PlanStrikes();
    void PlanRays(const MappedTimeModel& times);
    void PlanEnd();
    // Seconds after its start.
    float ReactionAt(GridIndex cell, std::size_t explosion) const;
    void Explode();
    void ShakeBoard() const;
    void Play(const ClipRef& clip);
    FlyingEffect* Send(const engine::TemplateLink& effect, GridIndex from, GridIndex to, float duration,
                       float arc = 0) const;
    void SendSeeker(GridIndex target, float duration, float arc) const;
    void SendRay(const Target& target) const;
    void SetWaitingSound(bool isOn);
    void Feel(const std::string& hapticEvent, float duration = -1) const;
    void Raise(NumericID entity) const;
    void Charge(NumericID entity) const;
    void Discharge(NumericID entity) const;

    std::string m_startSound;
    std::string m_sound;           // as it goes off
    std::string m_haptic;          // the same for the hands
    ClipRef m_swelling;            // one that another token sets off begins in its midst
    engine::TemplateLink m_shade;  // darkens everything but the pieces that it has chosen
    float m_holdTime = 0.2f;       // until something new may come into its cell
    engine::TemplateLink m_explosion;
    std::string m_shake;  // the board's clip that goes with it

    engine::TemplateLink m_rocket;  // along each line
    std::string m_rocketHaptic;     // for as long as one flies

    std::string m_raySound;
    engine::TemplateLink m_ray;                                  // to each piece that is hit, the nearest first
    engine::OrderedMap<std::string, engine::Color> m_rayColors;  // by the colour of the piece
    float m_rayTime = 0.16f;                                     // on its way
    float m_delayAfterLastRay = 0.1f;                            // until the pieces go
    ClipRef m_charged;                                           // what a piece does from then on
    ClipRef m_waiting;                                           // what the token itself does until all are hit
    std::string m_waitingSound;                                  // goes on meanwhile
    std::string m_waitingHaptic;                                 // the same
    ClipRef m_farewell;                                          // and how it ends then
    std::string m_farewellSound;
    engine::TemplateLink m_farewellExplosion;

    std::string m_seekerSound;
    engine::TemplateLink m_seeker;  // to each further strike
    float m_seekerInterval = 0.07f;
    engine::RangeOf<float> m_seekerArc{0.3f, 0.5f};  // how far it swings to the side, as a part of the way
    std::string m_strikeSound;
    std::string m_strikeHaptic;
    engine::TemplateLink m_strikeExplosion;

    PlaybackContext* m_board = nullptr;
    const IGridViewAction* m_caller = nullptr;
    GridEntityPtr m_entity;
    std::shared_ptr<const GridResolutionStage> m_stage;
    std::vector<std::shared_ptr<const GridDamageData>> m_damages;  // its own blast, then those that it caused elsewhere
    std::vector<Target> m_targets;
    std::vector<Step> m_steps;  // by their times
    std::size_t m_nextStep = 0;
    engine::ClipHandle m_playing;
    engine::Ref<engine::Object> m_shownShade;
    float m_startTime = 0;
    float m_windUp = 0;
    float m_skippedWindUp = 0;
    float m_firingTime = 0;
    float m_duration = 0;
    bool m_isWaitingSoundOn = false;
    engine::Inject<MultipleAudioTriggerDispatcher> m_loopingSounds;
    engine::Inject<IHapticFeedbackService> m_haptics;

    DESCRIBE(SpecialTokenEffect, (engine::Component), m_startSound, m_sound, m_haptic, m_swelling, m_shade, m_holdTime,
             m_explosion, m_shake, m_rocket, m_rocketHaptic, m_raySound, m_ray, m_rayColors, m_rayTime,
             m_delayAfterLastRay, m_charged, m_waiting, m_waitingSound, m_waitingHaptic, m_farewell, m_farewellSound,
             m_farewellExplosion, m_seekerSound, m_seeker, m_seekerInterval, m_seekerArc, m_strikeSound, m_strikeHaptic,
             m_strikeExplosion)
};

}  // namespace Velmora::Grid
