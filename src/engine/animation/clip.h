#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/animation/complaints.h"
#include "engine/animation/easing.h"
#include "engine/animation/pose.h"
#include "engine/base/json_mapping.h"
#include "engine/scene/template.h"

namespace engine {

// What a clip hands to the method that it calls. Methods take what they need of it: nothing, a text, a number, a flag,
// or this whole record.
//
//     {"time": 0.3, "call": "TriggerEvent", "argument": {"text": "createParticleFX", "object": "Effects/Burst"}}
struct AnimationEvent {
    std::string text;
    float number = 0;
    TemplateLink object;
    DESCRIBE(AnimationEvent, (), text, number, object)
};

// A short piece of movement: how parts of an object change over time, and what is to happen on the way.
//
//     {
//       "tracks": [
//         {"part": "Panel", "property": "scale", "keys": [[0, 0.7, "EaseOutBack"], [0.3, 1]]},
//         {"property": "alpha", "keys": [[0, 0], [0.15, 1]]},
//         {"part": "Icon", "property": "position", "relative": true, "keys": [[0, [0, 40]], [0.3, [0, 0]]]},
//         {"part": "Icon", "property": "Image.sprite", "keys": [[0, "icons/closed"], [0.2, "icons/open"]]}
//       ],
//       "events": [{"time": 0.3, "call": "OnIntroAnimationFinished"}]
//     }
//
// Keys are [time, value, easing to the next key]; a track's own "ease" serves keys without one. Parts are named as in
// templates, and a track without a part moves the object itself; see Pose for the properties. Relative positions are
// added to the place where the part stands. The clip ends with its last key or event unless it has a "length". One that
// moves slowly or little should say "calm": true, and a still screen takes half the work.
class Clip {
public:
    struct Key {
        float time = 0;
        Channels value{};
        std::optional<Ease> ease;  // none: the track's
        JsonValue json;            // the value as it was written, for those that are no numbers
    };
    struct Track {
        std::string part;
        std::string property;
        bool relative = false;
        Ease ease = Ease::Linear;
        std::vector<Key> keys;
        DESCRIBE(Track, (), part, property, relative, ease, keys)
    };
    struct Event {
        float time = 0;
        std::string call;
        JsonValue argument;
        DESCRIBE(Event, (), time, call, argument)
    };

    // Null, with an error in the log, when the clip is missing or broken. Loaded clips are kept.
    static std::shared_ptr<const Clip> Load(std::string_view path);
    static std::shared_ptr<const Clip> FromJson(const JsonValue& json, std::string source);
    static void Forget();

    const std::string& Source() const { return m_source; }
    std::string_view Name() const;  // "PopupIntro"
    float Length() const { return m_length; }
    bool Loops() const { return m_loop; }
    bool IsCalm() const { return m_calm; }
    const std::vector<Track>& Tracks() const { return m_tracks; }
    const std::vector<Event>& Events() const { return m_events; }
    // For clips that an object got a copy of: `auto own = std::make_shared<Clip>(*shared);`
    void AddEvent(Event event);

    // The moment of the clip that a running time means: it begins anew or stays at its end.
    float MomentAt(double time, bool loops) const;
    // Whether an event hands this text over, as clips do to report the end of what a trigger started.
    bool Reports(std::string_view text) const;
    // Logs something wrong with the clip, once.
    void Tell(const std::string& problem) const { m_complaints.Tell(m_source, problem); }

    void AfterRead();

private:
    std::string m_source = "a clip";
    float m_length = 0;
    bool m_loop = false;
    bool m_calm = false;  // see IAnimated
    std::vector<Track> m_tracks;
    std::vector<Event> m_events;
    mutable Complaints m_complaints;
    DESCRIBE(Clip, (), m_length, m_loop, m_calm, m_tracks, m_events)
};

// A clip at work on an object. Several may share one pose.
class ClipBinding {
public:
    ClipBinding() = default;
    ClipBinding(std::shared_ptr<const Clip> clip, Object& object, Pose& pose);

    const std::shared_ptr<const Clip>& GetClip() const { return m_clip; }
    // False when a part was missing or has gone; then it is worth binding anew.
    bool IsWhole(const Pose& pose) const;
    // Tells the pose what the clip wants at a time.
    void Apply(double time, bool loops, Pose& pose) const;

private:
    std::shared_ptr<const Clip> m_clip;
    std::vector<Pose::Target> m_targets;  // as the clip's tracks
};

// The events of a clip that lie behind `from` and up to `to` call their methods on the object, once for every round.
// A clip's first moment counts when `from` lies before 0.
void FireClipEvents(std::shared_ptr<const Clip> clip, Object& object, double from, double to, bool loops);

// Component fields of this type name a clip: `"intro": "Animations/PopupIntro"`; a clip used once may stand there
// itself.
template <>
struct JsonConverter<std::shared_ptr<const Clip>> {
    static void Read(std::shared_ptr<const Clip>& value, const JsonValue& json, JsonReader& reader);
    static void Write(const std::shared_ptr<const Clip>& value, JsonValue& json, JsonWriter&);
};
template <>
struct JsonConverter<Clip::Key> {
    static void Read(Clip::Key& value, const JsonValue& json, JsonReader& reader);
    static void Write(const Clip::Key& value, JsonValue& json, JsonWriter& writer);
};
// A plain text or number stands for a record with just that.
template <>
struct JsonConverter<AnimationEvent> {
    static void Read(AnimationEvent& value, const JsonValue& json, JsonReader& reader);
    static void Write(const AnimationEvent& value, JsonValue& json, JsonWriter& writer);
};

}  // namespace engine
