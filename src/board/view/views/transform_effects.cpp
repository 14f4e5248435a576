/*
 * Works out short movements of a piece from curves. Each effect counts its own time and derives
 * its pose from it, and the composite joins the poses of those still running.
 */
#include "board/view/views/transform_effects.h"

#include <algorithm>

#include "core/utils/math_utils.h"

namespace Velmora::Grid {

bool CompositeTransformEffect::Update(float deltaTime) {
    if (m_effects.empty()) return false;
    Offset = {};
    Rotation = 0;
    Scale = 1;
    // An effect that ends is removed without its last pose. Offsets and rotations add up, while
    // scales multiply: 1.2 and 0.5 give 0.6.
    std::erase_if(m_effects, [&](const auto& effect) {
        if (!effect->Update(deltaTime)) return true;
        Offset += effect->Offset;
        Rotation += effect->Rotation;
        Scale *= effect->Scale;
        return false;
    });
    return true;
}

AreaEffectTransformEffect::AreaEffectTransformEffect(engine::Vec2 way, const AreaEffectModel& model)
    : m_direction(way.Normalized()), m_distance(way.Length()), m_model(model) {}

bool AreaEffectTransformEffect::Update(float deltaTime) {
    m_time += deltaTime;
    const float atDistance =
        m_model.amplitudeVsDistance.At(m_distance * MathExtensions::Reciprocal(m_model.maxAreaOfEffect));
    // A factor of 0.5 for the distance and 0.8 for the time gives 0.4. The clamp keeps curves that
    // overshoot within the model's largest displacement and rotation.
    const float amplitude = std::clamp(
        atDistance * m_model.amplitude.At(m_time * MathExtensions::Reciprocal(m_model.duration)), -1.0f, 1.0f);
    Offset = m_direction * (amplitude * m_model.maxDisplacement);
    // Only the sideways part of the push tilts the piece; one straight up or down does not.
    const float side = m_direction.x > 0 ? 1.0f : m_direction.x < 0 ? -1.0f : 0.0f;
    Rotation = -side * amplitude * m_model.maxRotation;
    return m_time < m_model.duration;
}

bool OutwardMovementTransformEffect::Update(float deltaTime) {
    m_time += deltaTime;
    Offset = m_direction * m_position.At(m_time);
    return m_time < m_position.Duration();
}

bool GravityIdleTransformEffect::Update(float deltaTime) {
    m_time += deltaTime;
    const float amplitude = m_information.OffsetCurve.At(m_time);
    Offset = m_ripple * amplitude;
    Rotation = amplitude * m_information.RotationOffsetRatio;
    return m_time < m_information.Duration();
}

bool IdleHintTransformEffect::Update(float deltaTime) {
    m_time += deltaTime;
    Offset = m_ripple * m_information.OffsetCurve.At(m_time);
    if (!m_information.ScaleCurve.IsEmpty()) Scale = m_information.ScaleCurve.At(m_time);
    const auto& soundTimes = m_information.AudioEventTriggerTimes;
    // Checks just the next sound, so the times must ascend. After a long frame, overdue sounds
    // follow one per update.
    if (m_audioDispatcher && m_playedSounds < soundTimes.size() && m_time > soundTimes[m_playedSounds]) {
        m_audioDispatcher->Play(m_information.AudioEventName);
        ++m_playedSounds;
    }
    return m_time < m_information.Duration();
}

}  // namespace Velmora::Grid
