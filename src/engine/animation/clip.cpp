/*
 * Reads clips from JSON, keeps the loaded ones by path, and turns a running time into values for a
 * pose and calls on an object. AfterRead puts keys and events into the order that the rest relies
 * on. A ClipBinding then looks up one pose target for each track, and Apply finds the keys around
 * the moment and hands the pose their blend. Events go their own way through FireClipEvents, which
 * works on a span of time instead of a moment.
 */
#include "engine/animation/clip.h"

#include <algorithm>
#include <cmath>
#include <unordered_map>

#include "engine/animation/curve.h"
#include "engine/base/log.h"
#include "engine/base/resources.h"

namespace engine {

namespace {

std::unordered_map<std::string, std::shared_ptr<const Clip>>& Known() {
    static std::unordered_map<std::string, std::shared_ptr<const Clip>> known;
    return known;
}

// A clip that doesn't move on calls nothing twice, but one that jumps over many rounds need not call for each.
constexpr double k_mostRounds = 4;

bool IsStep(Pose::Kind kind) {
    return kind == Pose::Kind::Step || kind == Pose::Kind::Bool || kind == Pose::Kind::Active;
}

}  // namespace

std::shared_ptr<const Clip> Clip::Load(std::string_view path) {
    // The entry is made before anything is read, so a path that fails stays in the table as null:
    // later calls return null without reading or logging again, until Forget empties the table.
    const auto [known, isNew] = Known().try_emplace(std::string(path));
    if (!isNew) return known->second;
    if (const auto json = Resources::Json(path, "clip")) {
        known->second = FromJson(*json, std::string(path) + ".clip");
    } else {
        Log::Error("{}.clip: there is no such clip", path);
    }
    return known->second;
}

std::shared_ptr<const Clip> Clip::FromJson(const JsonValue& json, std::string source) {
    const auto clip = std::make_shared<Clip>();
    JsonReader(source).RefuseUnknownMembers().Read(*clip, json).LogProblems();
    clip->m_source = std::move(source);
    return clip;
}

// Clips still in use live on through their shared pointers; only the next Load of a path reads it
// anew.
void Clip::Forget() { Known().clear(); }

std::string_view Clip::Name() const {
    // Without a slash rfind gives npos, and adding 1 wraps it to 0, so the whole source is taken.
    // "Animations/PopupIntro.clip" becomes "PopupIntro".
    const std::string_view file = std::string_view(m_source).substr(m_source.rfind('/') + 1);
    return file.substr(0, file.find('.'));
}

void Clip::AfterRead() {
    const auto isEarlier = [](const auto& a, const auto& b) { return a.time < b.time; };
    // The stable sort keeps events of the same time in the order in which they were written, which
    // is also the order of their calls.
    std::stable_sort(m_events.begin(), m_events.end(), isEarlier);
    for (Track& track : m_tracks) {
        std::erase_if(track.keys, [](const Key& key) { return key.json.is_null(); });  // those that could not be read
        std::stable_sort(track.keys.begin(), track.keys.end(), isEarlier);
    }
    // From here on every track has at least one key, which back() below needs.
    std::erase_if(m_tracks, [](const Track& track) { return track.keys.empty(); });
    // Only a clip without a positive length gets one from its last key or event. An event added
    // later doesn't lengthen a clip that has one: with a length of 0.5, an event at 0.8 is moved
    // to 0.5.
    if (m_length <= 0) {
        for (const Track& track : m_tracks) m_length = std::max(m_length, track.keys.back().time);
        if (!m_events.empty()) m_length = std::max(m_length, m_events.back().time);
    }
    // Somebody waits for an event: one that lies behind the end comes with the end.
    for (Event& event : m_events) event.time = std::min(event.time, m_length);
}

void Clip::AddEvent(Event event) {
    m_events.push_back(std::move(event));
    AfterRead();
}

float Clip::MomentAt(double time, bool loops) const {
    // A length of 0 must not reach fmod, which would give NaN. When looping over a length of 2,
    // time 5 means moment 1, and time 2 is already moment 0 of the next round.
    if (!loops || m_length <= 0) return static_cast<float>(std::clamp<double>(time, 0, m_length));
    return static_cast<float>(std::fmod(std::max(time, 0.0), m_length));
}

bool Clip::Reports(std::string_view text) const {
    return std::any_of(m_events.begin(), m_events.end(), [text](const Event& event) {
        const JsonValue& argument = event.argument;
        return argument.is_string() && argument.get_ref<const std::string&>() == text;
    });
}

// --- at work

ClipBinding::ClipBinding(std::shared_ptr<const Clip> clip, Object& object, Pose& pose) : m_clip(std::move(clip)) {
    m_targets.reserve(m_clip->Tracks().size());
    for (const Clip::Track& track : m_clip->Tracks()) {
        std::string problem;
        Pose::Target target = pose.Find(object, track.part, track.property, problem);
        // A text that is no colour leaves the key's numbers unset, so it only suits properties of
        // the kind Step, which take the value as written.
        if (target.property >= 0 && pose.KindOf(target) != Pose::Kind::Step) {
            const auto isText = [](const Clip::Key& key) {
                return key.json.is_string() && !Color::FromText(key.json.get_ref<const std::string&>());
            };
            if (std::any_of(track.keys.begin(), track.keys.end(), isText)) {
                problem = fmt::format("{} can't have a text as its value", track.property);
                target = {};
            }
        }
        if (!problem.empty()) m_clip->Tell(problem);
        // A target is stored even when the lookup failed, because Apply matches targets and tracks
        // by index.
        m_targets.push_back(target);
    }
}

bool ClipBinding::IsWhole(const Pose& pose) const {
    return std::all_of(m_targets.begin(), m_targets.end(),
                       [&pose](const auto& target) { return pose.IsAlive(target); });
}

void ClipBinding::Apply(double time, bool loops, Pose& pose) const {
    const float moment = m_clip->MomentAt(time, loops);
    for (std::size_t i = 0; i < m_targets.size(); ++i) {
        const Pose::Target& target = m_targets[i];
        if (target.property < 0) continue;
        const Clip::Track& track = m_clip->Tracks()[i];
        const auto [fromIndex, toIndex, fraction] = FindKeys(track.keys, moment);
        const Clip::Key &from = track.keys[fromIndex], &to = track.keys[toIndex];
        const Pose::Kind kind = pose.KindOf(target);
        // Step properties get the earlier key's raw JSON, such as a sprite's name, and hold it
        // until the next key; there is nothing to blend.
        if (kind == Pose::Kind::Step) {
            pose.Want(target, from.json);
            continue;
        }
        Channels value = from.value;
        // Flags skip the blend and keep the earlier key's value. Other kinds ease by the key they
        // come from: halfway from 0.7 to 1 with Linear gives 0.85.
        if (fraction > 0 && !IsStep(kind)) {
            const float way = Eased(from.ease.value_or(track.ease), fraction);
            for (std::size_t c = 0; c < value.size(); ++c) value[c] = Lerp(value[c], to.value[c], way);
        }
        pose.Want(target, value, track.relative);
    }
}

// The span leaves out `from` and includes `to`, so calls that pass the last `to` as the next
// `from` fire an event on the border once. Time that stands still or runs back fires nothing. The
// clip is taken by value because a called method may drop the caller's pointer while the loop
// still walks its events.
void FireClipEvents(std::shared_ptr<const Clip> clip, Object& object, double from, double to, bool loops) {
    if (clip->Events().empty() || to <= from) return;
    const double length = clip->Length();
    const bool hasRounds = loops && length > 0;
    const double lastRound = hasRounds ? std::floor(to / length) : 0;
    // After a long jump only the last round and the four before it are visited: with length 1,
    // going from 0 to 10.5 starts at round 6 and ends at round 10.
    const double firstRound =
        hasRounds ? std::max(std::floor(std::max(from, 0.0) / length), lastRound - k_mostRounds) : 0;
    const Ref<Object> target = &object;
    for (double round = firstRound; round <= lastRound; ++round) {
        for (const Clip::Event& event : clip->Events()) {
            const double time = round * length + event.time;
            if (time <= from || time > to) continue;
            // Checked before each call, since the method called for the event before may have
            // destroyed the object.
            if (!target || target->IsDestroyed()) return;
            if (target->Call(event.call, event.argument) == 0) {
                clip->Tell(fmt::format("calls {}, which no component of {} has", event.call, target->Path()));
            }
        }
    }
}

// --- in data

void JsonConverter<std::shared_ptr<const Clip>>::Read(std::shared_ptr<const Clip>& value, const JsonValue& json,
                                                      JsonReader& reader) {
    if (json.is_null()) value = nullptr;
    else if (json.is_string()) value = Clip::Load(json.get_ref<const std::string&>());
    else if (json.is_object()) value = Clip::FromJson(json, reader.Place());
    else reader.Expected("the name of a clip, or a clip", json);
}

void JsonConverter<std::shared_ptr<const Clip>>::Write(const std::shared_ptr<const Clip>& value, JsonValue& json,
                                                       JsonWriter&) {
    if (value) json = value->Source().substr(0, value->Source().rfind(".clip"));
    else json = nullptr;
}

void JsonConverter<Clip::Key>::Read(Clip::Key& key, const JsonValue& json, JsonReader& reader) {
    // Each early return leaves key.json null, and that is the mark by which AfterRead throws out
    // unreadable keys. So key.json is set last.
    if (!json.is_array() || json.size() < 2 || json.size() > 3 || !json[0].is_number()) {
        return reader.Expected("a key: [time, value] or [time, value, easing]", json);
    }
    key.time = json[0].get<float>();
    if (json.size() == 3) reader.Read(key.ease.emplace(Ease::Linear), json[2]);
    const JsonValue& value = json[1];
    if (value.is_number()) {
        // A single number fills all channels, so a scale of 0.7 applies to each axis. A shorter
        // list leaves the remaining channels at 0.
        key.value.fill(value.get<float>());
    } else if (value.is_boolean()) {
        key.value.fill(value.get<bool>() ? 1.0f : 0.0f);
    } else if (value.is_array() && !value.empty() && value.size() <= key.value.size()) {
        for (std::size_t i = 0; i < value.size(); ++i) reader.Read(key.value[i], value[i]);
    } else if (value.is_string()) {
        if (const auto color = Color::FromText(value.get_ref<const std::string&>()))
            key.value = {color->r, color->g, color->b, color->a};
    } else {
        return reader.Expected("a number, a list of two to four, a colour, a flag or a name", value);
    }
    key.json = value;
}

void JsonConverter<Clip::Key>::Write(const Clip::Key& key, JsonValue& json, JsonWriter& writer) {
    // The value goes out as it was read, so a colour given as text stays text and isn't turned
    // into four numbers.
    json = JsonValue::array({writer.Write(key.time), key.json});
    if (key.ease) json.push_back(std::string(EnumName(*key.ease)));
}

void JsonConverter<AnimationEvent>::Read(AnimationEvent& value, const JsonValue& json, JsonReader& reader) {
    // The short forms set one field and leave the others as they were; writing always uses the
    // full record.
    if (json.is_string()) value.text = json.get<std::string>();
    else if (json.is_number()) value.number = json.get<float>();
    else reader.ReadFields(&value, TypeOf<AnimationEvent>(), json);
}

void JsonConverter<AnimationEvent>::Write(const AnimationEvent& value, JsonValue& json, JsonWriter& writer) {
    writer.WriteFields(&value, TypeOf<AnimationEvent>(), json);
}

}  // namespace engine
