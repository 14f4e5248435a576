#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/animation/clip.h"
#include "engine/base/json_mapping.h"

namespace engine {

// A name as animators compare them: given as a text, or as the number that Animator::Hash made of it.
struct AnimatorName {
    int hash = 0;
    std::string_view text;  // empty when only the number is known

    AnimatorName() = default;
    constexpr AnimatorName(int number) : hash(number) {}
    constexpr AnimatorName(std::string_view name) : hash(HashOf(name)), text(name) {}
    constexpr AnimatorName(const char* name) : AnimatorName(std::string_view(name)) {}
    AnimatorName(const std::string& name) : AnimatorName(std::string_view(name)) {}

    static constexpr int HashOf(std::string_view name) {
        std::uint32_t hash = 2166136261u;
        for (const char letter : name) hash = (hash ^ static_cast<unsigned char>(letter)) * 16777619u;
        return static_cast<int>(hash);
    }
};
// Data says the name; it must outlive the call that it is handed to.
template <>
struct JsonConverter<AnimatorName> {
    static void Read(AnimatorName& value, const JsonValue& json, JsonReader& reader) {
        if (json.is_string()) value = AnimatorName(json.get_ref<const std::string&>());
        else reader.Expected("a name", json);
    }
    static void Write(const AnimatorName& value, JsonValue& json, JsonWriter&) { json = value.hash; }
};

// Which clip an object plays when: its states, and what leads from one to the other. Shared by all objects that name
// it.
//
//     {
//       "start": "Intro",
//       "states": {
//         "Intro": "Animations/PopupIntro",
//         "Exit": "Animations/PopupExit",
//         "Glow": {"clip": "Animations/Glow", "on": "Highlight", "speed": 0.5, "blend": 0.1, "next": "Rest"},
//         "Rest": {}
//       }
//     }
//
// A state is entered from anywhere by the trigger of its own name, or by the one that "on" names. "next" is the state
// that follows at its end, "blend" the seconds in which it takes over from the one before, "loop" overrules the clip.
// A state without a clip lets the object stand as its template made it.
//
// Flags and numbers are listed with their first values under "parameters", and decide in "transitions":
//
//     "parameters": {"IsOpen": false, "Level": 0},
//     "transitions": [{"from": "Closed", "to": "Open", "when": ["IsOpen", "Level >= 2"], "atEnd": true, "blend": 0.2}]
//
// Without "from" they lead there from any other state. "!IsOpen" asks for the opposite.
class AnimatorController {
public:
    struct State {
        std::string name;
        int hash = 0;
        int pathHash = 0;  // of the layer's name, a point and the state's name
        std::shared_ptr<const Clip> clip;
        float speed = 1;
        std::optional<bool> loop;
        std::string next;
        std::optional<std::string> on;
        float blend = 0;
        int nextIndex = -1;
        DESCRIBE(State, (), clip, speed, loop, next, on, blend)
    };
    struct Condition {
        enum class Test { Is, Equal, Unequal, Less, LessOrEqual, Greater, GreaterOrEqual };
        int parameter = -1;
        Test test = Test::Is;
        int value = 1;
        bool IsMet(int current) const;
    };
    struct Transition {
        std::string from;
        std::string to;
        JsonValue when;
        bool atEnd = false;
        std::optional<float> blend;
        int fromIndex = -1;
        int toIndex = -1;
        std::vector<Condition> conditions;
        DESCRIBE(Transition, (), from, to, when, atEnd, blend)
    };
    struct Parameter {
        std::string name;
        int hash = 0;
        int start = 0;
        bool isTrigger = true;  // falls back by itself once it led somewhere
    };

    static constexpr std::string_view k_layerName = "Base Layer";

    // Null, with an error in the log, when it is missing or broken. Loaded controllers are kept.
    static std::shared_ptr<const AnimatorController> Load(std::string_view path);
    static std::shared_ptr<const AnimatorController> FromJson(const JsonValue& json, std::string source);
    static void Forget();

    const std::string& Source() const { return m_source; }
    int Start() const { return m_startIndex; }
    const std::vector<State>& States() const { return m_stateList; }
    const std::vector<Transition>& Transitions() const { return m_transitions; }
    const std::vector<Parameter>& Parameters() const { return m_parameterList; }
    // -1 when there is none. States also go by "Base Layer.Intro".
    int FindState(const AnimatorName& name) const;
    int FindParameter(const AnimatorName& name) const;
    // Logs something wrong with the controller, once.
    void Tell(const std::string& problem) const { m_complaints.Tell(m_source, problem); }

private:
    void Connect(JsonReader& reader);
    int StateNamed(const std::string& name, JsonReader& reader) const;
    int AddParameter(std::string_view name);
    Condition ReadCondition(std::string_view text, JsonReader& reader);

    std::string m_source;
    std::string m_start;
    OrderedMap<std::string, State> m_states;
    OrderedMap<std::string, JsonValue> m_parameters;
    std::vector<Transition> m_transitions;
    std::vector<State> m_stateList;
    std::vector<Parameter> m_parameterList;
    int m_startIndex = -1;
    mutable Complaints m_complaints;
    DESCRIBE(AnimatorController, (), m_start, m_states, m_parameters, m_transitions)
};

template <>
struct JsonConverter<AnimatorController::State> {
    static void Read(AnimatorController::State& value, const JsonValue& json, JsonReader& reader);
    static void Write(const AnimatorController::State& value, JsonValue& json, JsonWriter& writer);
};
// `"controller": "Animations/Popup"` in an Animator's fields; one used once may stand there itself.
template <>
struct JsonConverter<std::shared_ptr<const AnimatorController>> {
    static void Read(std::shared_ptr<const AnimatorController>& value, const JsonValue& json, JsonReader& reader);
    static void Write(const std::shared_ptr<const AnimatorController>& value, JsonValue& json, JsonWriter&);
};

}  // namespace engine
