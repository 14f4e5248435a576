#pragma once

#include <memory>
#include <vector>

#include "board/view/playback/token_playback_information.h"
#include "core/audio/audio_dispatcher.h"
#include "engine/base/math.h"

namespace Velmora::Grid {

// A short push, tilt or pulse of a piece that code works out. Several add up on one piece.
class ITransformEffect {
public:
    virtual ~ITransformEffect() = default;
    // False once it is over.
    virtual bool Update(float deltaTime) = 0;

    engine::Vec2 Offset;  // in cells
    float Rotation = 0;
    float Scale = 1;
};

// The effects that are at work on one piece, added up.
class CompositeTransformEffect {
public:
    engine::Vec2 Offset;
    float Rotation = 0;
    float Scale = 1;

    void AddEffect(std::unique_ptr<ITransformEffect> effect) { m_effects.push_back(std::move(effect)); }
    // False when there was nothing to do. The update in which the last one ends gives the neutral pose.
    bool Update(float deltaTime);

private:
    std::vector<std::unique_ptr<ITransformEffect>> m_effects;
};

// An explosion nearby shoves the piece away.
class AreaEffectTransformEffect final : public ITransformEffect {
public:
    // From the explosion to the piece, in cells.
    AreaEffectTransformEffect(engine::Vec2 way, const AreaEffectModel& model);
    bool Update(float deltaTime) override;

private:
    engine::Vec2 m_direction;
    float m_distance;
    AreaEffectModel m_model;
    float m_time = 0;
};

// A match next to the piece nudges it outward.
class OutwardMovementTransformEffect final : public ITransformEffect {
public:
    OutwardMovementTransformEffect(engine::Vec2 direction, engine::Curve position)
        : m_direction(direction.Normalized()), m_position(std::move(position)) {}
    bool Update(float deltaTime) override;

private:
    engine::Vec2 m_direction;
    engine::Curve m_position;
    float m_time = 0;
};

// The wave that shows which way pieces fall passes the piece.
class GravityIdleTransformEffect final : public ITransformEffect {
public:
    GravityIdleTransformEffect(const GravityIdleAnimationInformation& information, engine::Vec2 ripple)
        : m_information(information), m_ripple(ripple) {}
    bool Update(float deltaTime) override;

private:
    const GravityIdleAnimationInformation m_information;
    engine::Vec2 m_ripple;
    float m_time = 0;
};

// The piece points out that it could be moved, along the ripple if it shall.
class IdleHintTransformEffect final : public ITransformEffect {
public:
    // Without a dispatcher it makes no sound.
    IdleHintTransformEffect(const IdleHintAnimationInformation& information, engine::Vec2 ripple,
                            AudioDispatcher* audioDispatcher)
        : m_information(information), m_ripple(ripple), m_audioDispatcher(audioDispatcher) {}
    bool Update(float deltaTime) override;

private:
    const IdleHintAnimationInformation m_information;
    engine::Vec2 m_ripple;
    AudioDispatcher* m_audioDispatcher;
    float m_time = 0;
    std::size_t m_playedSounds = 0;
};

}  // namespace Velmora::Grid
