/*
 * Parses and prints JSON text, walks the described fields of an object in both directions, and
 * converts the basic values. Text that can't be parsed throws at once, while a value that doesn't
 * fit is only noted with its place and reading goes on. The reader's stack of steps supplies that
 * place, so whoever goes down into a member or entry must hold a Step meanwhile.
 */
#include "engine/base/json_mapping.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include <fmt/format.h>

#include "engine/base/log.h"
#include "engine/base/passed_over.h"

template class nlohmann::basic_json<engine::JsonObject>;

namespace engine {

namespace {

// Readers and writers follow a document down; one that was made to be deep would end the program.
constexpr int k_deepest = 200;

bool IsTooDeep(const JsonValue& value, int left = k_deepest) {
    // Exactly 200 levels pass: the outermost list or object is checked with 200 left, the 200th
    // with 1, and the 201st finds 0. The check stops there, so it can't go too deep itself.
    if (!value.is_structured()) return false;
    if (left == 0) return true;
    return std::any_of(value.begin(), value.end(), [left](const auto& part) { return IsTooDeep(part, left - 1); });
}

}  // namespace

JsonValue ParseJson(std::string_view text, std::string_view source) {
    try {
        JsonValue value = JsonValue::parse(text, nullptr, true, /* ignore_comments */ true);
        // A DataError isn't one of the library's exceptions, so the catch below lets it through
        // unchanged.
        if (IsTooDeep(value)) throw DataError(fmt::format("{}: nested more than {} deep", source, k_deepest));
        return value;
    } catch (const JsonValue::exception& error) {  // bad grammar, or a number that is too large
        // The library's message begins with a code in brackets; what follows names line, column and expectation.
        std::string_view message = error.what();
        if (const auto bracket = message.find("] "); bracket != std::string_view::npos)
            message.remove_prefix(bracket + 2);
        throw DataError(fmt::format("{}: {}", source, message));
    }
}

std::string FormatJson(const JsonValue& value, bool indented) {
    // Bytes that aren't valid UTF-8 are replaced; by default the library would throw on them.
    return value.dump(indented ? 2 : -1, ' ', false, JsonValue::error_handler_t::replace);
}

void JsonReader::ReadFields(void* object, const TypeInfo& type, const JsonValue& json) {
    if (!json.is_object()) return Expected("an object for " + type.ShortName(), json);
    for (const auto& [name, member] : json.items()) {
        // Lasts for this pass of the loop, so that problems found further down carry the member's
        // name.
        Step step(*this, name);
        if (const FieldInfo* field = type.FindField(name)) {
            field->type->read(field->In(object), member, *this);
        } else if (m_refusesUnknown) {
            Problem(fmt::format("{} has no field of this name", type.ShortName()));
        } else {
            PassedOver::Note(*this, type);
        }
    }
}

void JsonReader::Expected(std::string_view what, const JsonValue& found) {
    std::string text = found.dump(-1, ' ', false, JsonValue::error_handler_t::replace);
    // 57 bytes and three dots make 60, so one large value can't flood the message.
    if (text.size() > 60) text = text.substr(0, 57) + "...";
    Problem(fmt::format("expected {}, found {}", what, text));
}

void JsonReader::Problem(std::string_view text) { m_problems.push_back(fmt::format("{}: {}", Place(), text)); }

void JsonReader::LogProblems() const {
    for (const std::string& problem : m_problems) Log::Error("{}", problem);
}

void JsonReader::ThrowProblems() const {
    if (m_problems.empty()) return;
    throw DataError(m_problems.size() == 1
                        ? m_problems.front()
                        : fmt::format("{} (and {} more)", m_problems.front(), m_problems.size() - 1));
}

std::string JsonReader::Place() const {
    std::string place = m_source;
    bool first = true;
    for (const PlaceStep& step : m_place) {
        // An index step has a view without data, which even a member with an empty name doesn't
        // have. In the source "shop" the steps "items", 2 and "id" give "shop: items[2].id".
        if (step.member.data() == nullptr) place += fmt::format("[{}]", step.index);
        else place += fmt::format("{}{}", first ? ": " : ".", step.member);
        first = false;
    }
    return place;
}

void JsonWriter::WriteFields(const void* object, const TypeInfo& type, JsonValue& json) {
    json = JsonValue::object();
    for (const FieldInfo& field : type.Fields()) {
        JsonValue member;
        // The field is written before it is judged, since Omits goes by the JSON form: with
        // defaults omitted, an enumeration at 0 is dropped as a number but kept when it is written
        // by name.
        field.type->write(field.In(object), member, *this);
        if (!Omits(member)) json[field.name] = std::move(member);
    }
}

bool JsonWriter::Omits(const JsonValue& json) const {
    if (json.is_null()) return m_omitsNulls;
    if (!m_omitsDefaults) return false;
    if (json.is_boolean()) return !json.get<bool>();
    if (json.is_number()) return json.get<double>() == 0;
    // Lists and objects stay even when they are empty. A reader leaves absent members as they
    // were, so what is left out here comes back right only in a field that starts out zero, false
    // or empty.
    return json.is_string() && json.get_ref<const std::string&>().empty();
}

namespace detail {

void ReadBool(bool& value, const JsonValue& json, JsonReader& reader) {
    if (json.is_boolean()) value = json.get<bool>();
    else if (json.is_number_integer()) value = json.get<std::int64_t>() != 0;
    else if (json == "true" || json == "True") value = true;
    else if (json == "false" || json == "False") value = false;
    else reader.Expected("true or false", json);
}

void ReadText(std::string& value, const JsonValue& json, JsonReader& reader) {
    if (json.is_string()) value = json.get_ref<const std::string&>();
    else if (json.is_boolean()) value = json.get<bool>() ? "True" : "False";
    else if (json.is_number()) value = json.dump();
    else reader.Expected("a text", json);
}

bool ReadInteger(std::int64_t& value, const JsonValue& json, JsonReader& reader) {
    // The library counts unsigned numbers as integers too. One above the largest signed value
    // matches none of the branches and ends as a problem instead of turning negative.
    if (json.is_number_integer() &&
        !(json.is_number_unsigned() && !std::in_range<std::int64_t>(json.get<std::uint64_t>()))) {
        value = json.get<std::int64_t>();
        return true;
    }
    if (json.is_number_float()) {
        const double number = json.get<double>();
        // Within this bound a double holds every whole number exactly. 3.0 is read as 3, while 3.5
        // is refused.
        if (number == std::trunc(number) && std::abs(number) < 9e15) {
            value = static_cast<std::int64_t>(number);
            return true;
        }
    }
    if (json.is_string()) {
        const std::string& text = json.get_ref<const std::string&>();
        const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
        // The whole text must be used up: "12" counts, "12a" doesn't. By then value is already 12,
        // so callers must go by the result and not by value.
        if (error == std::errc{} && end == text.data() + text.size()) return true;
    }
    reader.Expected("a whole number", json);
    return false;
}

bool ReadDouble(double& value, const JsonValue& json, JsonReader& reader) {
    if (json.is_number()) {
        value = json.get<double>();
        return true;
    }
    if (json.is_string()) {
        const std::string& text = json.get_ref<const std::string&>();
        const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
        if (error == std::errc{} && end == text.data() + text.size()) return true;
    }
    reader.Expected("a number", json);
    return false;
}

double ShortestDouble(float value) {
    // JSON has no form for infinity or NaN.
    if (!std::isfinite(value)) return 0.0;
    char text[32];
    // Widened directly, 0.1f would become 0.10000000149011612. Its shortest text is "0.1", and
    // that read as a double is stored as 0.1.
    const auto written = std::to_chars(text, text + sizeof text, value);
    double result = 0;
    std::from_chars(text, written.ptr, result);
    return result;
}

}  // namespace detail

}  // namespace engine
