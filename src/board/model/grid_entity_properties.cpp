/*
 * Turns loosely typed property values into the type each tracker stores, and back into text. A
 * value from data enters through GridEntityPropertyModel::RawSet, which finds the property by name
 * and hands the value to its tracker, where ConvertValueToTrackerType picks a conversion by the
 * kind of value given. Copies of a model share trackers by reference count, so the writes here go
 * through WritableTracker, which clones a shared tracker first. RegisterProperties has to run on a
 * model before values can be stored, since a property without a tracker ignores writes and reads
 * as not present.
 */
#include "board/model/grid_entity_properties.h"

#include <charconv>
#include <cmath>
#include <limits>
#include <stdexcept>
#include <type_traits>
#include <typeinfo>
#include <unordered_map>

#include <fmt/format.h>

#include "core/utils/log_utils.h"
#include "engine/base/json_mapping.h"

namespace Velmora {

namespace {

using Grid::Direction;
using Grid::PropertyValue;
using Grid::SharedText;

// The result is a view into the caller's text and must not outlive it. Text made up of nothing but
// these spaces gives an empty view.
std::string_view Trimmed(std::string_view text) {
    constexpr std::string_view k_space = " \t\r\n";
    const std::size_t first = text.find_first_not_of(k_space);
    return first == text.npos ? std::string_view() : text.substr(first, text.find_last_not_of(k_space) - first + 1);
}

[[noreturn]] void ThrowNoSuchValue(std::string_view text, std::string_view expected) {
    throw std::invalid_argument(fmt::format("expected {}, found \"{}\"", expected, text));
}

// Accepts spaces around the number and a leading plus sign, both of which std::from_chars would
// refuse. Empty text fails as no number.
template <class Number>
Number ParseNumber(std::string_view text, std::string_view expected) {
    std::string_view digits = Trimmed(text);
    if (digits.starts_with('+')) digits.remove_prefix(1);
    Number number{};
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), number);
    // Well-formed numbers that don't fit get their own exception: 3000000000 for a 32-bit integer
    // ends here, not in ThrowNoSuchValue.
    if (error == std::errc::result_out_of_range) throw std::overflow_error(fmt::format("{} is out of range", text));
    // The whole text has to be used up; otherwise "12abc" would pass as 12, and "2.5" as the
    // integer 2.
    if (error != std::errc() || end != digits.data() + digits.size()) ThrowNoSuchValue(text, expected);
    return number;
}

// Ignores case for ASCII letters and spaces at the ends, so " TRUE" is true. Numbers as text, such
// as "1", are refused, although the number 1 itself converts to true in ConvertNumber.
bool ParseFlag(std::string_view text) {
    std::string lower;
    for (const char c : Trimmed(text)) lower += c >= 'A' && c <= 'Z' ? static_cast<char>(c + ('a' - 'A')) : c;
    if (lower == "true") return true;
    if (lower == "false") return false;
    ThrowNoSuchValue(text, "True or False");
}

// Tries the name first and then the direction's number as text. The range check comes before the
// cast, so that no number beyond DownRight becomes a Direction.
Direction ParseDirection(std::string_view text) {
    if (const auto named = engine::EnumFromName<Direction>(Trimmed(text))) return *named;
    const auto number = ParseNumber<std::int32_t>(text, "the name of a direction");
    if (number < 0 || number > static_cast<std::int32_t>(Direction::DownRight))
        ThrowNoSuchValue(text, "the name of a direction");
    return static_cast<Direction>(number);
}

std::int32_t ToInteger(double number) {
    // To the nearest, halves to the even neighbour.
    const double rounded = std::nearbyint(number);
    // Written as a negated "within range" because comparisons with NaN are false, so NaN is thrown
    // out too. The check follows the rounding: 2147483647.4 still fits, while 2147483647.5 rounds
    // up and throws.
    if (!(rounded >= std::numeric_limits<std::int32_t>::min() && rounded <= std::numeric_limits<std::int32_t>::max())) {
        throw std::overflow_error(fmt::format("{} is out of range", number));
    }
    return static_cast<std::int32_t>(rounded);
}

// These names appear in log messages. A type without a specialization would show up there as empty
// text.
template <class T>
constexpr const char* k_typeName = "";
template <>
constexpr const char* k_typeName<bool> = "flag";
template <>
constexpr const char* k_typeName<std::int32_t> = "integer";
template <>
constexpr const char* k_typeName<Direction> = "Direction";
template <>
constexpr const char* k_typeName<SharedText> = "text";
template <>
constexpr const char* k_typeName<float> = "number";

template <class T>
T ConvertText(const std::string& text) {
    if constexpr (std::is_same_v<T, bool>) return ParseFlag(text);
    else if constexpr (std::is_same_v<T, Direction>) return ParseDirection(text);
    else if constexpr (std::is_same_v<T, SharedText>) return text;
    else return ParseNumber<T>(text, "a number");
}

