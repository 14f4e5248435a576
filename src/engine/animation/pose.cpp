/*
 * Resolves names to slots in m_properties and, on each Write, merges what was asked of a slot with
 * its value at rest. Find makes or reuses a slot and hands out its index; Want only collects
 * values there; Write sets the result and clears the wants, so they have to be repeated before the
 * next Write. StartBlend has to come before a Write with a blend below 1, which starts from the
 * values stored there. Slots are never removed, so an index stays good as long as the pose, though
 * its part may be gone.
 */
#include "engine/animation/pose.h"

#include <cmath>

#include "engine/base/math.h"

namespace engine {

namespace {

constexpr std::uint8_t k_allChannels = 0b1111;

// "color.a" -> "color" and 3.
int SplitChannel(std::string_view& name) {
    // Each letter picks the channel at the same index below, so x and r both give 0, and "a", the
    // sixth, gives 3.
    constexpr std::string_view k_letters = "xyrgba";
    constexpr int k_channels[] = {0, 1, 0, 1, 2, 3};
    if (name == "x" || name == "y") {
        const int channel = name == "x" ? 0 : 1;
        name = "position";
        return channel;
    }
    if (name.size() < 3 || name[name.size() - 2] != '.') return -1;
    const auto letter = k_letters.find(name.back());
    if (letter == std::string_view::npos) return -1;
    name.remove_suffix(2);
    return k_channels[letter];
}

const std::pair<std::string_view, Pose::Kind> k_ownProperties[] = {
    {"position", Pose::Kind::Position}, {"depth", Pose::Kind::Depth}, {"rotation", Pose::Kind::Rotation},
    {"scale", Pose::Kind::Scale},       {"size", Pose::Kind::Size},   {"active", Pose::Kind::Active},
};

// Compares the addresses of type descriptors. A type without a case here becomes Step and is
// written through JSON instead of as numbers.
Pose::Kind KindOfField(const FieldInfo& field) {
    if (field.type == &ValueTypeOf<float>::k_type) return Pose::Kind::Float;
    if (field.type == &ValueTypeOf<bool>::k_type) return Pose::Kind::Bool;
    if (field.type == &ValueTypeOf<int>::k_type) return Pose::Kind::Int;
    if (field.type == &ValueTypeOf<Vec2>::k_type) return Pose::Kind::Vec2;
    if (field.type == &ValueTypeOf<Color>::k_type) return Pose::Kind::Color;
    return Pose::Kind::Step;
}

// The part of that name or path closest below the top, as templates find theirs.
Object* FindBelow(Object& top, std::string_view path) {
    std::vector<Object*> level{&top}, next;
    while (!level.empty()) {
        next.clear();
        for (Object* object : level) {
            if (Object* found = object->FindChild(path)) return found;
            next.insert(next.end(), object->Children().begin(), object->Children().end());
        }
        level.swap(next);
    }
    return nullptr;
}

}  // namespace

void* Pose::Property::Address() const { return field->In(component->Type().self(*component)); }

// An empty componentName fits any component, so the first one with such a field is taken. The
// result is complete only when this returns true.
bool Pose::FindField(Object& part, std::string_view componentName, std::string_view fieldName, Property& found) {
    for (Component* component : part.Components()) {
        if (!component->Type().info) continue;
        const TypeInfo& type = component->Type().info();
        if (!componentName.empty() && type.ShortName() != componentName) continue;
        found.field = type.FindField(fieldName);
        if (!found.field) continue;
        found.component = component;
        found.kind = KindOfField(*found.field);
        return true;
    }
    return false;
}

Pose::Target Pose::Find(Object& top, const std::string& partPath, std::string_view name, std::string& problem) {
    Object* part = partPath.empty() ? &top : FindBelow(top, partPath);
    if (!part) {
        problem = fmt::format("{} has no part {}", top.Path(), partPath);
        return {};
    }
    const std::string_view wholeName = name;
    const int channel = SplitChannel(name);
    Property property{};
    property.object = part;
    const auto own = std::find_if(std::begin(k_ownProperties), std::end(k_ownProperties),
                                  [name](const auto& known) { return known.first == name; });
    if (own != std::end(k_ownProperties)) {
        property.kind = own->second;
    } else {
        const auto dot = name.find('.');
        const std::string_view component = dot == std::string_view::npos ? std::string_view{} : name.substr(0, dot);
        const std::string_view field = dot == std::string_view::npos ? name : name.substr(dot + 1);
        if (!FindField(*part, component, field, property)) {
            problem = fmt::format("{} has no {}", part->Path(), wholeName);
            return {};
        }
    }
    // "color" and "color.a" have to share one slot: with two, each would take the other's writes
    // for a foreign change and store them as the value at rest.
    const auto known = std::find_if(m_properties.begin(), m_properties.end(), [&](const Property& other) {
        return other.kind == property.kind && other.object == property.object &&
               other.component == property.component && other.field == property.field;
    });
    const int index = static_cast<int>(known - m_properties.begin());
    if (known == m_properties.end()) m_properties.push_back(std::move(property));
    // "color.a" gives first channel 3 and mask 0b1000. "color" gives 0 and 0b1111, as does a
    // property with fewer numbers, whose spare channels Set ignores.
    if (channel < 0) return {index, 0, k_allChannels};
    return {index, static_cast<std::uint8_t>(channel), static_cast<std::uint8_t>(1 << channel)};
}

bool Pose::IsAlive(const Target& target) const {
    if (target.property < 0) return false;
    const Property& property = m_properties[static_cast<std::size_t>(target.property)];
    return property.object && !property.object->IsDestroyed() && (!property.field || property.component);
}

void Pose::Want(const Target& target, const Channels& value, bool isRelative) {
    Property& property = m_properties[static_cast<std::size_t>(target.property)];
    for (std::size_t i = 0; i < value.size(); ++i) {
        const std::uint8_t bit = static_cast<std::uint8_t>(1 << i);
        if (!(target.channels & bit)) continue;
        // A single channel takes its number from the front: for "color.a" both i and firstChannel
        // are 3, so value[0] is read.
        const float channel = value[i - target.firstChannel];
        // Write clears wanted but not relative, so an old relative bit counts only together with a
        // wanted one. Relative 2 and then 3 make 5; an absolute value in between clears the bit,
        // and the 3 then replaces it.
        const bool addsUp = isRelative && (property.wanted & property.relative & bit);
        property.target[i] = addsUp ? property.target[i] + channel : channel;
    }
    property.wanted |= target.channels;
    if (isRelative) property.relative |= target.channels;
    else property.relative &= static_cast<std::uint8_t>(~target.channels);
}

void Pose::Want(const Target& target, const JsonValue& value) {
    Property& property = m_properties[static_cast<std::size_t>(target.property)];
    property.wanted = k_allChannels;
    property.step = &value;
}

void Pose::StartBlend() {
    for (Property& property : m_properties) {
        // Slots that nobody wants are read too, since held ones travel back to rest during the
        // blend. Step values jump, so they need no start.
        if (property.kind != Kind::Step && property.object) property.blendStart = Read(property);
    }
}

void Pose::Write(float blend) {
    // By index: switching a part on or off runs hooks, and these may add to the pose.
    for (std::size_t i = 0; i < m_properties.size(); ++i) {
        // Good only until Set, the last call of the pass: a slot added by a hook may move the
        // whole vector.
        Property& property = m_properties[i];
        if (!property.wanted && !property.held) continue;
        if (!property.object || (property.field && !property.component)) continue;
        if (property.kind == Kind::Step) {
            WriteStep(i);
            continue;
        }
        const Channels current = Read(property);
        Channels next = current;
        for (std::size_t c = 0; c < current.size(); ++c) {
            const std::uint8_t bit = static_cast<std::uint8_t>(1 << c);
            // Channels neither wanted nor held keep their current value, so moving "color.a"
            // leaves the other three alone.
            if (!((property.wanted | property.held) & bit)) continue;
            // Somebody else moved it meanwhile: that is its place from now on.
            if (!(property.held & bit) || current[c] != property.written[c]) property.rest[c] = current[c];
            // Starts from rest, not from the current value: with rest 10 and a relative 5, every
            // frame gives 15 instead of creeping up to 20. A held channel that nobody wants stays
            // at rest here, and so goes back.
            next[c] = property.rest[c];
            if (property.wanted & bit)
                next[c] = property.relative & bit ? next[c] + property.target[c] : property.target[c];
            // Applies to channels on their way back to rest as well. From 0 to 10, a blend of 0.25
            // gives 2.5.
            if (blend < 1) next[c] = Lerp(property.blendStart[c], next[c], blend);
        }
        // During a blend, channels that nobody wants any more stay held, or they would stop
        // halfway. At blend 1 they have reached rest and are let go.
        property.held = blend < 1 ? property.held | property.wanted : property.wanted;
        property.wanted = 0;
        // Has to come before written is stored: the int reads back as 3, and a stored 2.7 would
        // look like somebody else's change in the next frame.
        if (property.kind == Kind::Int) next[0] = std::round(next[0]);
        if (property.kind == Kind::Bool || property.kind == Kind::Active) next[0] = next[0] >= 0.5f ? 1.0f : 0.0f;
        property.written = next;
        if (next != current) Set(property, next);
    }
}

void Pose::WriteStep(std::size_t index) {
    Property& property = m_properties[index];
    const JsonValue* step = std::exchange(property.wanted, 0) ? property.step : nullptr;
    // The same address as last time means that this step was written already, so it isn't parsed
    // again every frame.
    if (step && step == property.writtenStep) return;
    JsonReader reader;
    // Saved only before the first step: when one step follows another, the field holds the earlier
    // step, which must not become the value at rest.
    if (!property.held) {
        JsonWriter writer;
        property.field->type->write(property.Address(), property.restStep, writer);
    }
    property.held = step ? k_allChannels : 0;
    property.writtenStep = step;
    // Without a want, Write calls this only while the property is held, so restStep has been
    // filled by then.
    property.field->type->read(property.Address(), step ? *step : property.restStep, reader);
    reader.LogProblems();
}

// With held cleared, the next want takes the values found then as the new rest. Clearing
// writtenStep lets the same step be written again, even if others have changed the field since.
void Pose::Release() {
    for (Property& property : m_properties) {
        property.wanted = property.held = 0;
        property.writtenStep = nullptr;
    }
}

Channels Pose::Read(const Property& property) {
    const Placement& place = property.object->Place();
    switch (property.kind) {
        case Kind::Position: return {place.position.x, place.position.y};
        case Kind::Depth: return {place.depth};
        case Kind::Rotation: return {place.rotation};
        case Kind::Scale: return {place.scale.x, place.scale.y};
        case Kind::Size: return {place.size.x, place.size.y};
        case Kind::Active: return {property.object->IsActive() ? 1.0f : 0.0f};
        default: break;
    }
    if (!property.component) return {};
    const void* address = property.Address();
    switch (property.kind) {
        case Kind::Bool: return {*static_cast<const bool*>(address) ? 1.0f : 0.0f};
        case Kind::Int: return {static_cast<float>(*static_cast<const int*>(address))};
        case Kind::Float: return {*static_cast<const float*>(address)};
        case Kind::Vec2: {
            const Vec2& value = *static_cast<const Vec2*>(address);
            return {value.x, value.y};
        }
        case Kind::Color: {
            const Color& value = *static_cast<const Color*>(address);
            return {value.r, value.g, value.b, value.a};
        }
        default: return {};
    }
}

void Pose::Set(const Property& property, const Channels& value) {
    Object& object = *property.object;
    const auto change = [&object](auto member, const auto& to) {
        Placement place = object.Place();
        place.*member = to;
        object.SetPlace(place);
    };
    switch (property.kind) {
        case Kind::Position: return object.SetAnchoredPosition({value[0], value[1]});
        case Kind::Depth: return change(&Placement::depth, value[0]);
        case Kind::Rotation: return object.SetRotation(value[0]);
        case Kind::Scale: return object.SetScale(Vec2{value[0], value[1]});
        case Kind::Size: return change(&Placement::size, Vec2{value[0], value[1]});
        case Kind::Active: return object.SetActive(value[0] > 0);
        default: break;
    }
    // Fields are written straight into memory, with no call to the component. Write has rounded
    // already, so the cast to int doesn't cut 2.7 down to 2.
    void* address = property.Address();
    switch (property.kind) {
        case Kind::Bool: *static_cast<bool*>(address) = value[0] > 0; break;
        case Kind::Int: *static_cast<int*>(address) = static_cast<int>(value[0]); break;
        case Kind::Float: *static_cast<float*>(address) = value[0]; break;
        case Kind::Vec2: *static_cast<Vec2*>(address) = {value[0], value[1]}; break;
        case Kind::Color: *static_cast<Color*>(address) = {value[0], value[1], value[2], value[3]}; break;
        default: break;
    }
}

}  // namespace engine
