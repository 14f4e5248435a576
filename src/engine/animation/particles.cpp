/*
 * Emits, moves and draws the particles of one system. Advance runs Simulate, which first moves
 * what flies and removes what is too old, then emits what rate and bursts owe for the step, so
 * newborn particles begin at age 0. Draw derives size and colour from a particle's age and leaves
 * the particles unchanged. Play, Stop, StopAndClear and IsAlive also reach the systems below
 * through VisitSystems. m_hasLived remembers that an end is still to be announced.
 */
#include "engine/animation/particles.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/base/random.h"
#include "engine/graphics/renderer.h"

namespace engine {

REGISTER_COMPONENT(ParticleSystem);

template <>
float RangeOf<float>::Pick() const {
    return Random::Range(least, most);
}
template <>
Color RangeOf<Color>::Pick() const {
    return least == most ? least : Lerp(least, most, Random::Value());
}

namespace {

Vec2 Direction(float degrees) {
    const float angle = degrees * std::numbers::pi_v<float> / 180;
    return {std::cos(angle), std::sin(angle)};
}

// Every particle system on an object and below it, until the visitor says true.
template <class Visitor>
bool VisitSystems(const Object& object, const Visitor& visit) {
    for (Component* component : object.Components()) {
        auto* system = dynamic_cast<ParticleSystem*>(component);
        if (system && visit(*system)) return true;
    }
    return std::any_of(object.Children().begin(), object.Children().end(),
                       [&visit](const Object* child) { return VisitSystems(*child, visit); });
}

}  // namespace

void ParticleSystem::OnEnabled() {
    Animations::Add(*this);
    if (m_playsWhenEnabled) Start();
}

void ParticleSystem::OnDisabled() {
    Animations::Remove(*this);
    m_particles.clear();
    m_isPlaying = false;
}

void ParticleSystem::Play() {
    // The false behind the comma keeps the visit going; in Stop and StopAndClear the assignment
    // yields it.
    VisitSystems(GetObject(), [](ParticleSystem& system) { return system.Start(), false; });
}

void ParticleSystem::Stop() {
    VisitSystems(GetObject(), [](ParticleSystem& system) { return system.m_isPlaying = false; });
}

void ParticleSystem::StopAndClear() {
    VisitSystems(GetObject(), [](ParticleSystem& system) {
        system.m_particles.clear();
        return system.m_isPlaying = false;
    });
}

bool ParticleSystem::IsAlive() const {
    return VisitSystems(
        GetObject(), [](const ParticleSystem& system) { return system.IsEmitting() || !system.m_particles.empty(); });
}

void ParticleSystem::Start() {
    m_time = m_owed = 0;
    m_isPlaying = m_hasLived = true;
    float expected = m_rate * m_life.most + 1;
    for (const Burst& burst : m_bursts) expected += static_cast<float>(burst.count);
    m_particles.reserve(static_cast<std::size_t>(std::min(expected, static_cast<float>(m_mostParticles))));
    if (!m_prewarm || !m_loop) return;
    constexpr float k_step = 0.05f;
    // Small steps spread the births over time, and covering the longest life lets the first
    // particles die as they would in a running system.
    for (float time = 0; time < std::max(m_duration, m_life.most); time += k_step) Simulate(k_step);
}

void ParticleSystem::Advance(float seconds) {
    Simulate(seconds * m_simulationSpeed);
    if (!m_hasLived || IsAlive()) return;
    // Cleared before the event, so that a listener who starts the system again sets it for the
    // next end.
    m_hasLived = false;
    EndedEvent(*this);
    if (m_atEnd == AtEnd::Destroy) GetObject().Destroy();
}

void ParticleSystem::Simulate(float seconds) {
    Move(seconds);
    if (IsEmitting()) EmitAlongTheWay(seconds);
}

void ParticleSystem::EmitAlongTheWay(float seconds) {
    const float from = m_time;
    m_time += seconds;
    // Without a loop the rate counts only up to the end: with duration 1, from 0.9 and a step of
    // 0.25, just 0.1 seconds count.
    m_owed += m_rate * (m_loop ? seconds : std::min(seconds, m_duration - from));
    const float due = std::floor(m_owed + 1e-4f);  // sums of frame times fall a little short
    // The fraction stays for later steps: a rate of 10 and a step of 0.25 owe 2.5, emit 2 and keep
    // 0.5.
    m_owed -= due;
    Emit(static_cast<int>(due));
    // A burst belongs to the step that begins at its time or passes it.
    for (const Burst& burst : m_bursts) {
        if (burst.time >= from && burst.time < m_time) Emit(burst.count);
    }
    if (!m_loop || m_time < m_duration) return;
    // With duration 1, a step of 0.25 from 0.9 ends at 0.15 of the new round. The bursts before
    // that are emitted here, as the next step begins at 0.15 and would miss them.
    m_time = m_duration > 0 ? std::fmod(m_time, m_duration) : 0;
    for (const Burst& burst : m_bursts) {
        if (burst.time < m_time) Emit(burst.count);
    }
}

void ParticleSystem::Emit(int count) {
    // Set here too, so that a system fed by Emit alone also announces its end.
    m_hasLived |= count > 0;
    for (int i = 0; i < count && Count() < m_mostParticles; ++i) m_particles.push_back(MakeParticle());
}

ParticleSystem::Particle ParticleSystem::MakeParticle() const {
    Particle particle{};
    Vec2 direction = Direction(m_direction.Pick());
    if (m_shape == Shape::Box) {
        particle.position = Vec2{Random::Range(-0.5f, 0.5f), Random::Range(-0.5f, 0.5f)} * m_shapeSize;
    } else if (m_shape != Shape::Point) {
        // The root spreads them evenly over the surface.
        const float away = m_shape == Shape::Ring ? 1 : std::sqrt(Random::Value());
        // The size is the full width: 40 puts a ring 20 from the middle. The velocity uses the
        // same direction, which sends these outwards.
        particle.position = direction * away * m_shapeSize / 2;
    }
    particle.velocity = direction * m_speed.Pick();
    particle.rotation = m_rotation.Pick();
    particle.spin = m_spin.Pick();
    particle.size = m_size.Pick();
    // Draw divides by the life, so it must not be 0.
    particle.life = std::max(m_life.Pick(), 0.001f);
    particle.color = m_color.Pick();
    if (m_sprites.size() > 1)
        particle.sprite = static_cast<std::uint32_t>(Random::Range(0, static_cast<int>(m_sprites.size())));
    // The object's transform goes in once, at birth, so later moves of the object leave the
    // particle alone. A mirrored object has a negative scale, hence the abs for the size.
    if (m_inWorld) {
        const Affine& world = GetObject().ToWorld();
        particle.position = world.Point(particle.position);
        particle.velocity = world.Vector(particle.velocity);
        particle.rotation += GetObject().WorldRotation();
        particle.size *= std::abs(GetObject().WorldScale().x);
    }
    return particle;
}

void ParticleSystem::Move(float seconds) {
    // With exp the loss does not depend on the step: two half steps keep as much as a whole one. A
    // drag of 1 keeps about 0.37 of the speed after a second.
    const float kept = std::exp(-m_drag * seconds);
    for (Particle& particle : m_particles) {
        particle.age += seconds;
        particle.velocity = (particle.velocity + m_gravity * seconds) * kept;
        particle.position += particle.velocity * seconds;
        particle.rotation += particle.spin * seconds;
    }
    std::erase_if(m_particles, [](const Particle& particle) { return particle.age >= particle.life; });
}

Color ParticleSystem::ColorOverLife(float part) const {
    if (m_colorOverLife.empty()) return Color::k_white;
    // FindKeys needs at least one key, and the keys in order of time.
    const auto [from, to, fraction] = FindKeys(m_colorOverLife, part);
    return Lerp(m_colorOverLife[from].color, m_colorOverLife[to].color, fraction);
}

void ParticleSystem::Draw(Renderer& renderer, const Color& tint) {
    if (m_sprites.empty()) return;
    // Particles in the world already hold world values; the others follow the object as it stands
    // now.
    const Affine surroundings = m_inWorld ? Affine{} : GetObject().ToWorld();
    Brush brush;
    brush.isAdditive = m_additive;
    for (const Particle& particle : m_particles) {
        const Sprite& sprite = *m_sprites[particle.sprite];
        const float part = particle.age / particle.life;
        const float size = particle.size * (m_sizeOverLife.IsEmpty() ? 1 : m_sizeOverLife.At(part));
        // Fits the longer side: a sprite of 64 by 32 at size 32 is scaled by 0.5. The tiny bound
        // avoids dividing by 0.
        const float scale = size / std::max({sprite.size.x, sprite.size.y, 1e-6f});
        brush.color = particle.color * ColorOverLife(part) * tint;
        if (!m_alphaOverLife.IsEmpty()) brush.color.a *= m_alphaOverLife.At(part);
        renderer.Draw(sprite, surroundings * Affine::From(particle.position, particle.rotation, {scale, scale}), brush);
    }
}

void JsonConverter<ParticleSystem::ColorKey>::Read(ParticleSystem::ColorKey& value, const JsonValue& json,
                                                   JsonReader& reader) {
    if (!json.is_array() || json.size() != 2) return reader.Expected("[time, colour]", json);
    reader.Read(value.time, json[0]).Read(value.color, json[1]);
}

void JsonConverter<ParticleSystem::ColorKey>::Write(const ParticleSystem::ColorKey& value, JsonValue& json,
                                                    JsonWriter& writer) {
    json = JsonValue::array({writer.Write(value.time), writer.Write(value.color)});
}

}  // namespace engine