// Also of a flag, which counts as 1 or 0.
template <class T, class Number>
T ConvertNumber(Number number) {
    // Any number other than zero counts as true, 0.5 included. A Direction can't be made from a
    // number here, though ParseDirection takes the same number as text.
    if constexpr (std::is_same_v<T, bool>) return number != Number{};
    else if constexpr (std::is_same_v<T, std::int32_t>) return ToInteger(static_cast<double>(number));
    else if constexpr (std::is_same_v<T, float>) return static_cast<float>(number);
    else if constexpr (std::is_same_v<T, SharedText>) return PropertyValue(number).ToString();
    else throw std::bad_cast();
}

// A direction converts to itself or to its name as text; trackers of flags, integers and floats
// refuse it with bad_cast.
template <class T>
T ConvertDirection(Direction direction) {
    if constexpr (std::is_same_v<T, Direction>) return direction;
    else if constexpr (std::is_same_v<T, SharedText>) return PropertyValue(direction).ToString();
    else throw std::bad_cast();
}

}  // namespace

// A value that is not present has no conversion and ends in bad_cast. Only bad_cast is logged here
// before it goes on to the caller; the invalid_argument and overflow_error of the parsers pass
// through without a log entry.
template <class T>
T PropertyTracker<T>::ConvertValueToTrackerType(const PropertyValue& value) {
    const auto convert = [&]<class Given>(const Given& given) -> T {
        if constexpr (std::is_same_v<Given, std::string>) return ConvertText<T>(given);
        else if constexpr (std::is_arithmetic_v<Given>) return ConvertNumber<T>(given);
        else if constexpr (std::is_same_v<Given, Direction>) return ConvertDirection<T>(given);
        else throw std::bad_cast();
    };
    try {
        return std::visit(convert, static_cast<const PropertyValue::variant&>(value));
    } catch (const std::bad_cast& exception) {
        LogUtils::ExceptionLog(exception,
                               fmt::format("the value \"{}\" of a {} property", value.ToString(), k_typeName<T>));
        throw;
    }
}

template <class T>
const char* PropertyTracker<T>::TypeName() const {
    return k_typeName<T>;
}

template <class T>
bool PropertyTracker<T>::AreValuesEqual(NumericID lhs, NumericID rhs) const {
    const T* left = Find(lhs);
    const T* right = Find(rhs);
    // With at least one value missing, the pointers are equal only if both are null.
    if (!left || !right) return left == right;
    if constexpr (std::is_same_v<T, float>) {
        // NaN differs from itself under ==, so two NaN values need this case to count as equal.
        if (std::isnan(*left) && std::isnan(*right)) return true;
    }
    return *left == *right;
}

template <class T>
void PropertyTracker<T>::CopyValueFromTracker(NumericID from, NumericID to, const IPropertyTracker& source) {
    // Both trackers must hold the same T. Otherwise the mismatch is logged and the target keeps
    // its value, as it also does when the source has no value for the entity.
    const auto* tracker = dynamic_cast<const PropertyTracker*>(&source);
    if (!tracker) {
        LogUtils::ErrorLog(fmt::format("Failed to retrieve {} tracker with type {}", source.TypeName(), TypeName()));
        return;
    }
    if (const T* value = tracker->Find(from)) Set(to, T(*value));
}

template <class T>
bool PropertyTracker<T>::TryRawGet(NumericID id, PropertyValue& value) const {
    const T* entry = Find(id);
    // A missing text gives a value that is not present, while the other types give T{}, such as 0
    // or false. Callers therefore have to go by the returned flag.
    if constexpr (std::is_same_v<T, SharedText>) value = entry ? PropertyValue(*entry) : PropertyValue();
    else value = PropertyValue(entry ? *entry : T{});
    return entry != nullptr;
}

// The header declares these instantiations extern, so the member functions defined here exist for
// these five types only. Another type needs a line here, one in the header and a k_typeName.
template class PropertyTracker<bool>;
template class PropertyTracker<std::int32_t>;
template class PropertyTracker<Grid::Direction>;
template class PropertyTracker<Grid::SharedText>;
template class PropertyTracker<float>;

}  // namespace Velmora

namespace Velmora::Grid {

namespace {

// Lookup tables between property types and their names, built once on the first call of Get. The
// loop casts 0 to k_propertyTypeCount - 1 to the enum, so its values must stay without gaps and
// the count must match.
struct PropertyNames {
    std::array<SharedText, k_propertyTypeCount> names;
    std::unordered_map<SharedText, GridEntityPropertyType> types;

