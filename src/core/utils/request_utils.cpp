/*
 * Splits request texts such as "A?x=1&y=2;B" into keys and parameters, and compares such
 * parameters with typed values. ForEachPart does the cutting at both levels, first at ';' and then
 * at '&'. In a comparison the type held by the std::any decides how the text is parsed, so "3" can
 * match an int as well as a float. Text that doesn't parse is logged and counts as unequal, while
 * a key that stands twice in a query throws.
 */
#include "core/utils/request_utils.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <limits>
#include <stdexcept>

#include "core/utils/log_utils.h"
#include "engine/base/type_info.h"

namespace Velmora {

namespace {

constexpr char k_requestSplitter = ';';
constexpr char k_querySymbol = '?';
constexpr char k_querySplitter = '&';
constexpr char k_queryAssignmentSymbol = '=';

constexpr std::string_view k_blanks = " \t\r\n";

bool IsBlank(std::string_view text) { return text.find_first_not_of(k_blanks) == text.npos; }

std::string_view Trimmed(std::string_view text) {
    // A blank text has to leave first: the search below would find nothing, and npos is no valid
    // length to remove.
    if (IsBlank(text)) return {};
    text.remove_prefix(text.find_first_not_of(k_blanks));
    return text.substr(0, text.find_last_not_of(k_blanks) + 1);
}

// Hands over empty parts as well: "a;;b" gives "a", "" and "b", and an empty text gives one empty
// part. Callers decide what to do with them.
template <class Use>
void ForEachPart(std::string_view text, char splitter, Use use) {
    while (true) {
        const auto end = text.find(splitter);
        use(text.substr(0, end));
        if (end == text.npos) return;
        text.remove_prefix(end + 1);
    }
}

template <class Number>
std::optional<Number> ParseNumber(std::string_view text) {
    text = Trimmed(text);
    // std::from_chars takes a minus sign but no plus.
    if (text.starts_with('+')) text.remove_prefix(1);
    Number number{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // The number must fill the whole text, so "3x" is refused rather than read as 3.
    if (error != std::errc{} || end != text.data() + text.size()) return std::nullopt;
    return number;
}

std::optional<bool> ParseBool(std::string_view text) {
    std::string lower(Trimmed(text));
    // Changes ASCII letters only, so the result doesn't depend on the locale.
    std::transform(lower.begin(), lower.end(), lower.begin(), [](char c) { return c >= 'A' && c <= 'Z' ? c + 32 : c; });
    if (lower == "true") return true;
    if (lower == "false") return false;
    return std::nullopt;
}

bool AreClose(float a, float b) {
    // The tolerance grows with the larger number: about 0.0001 around 100. The tiny lower bound
    // lets 0 equal 0, since the comparison below is strict.
    const float tolerance =
        std::max(0.000001f * std::max(std::abs(a), std::abs(b)), 8 * std::numeric_limits<float>::denorm_min());
    return std::abs(b - a) < tolerance;
}

// Logs a failed parse. Callers put it before && so that an empty optional is never dereferenced.
template <class T>
bool IsParsed(const std::optional<T>& parsed, std::string_view type, std::string_view text) {
    if (!parsed) LogUtils::ErrorLog(fmt::format("couldn't parse {} from {}", type, text));
    return parsed.has_value();
}

// Texts must match exactly, case and blanks included.
bool Equals(std::string_view text, const std::string& value) { return text == value; }
bool Equals(std::string_view text, int value) {
    const auto number = ParseNumber<int>(text);
    return IsParsed(number, "int", text) && *number == value;
}
bool Equals(std::string_view text, float value) {
    const auto number = ParseNumber<float>(text);
    return IsParsed(number, "float", text) && AreClose(*number, value);
}
bool Equals(std::string_view text, bool value) {
    const auto flag = ParseBool(text);
    return IsParsed(flag, "bool", text) && *flag == value;
}

}  // namespace

std::vector<RequestInfo> RequestUtils::ParseAllRequestInfoFromString(std::string_view text) {
    std::vector<RequestInfo> requests;
    ForEachPart(text, k_requestSplitter, [&requests](std::string_view part) {
        // Blank parts give no request, so a trailing ';' does no harm.
        if (auto request = ParseRequestInfoFromString(part)) requests.push_back(std::move(*request));
    });
    return requests;
}

std::optional<RequestInfo> RequestUtils::ParseRequestInfoFromString(std::string_view text,
                                                                    bool parseQueryIntoParameters) {
    if (IsBlank(text)) return std::nullopt;
    RequestInfo request;
    const auto query = text.find(k_querySymbol);
    if (query == text.npos || query == text.size() - 1) {
        request.Key = text;
        return request;
    }
    // Only the first '?' divides; later ones belong to the query.
    request.Key = text.substr(0, query);
    if (parseQueryIntoParameters) request.Parameters = StringDictionaryFromQuery(text.substr(query + 1));
    return request;
}

StringDictionary RequestUtils::StringDictionaryFromQuery(std::string_view query) {
    StringDictionary parameters;
    if (IsBlank(query)) return parameters;
    ForEachPart(query, k_querySplitter, [&](std::string_view part) {
        const auto assignment = part.find(k_queryAssignmentSymbol);
        // Refuses "=3" and "count=" with a warning and goes on with the next part. An empty part
        // ends here too: find returns npos, and size() - 1 wraps around to the same value.
        if (assignment == 0 || assignment == part.size() - 1) {
            LogUtils::WarningLog(fmt::format("malformed query part {}", part));
            return;
        }
        const std::string key(part.substr(0, assignment));
        // A part without '=' is a key with an empty value. Only the first '=' divides, so "a=b=c"
        // gives "a" the value "b=c".
        const std::string value(assignment == part.npos ? std::string_view() : part.substr(assignment + 1));
        if (!parameters.emplace(key, value).second) {
            throw std::invalid_argument("\"" + key + "\" stands twice in the query \"" + std::string(query) + "\"");
        }
    });
    return parameters;
}

bool RequestUtils::CompareStringDictionaryToObjectDictionary(const StringDictionary* wanted,
                                                             const ObjectDictionary* values) {
    // Two missing maps are equal; one missing map matches nothing, not even an empty one.
    if (!wanted || !values) return !wanted && !values;
    // Values that nobody asked for are ignored, so an empty wanted map matches any map.
    return std::all_of(wanted->begin(), wanted->end(), [values](const auto& parameter) {
        const std::any* value = values->Find(parameter.first);
        return value && CompareStringToObject(parameter.second, *value);
    });
}

bool RequestUtils::CompareStringToObject(std::string_view text, const std::any& value) {
    // The pointer form of any_cast gives null for another type instead of throwing. It needs the
    // exact type: a double is not taken for a float and ends at the error below.
    if (const auto* expected = std::any_cast<std::string>(&value)) return Equals(text, *expected);
    if (const auto* expected = std::any_cast<int>(&value)) return Equals(text, *expected);
    if (const auto* expected = std::any_cast<float>(&value)) return Equals(text, *expected);
    if (const auto* expected = std::any_cast<bool>(&value)) return Equals(text, *expected);
    LogUtils::ErrorLog(fmt::format("no equality delegate found for object {}", engine::TypeNameOf(value.type())));
    return false;
}

}  // namespace Velmora
