/*
 * Turns JSON into a controller whose states, parameters and transitions refer to one another by
 * index, and keeps loaded controllers by path. FromJson reads the fields; Connect then fills the
 * lists, gathers parameters from declarations, conditions and states, and resolves names. Lookups
 * go by hash, so callers can use a text or its hash. Animators keep arrays in the order of these
 * lists, so the order must stay fixed once Connect is done.
 */
#include "engine/animation/animator_controller.h"

#include <charconv>
#include <unordered_map>

#include "engine/base/log.h"
#include "engine/base/resources.h"

namespace engine {

namespace {

std::unordered_map<std::string, std::shared_ptr<const AnimatorController>>& Known() {
    static std::unordered_map<std::string, std::shared_ptr<const AnimatorController>> known;
    return known;
}

using Test = AnimatorController::Condition::Test;
// Signs of two characters come first: if ">" were tried before ">=", "Level >= 2" would leave "=
// 2", which is no number.
const std::pair<std::string_view, Test> k_tests[] = {
    {">=", Test::GreaterOrEqual}, {"<=", Test::LessOrEqual}, {"!=", Test::Unequal},
    {"==", Test::Equal},          {">", Test::Greater},      {"<", Test::Less},
};

// Removes spaces only, and returns a view into the given text, which must outlive it.
std::string_view Trimmed(std::string_view text) {
    while (text.starts_with(' ')) text.remove_prefix(1);
    while (text.ends_with(' ')) text.remove_suffix(1);
    return text;
}

template <class Entry>
int FindByHash(const std::vector<Entry>& entries, int hash) {
    const auto found =
        std::find_if(entries.begin(), entries.end(), [hash](const Entry& entry) { return entry.hash == hash; });
    return found == entries.end() ? -1 : static_cast<int>(found - entries.begin());
}

}  // namespace

bool AnimatorController::Condition::IsMet(int current) const {
    switch (test) {
        // Compares only whether both are zero or not, so a current value of 3 meets a condition
        // with the value 1.
        case Test::Is: return (current != 0) == (value != 0);
        case Test::Equal: return current == value;
        case Test::Unequal: return current != value;
        case Test::Less: return current < value;
        case Test::LessOrEqual: return current <= value;
        case Test::Greater: return current > value;
        case Test::GreaterOrEqual: return current >= value;
    }
    return false;
}

std::shared_ptr<const AnimatorController> AnimatorController::Load(std::string_view path) {
    // The entry is null while the file is being read, so an animator that leads back to its own
    // path gets null instead of loading without end.
    const auto [known, isNew] = Known().try_emplace(std::string(path));
    if (!isNew) return known->second;
    // Reading it may load others, which moves what the map holds.
    std::shared_ptr<const AnimatorController> loaded;
    if (const auto json = Resources::Json(path, "animator")) loaded = FromJson(*json, std::string(path) + ".animator");
    else Log::Error("{}.animator: there is no such animator", path);
    // A failure is stored as null too, so later calls return null without reading or logging again
    // until Forget.
    return Known()[std::string(path)] = loaded;
}

std::shared_ptr<const AnimatorController> AnimatorController::FromJson(const JsonValue& json, std::string source) {
    const auto controller = std::make_shared<AnimatorController>();
    JsonReader reader(source);
    controller->m_source = std::move(source);
    reader.RefuseUnknownMembers().Read(*controller, json);
    controller->Connect(reader);
    reader.LogProblems();
    // Other problems are logged and still leave a controller; only a lack of states gives null.
    return controller->m_stateList.empty() ? nullptr : controller;
}

// Controllers in use live on through their shared pointers, while the next Load reads the file
// anew.
void AnimatorController::Forget() { Known().clear(); }

int AnimatorController::FindState(const AnimatorName& name) const {
    for (std::size_t i = 0; i < m_stateList.size(); ++i) {
        // Either hash will do, so the state Open is found as "Open" and as "Base Layer.Open".
        if (m_stateList[i].hash == name.hash || m_stateList[i].pathHash == name.hash) return static_cast<int>(i);
    }
    return -1;
}

int AnimatorController::FindParameter(const AnimatorName& name) const { return FindByHash(m_parameterList, name.hash); }

int AnimatorController::StateNamed(const std::string& name, JsonReader& reader) const {
    const int found = FindState(name);
    if (found < 0) reader.Problem(fmt::format("there is no state {}", name));
    return found;
}

int AnimatorController::AddParameter(std::string_view name) {
    // Adding a known name gives its present index, so conditions that share a parameter also share
    // its value.
    const int known = FindParameter(name);
    if (known >= 0) return known;
    m_parameterList.push_back({std::string(name), AnimatorName::HashOf(name)});
    return static_cast<int>(m_parameterList.size()) - 1;
}

AnimatorController::Condition AnimatorController::ReadCondition(std::string_view text, JsonReader& reader) {
    for (const auto& [sign, test] : k_tests) {
        const auto place = text.find(sign);
        if (place == std::string_view::npos) continue;
        const std::string_view number = Trimmed(text.substr(place + sign.size()));
        // Naming a parameter in a condition is enough to create it, with no declaration needed.
        Condition condition{AddParameter(Trimmed(text.substr(0, place))), test, 0};
        const auto [end, error] = std::from_chars(number.data(), number.data() + number.size(), condition.value);
        // The whole text must be used up: "2.5" stops at the dot and is reported.
        if (error != std::errc{} || end != number.data() + number.size()) {
            reader.Problem(fmt::format("\"{}\" should compare with a whole number", text));
        }
        return condition;
    }
    // Reached only when no comparison sign was found, so "Level != 2" never gets here and a
    // leading "!" means the opposite: "!IsOpen" is met while IsOpen is 0.
    const bool isOpposite = text.starts_with('!');
    return {AddParameter(Trimmed(text.substr(isOpposite ? 1 : 0))), Test::Is, isOpposite ? 0 : 1};
}

// Finds the places that names in the file stand for.
void AnimatorController::Connect(JsonReader& reader) {
    // This comes first because StateNamed searches m_stateList. The states are moved, so m_states
    // is no longer of use for their contents afterwards.
    for (auto& [name, state] : m_states) {
        state.name = name;
        state.hash = AnimatorName::HashOf(name);
        state.pathHash = AnimatorName::HashOf(fmt::format("{}.{}", k_layerName, name));
        m_stateList.push_back(std::move(state));
    }
    for (const auto& [name, start] : m_parameters) {
        Parameter& parameter = m_parameterList[static_cast<std::size_t>(AddParameter(name))];
        // Being declared makes it a flag or number that keeps its value after a transition. This
        // has to be settled before the last loop, which gives states their triggers.
        parameter.isTrigger = false;
        if (start.is_boolean()) parameter.start = start.get<bool>();
        else reader.Read(parameter.start, start);
    }
    if (m_stateList.empty()) return reader.Problem("an animator needs states");
    // Without a start name the first state is used, and also when the name is unknown, after that
    // was reported.
    m_startIndex = m_start.empty() ? 0 : std::max(0, StateNamed(m_start, reader));

    for (Transition& transition : m_transitions) {
        if (!transition.from.empty()) transition.fromIndex = StateNamed(transition.from, reader);
        transition.toIndex = StateNamed(transition.to, reader);
        // A single text is wrapped in a list, so that the loop handles one condition and several
        // alike.
        const JsonValue conditions =
            transition.when.is_string() ? JsonValue::array({transition.when}) : transition.when;
        for (const JsonValue& condition : conditions) {
            if (condition.is_string())
                transition.conditions.push_back(ReadCondition(condition.get_ref<const std::string&>(), reader));
            else reader.Expected("a condition such as \"IsOpen\" or \"Level >= 2\"", condition);
        }
        if (transition.conditions.empty() && !transition.atEnd) {
            reader.Problem(fmt::format("the transition to {} needs \"when\" or \"atEnd\"", transition.to));
        }
    }
    // An unknown source has index -1, which IsOpen would take as any state, so the text tells it
    // from a source left out. A transition without conditions or "atEnd" would be open all the
    // time, and one without a target has nothing to enter.
    std::erase_if(m_transitions, [](const Transition& transition) {
        return transition.toIndex < 0 || (!transition.from.empty() && transition.fromIndex < 0) ||
               (transition.conditions.empty() && !transition.atEnd);
    });

    for (std::size_t i = 0; i < m_stateList.size(); ++i) {
        State& state = m_stateList[i];
        if (!state.next.empty()) state.nextIndex = StateNamed(state.next, reader);
        // Without "on", a state answers to a trigger of its own name: setting Open leads to the
        // state Open. An empty "on" gives it no such transition.
        const std::string trigger = state.on.value_or(state.name);
        if (trigger.empty()) continue;
        const int parameter = AddParameter(trigger);
        // A flag of the same name has its transitions.
        if (!m_parameterList[static_cast<std::size_t>(parameter)].isTrigger) continue;
        Transition transition;
        transition.toIndex = static_cast<int>(i);
        transition.conditions.push_back({parameter, Test::Is, 1});
        // Added behind the transitions from the file, which therefore win when both are open, as
        // TakeTransition takes the first.
        m_transitions.push_back(std::move(transition));
    }
}

void JsonConverter<AnimatorController::State>::Read(AnimatorController::State& value, const JsonValue& json,
                                                    JsonReader& reader) {
    // A plain text is the short form of a state that sets nothing but its clip.
    if (json.is_string()) reader.Read(value.clip, json);
    else reader.ReadFields(&value, TypeOf<AnimatorController::State>(), json);
}

void JsonConverter<AnimatorController::State>::Write(const AnimatorController::State& value, JsonValue& json,
                                                     JsonWriter& writer) {
    writer.WriteFields(&value, TypeOf<AnimatorController::State>(), json);
}

void JsonConverter<std::shared_ptr<const AnimatorController>>::Read(std::shared_ptr<const AnimatorController>& value,
                                                                    const JsonValue& json, JsonReader& reader) {
    // A name gives the controller shared through Load, while an object written in place makes a
    // new one at each reading.
    if (json.is_null()) value = nullptr;
    else if (json.is_string()) value = AnimatorController::Load(json.get_ref<const std::string&>());
    else if (json.is_object()) value = AnimatorController::FromJson(json, reader.Place());
    else reader.Expected("the name of an animator, or an animator", json);
}

void JsonConverter<std::shared_ptr<const AnimatorController>>::Write(
    const std::shared_ptr<const AnimatorController>& value, JsonValue& json, JsonWriter&) {
    // Cuts off the ending that Load added, so "props/door.animator" is written as "props/door" and
    // can be loaded by that name.
    if (value) json = value->Source().substr(0, value->Source().rfind(".animator"));
    else json = nullptr;
}

}  // namespace engine