    PropertyNames() {
        for (std::size_t i = 0; i < names.size(); ++i) {
            const auto type = static_cast<GridEntityPropertyType>(i);
            names[i] = engine::EnumName(type);
            types[names[i]] = type;
        }
    }
    static const PropertyNames& Get() {
        static const PropertyNames names;
        return names;
    }
};

}  // namespace

// Indexes the table without a check, so the type must be one of the declared enumerators.
SharedText PropertyName(GridEntityPropertyType type) {
    return PropertyNames::Get().names[static_cast<std::size_t>(type)];
}

std::optional<GridEntityPropertyType> PropertyTypeFromName(SharedText name) {
    const auto& types = PropertyNames::Get().types;
    const auto found = types.find(name);
    return found == types.end() ? std::nullopt : std::optional(found->second);
}

// Goes through the shortest decimal text of the float, so that 0.1f becomes the double 0.1. A
// direct cast would give 0.10000000149011612 and show those digits in ToString.
PropertyValue::PropertyValue(float value) : variant(ParseNumber<double>(fmt::format("{}", value), "a number")) {}

std::string PropertyValue::ToString() const {
    return std::visit(
        []<class Given>(const Given& given) -> std::string {
            // A value that is not present gives empty text. Flags need their own branch because
            // fmt would write them in lower case.
            if constexpr (std::is_same_v<Given, std::monostate>) return {};
            else if constexpr (std::is_same_v<Given, bool>) return given ? "True" : "False";
            else if constexpr (std::is_same_v<Given, Direction>) return std::string(engine::EnumName(given));
            else return fmt::format("{}", given);
        },
        static_cast<const variant&>(*this));
}

PropertyValue GridEntityPropertyModel::RawGet(GridEntityPropertyType type, NumericID id) const {
    PropertyValue value;
    const IPropertyTracker* tracker = GetRawTracker(type);
    // TryRawGet may have filled in the type's default, so on failure a fresh value is returned to
    // keep "no value" apart from 0 or false.
    return tracker && tracker->TryRawGet(id, value) ? value : PropertyValue();
}

// The tracker is checked first because WritableTracker dereferences it. If the conversion throws,
// the entity keeps its former value.
void GridEntityPropertyModel::RawSet(SharedText name, NumericID id, const PropertyValue& value) {
    const auto type = PropertyTypeFromName(name);
    if (type && GetRawTracker(*type)) WritableTracker(*type).RawSet(id, value);
}

// Looking for the entry first avoids cloning a shared tracker when there is nothing to remove; it
// also covers properties without a tracker.
void GridEntityPropertyModel::Unset(GridEntityPropertyType type, NumericID id) {
    if (HasEntry(type, id)) WritableTracker(type).Unset(id);
}

void GridEntityPropertyModel::UnsetAll(NumericID id) {
    for (const GridEntityPropertyType type : m_registered) Unset(type, id);
}

void GridEntityPropertyModel::CopyValue(GridEntityPropertyType type, NumericID from, NumericID to,
                                        const GridEntityPropertyModel& source) {
    const IPropertyTracker* tracker = source.GetRawTracker(type);
    // The source tracker stays alive even if WritableTracker replaces the same tracker in this
    // model, since it does so only while another holder has a reference.
    if (tracker && GetRawTracker(type)) WritableTracker(type).CopyValueFromTracker(from, to, *tracker);
}

// The type must have a tracker. With two models sharing one, the count is 2; the writer gets a
// clone and the other model keeps the old tracker unchanged. Fetch the reference anew for each
// write, because a model copied in between would share the tracker again.
IPropertyTracker& GridEntityPropertyModel::WritableTracker(GridEntityPropertyType type) {
    auto& tracker = m_trackers[Position(type)];
    if (tracker->use_count() > 1) tracker = tracker->Clone();
    return *tracker;
}

// The order of these calls is the order of RegisteredTypes, which differs from that of the enum.
// The type given here decides how RawSet converts the property's values.
void GridEntityPropertyDefs::RegisterProperties(GridEntityPropertyModel& model) {
    using enum GridEntityPropertyType;
    model.RegisterTracker<bool>(Activated);
    // The using enum makes plain Direction the property here, so the value type has to be written
    // Grid::Direction.
    model.RegisterTracker<Grid::Direction>(Direction);
    model.RegisterTracker<Grid::Direction>(DirectionBegin);
    model.RegisterTracker<Grid::Direction>(DirectionEnd);
    model.RegisterTracker<bool>(EntityContainer);
    model.RegisterTracker<std::int32_t>(Health);
    model.RegisterTracker<std::int32_t>(Charge);
    model.RegisterTracker<bool>(HideEntityView);
    model.RegisterTracker<SharedText>(MatchCategory);
    model.RegisterTracker<std::int32_t>(Width);
    model.RegisterTracker<std::int32_t>(Height);
    model.RegisterTracker<SharedText>(SpawnerConfigurationSet);
    model.RegisterTracker<std::int32_t>(Variation);
    model.RegisterTracker<SharedText>(CustomType);
    model.RegisterTracker<float>(PositionOffsetX);
    model.RegisterTracker<float>(PositionOffsetY);
    model.RegisterTracker<std::int32_t>(ConveyorID);
    model.RegisterTracker<std::int32_t>(ConveyorOrder);
    model.RegisterTracker<bool>(ChargeRequiresMatchOfMyColour);
    model.RegisterTracker<std::int32_t>(MaxCharge);
    model.RegisterTracker<SharedText>(CreatedEntityTemplateID);
    model.RegisterTracker<std::int32_t>(GroupID);
    model.RegisterTracker<std::int32_t>(GroupOrder);
    model.RegisterTracker<SharedText>(Marked);
}

}  // namespace Velmora::Grid
