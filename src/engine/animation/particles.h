#pragma once

#include <cstdint>
#include <vector>

#include "engine/animation/animations.h"
#include "engine/animation/curve.h"
#include "engine/base/event.h"
#include "engine/graphics/picture_library.h"
#include "engine/scene/drawable.h"

namespace engine {

// Two values between which chance picks. In data both as [least, most], or one value that is always taken.
template <class T>
struct RangeOf {
    T least{};
    T most{};
    RangeOf() = default;
    RangeOf(const T& both) : least(both), most(both) {}
    RangeOf(const T& least_, const T& most_) : least(least_), most(most_) {}
    T Pick() const;
};
template <class T>
struct JsonConverter<RangeOf<T>> {
    static void Read(RangeOf<T>& value, const JsonValue& json, JsonReader& reader) {
        const bool isPair = json.is_array() && json.size() == 2;
        reader.Read(value.least, isPair ? json[0] : json).Read(value.most, isPair ? json[1] : json);
    }
    static void Write(const RangeOf<T>& value, JsonValue& json, JsonWriter& writer) {
        json = JsonValue::array({writer.Write(value.least), writer.Write(value.most)});
    }
};

// Many small pictures that are born, fly and fade: sparks, dust, confetti. Degrees count from the right,
// counter-clockwise.
//
//     "ParticleSystem": {
//       "duration": 0.5, "loop": false, "bursts": [{"time": 0, "count": 12}],
//       "shape": "Circle", "shapeSize": [40, 40], "life": [0.4, 0.7], "speed": [200, 350], "size": [20, 36],
//       "color": ["#FFE9A8", "#FFC94D"], "alphaOverLife": [[0, 1], [0.6, 1], [1, 0]],
//       "gravity": [0, -500], "sprites": ["effects/star"], "atEnd": "Destroy"
//     }
class ParticleSystem : public Drawable, public IAnimated {
public:
    // Where they are born. Circles and rings send them outwards, the others in the direction.
    enum class Shape { Point, Circle, Ring, Box };
    DESCRIBE_NESTED_ENUM(Shape, Point, Circle, Ring, Box)
    enum class AtEnd { Stay, Destroy };
    DESCRIBE_NESTED_ENUM(AtEnd, Stay, Destroy)
    struct Burst {
        float time = 0;
        int count = 0;
        DESCRIBE(Burst, (), time, count)
    };
    struct ColorKey {
        float time = 0;
        Color color;
    };

    // These three mean the systems below as well.
    void Play();
    void Stop();  // nothing new; what flies goes on to its end
    void StopAndClear();
    void Emit(int count);

    int Count() const { return static_cast<int>(m_particles.size()); }
    bool IsEmitting() const { return m_isPlaying && (m_loop || m_time < m_duration); }
    // While anything here or in the systems below is flying or still to come.
    bool IsAlive() const;
    float Duration() const { return m_duration; }
    float SimulationSpeed() const { return m_simulationSpeed; }
    void SetSimulationSpeed(float speed) { m_simulationSpeed = speed; }
    // Once nothing is alive any more.
    Event<ParticleSystem&> EndedEvent;

    void Advance(float seconds) override;
    bool IsCalm() const override { return m_calm; }
    void Draw(Renderer& renderer, const Color& tint) override;

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    struct Particle {
        Vec2 position, velocity;
        float rotation, spin, size;
        float age, life;
        Color color;
        std::uint32_t sprite;
    };

    void Start();
    void Simulate(float seconds);
    void EmitAlongTheWay(float seconds);
    Particle MakeParticle() const;
    void Move(float seconds);
    Color ColorOverLife(float part) const;

    float m_duration = 1;
    bool m_loop = true;
    bool m_prewarm = false;  // begins as if it had been running for a while
    bool m_playsWhenEnabled = true;
    bool m_inWorld = false;  // what flies stays behind when the object moves
    float m_simulationSpeed = 1;
    int m_mostParticles = 300;
    float m_rate = 0;  // a second
    std::vector<Burst> m_bursts;
    Shape m_shape = Shape::Point;
    Vec2 m_shapeSize;
    RangeOf<float> m_direction{0, 360};
    RangeOf<float> m_life{1};
    RangeOf<float> m_speed{0};
    RangeOf<float> m_size{32};  // of the longer side
    RangeOf<float> m_rotation{0};
    RangeOf<float> m_spin{0};  // degrees a second
    RangeOf<Color> m_color{Color::k_white};
    Curve m_sizeOverLife;  // these three from 0 at birth to 1 at the end
    Curve m_alphaOverLife;
    std::vector<ColorKey> m_colorOverLife;
    Vec2 m_gravity;
    float m_drag = 0;  // the part of the speed that is lost in a second, roughly
    std::vector<SpriteRef> m_sprites;
    bool m_additive = false;
    bool m_calm = false;  // see IAnimated
    AtEnd m_atEnd = AtEnd::Stay;

    std::vector<Particle> m_particles;
    float m_time = 0;
    float m_owed = 0;  // the part of the next particle that is due
    bool m_isPlaying = false;
    bool m_hasLived = false;

    DESCRIBE(ParticleSystem, (Drawable), m_duration, m_loop, m_prewarm, m_playsWhenEnabled, m_inWorld,
             m_simulationSpeed, m_mostParticles, m_rate, m_bursts, m_shape, m_shapeSize, m_direction, m_life, m_speed,
             m_size, m_rotation, m_spin, m_color, m_sizeOverLife, m_alphaOverLife, m_colorOverLife, m_gravity, m_drag,
             m_sprites, m_additive, m_calm, m_atEnd, Play, Stop, StopAndClear, Emit)
};

// [time, colour]
template <>
struct JsonConverter<ParticleSystem::ColorKey> {
    static void Read(ParticleSystem::ColorKey& value, const JsonValue& json, JsonReader& reader);
    static void Write(const ParticleSystem::ColorKey& value, JsonValue& json, JsonWriter& writer);
};

}  // namespace engine
