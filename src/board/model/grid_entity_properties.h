#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include <boost/smart_ptr/intrusive_ptr.hpp>
#include <boost/smart_ptr/intrusive_ref_counter.hpp>

#include "board/model/direction.h"
#include "board/model/shared_text.h"
#include "board/model/slot_map.h"
#include "core/utils/numeric_id.h"

namespace Velmora::Grid {

// Whatever varies from entity to entity, by the names that level files use.
enum class GridEntityPropertyType : std::int32_t {
    Activated,
    Charge,
    CustomType,
    Direction,
    DirectionBegin,
    DirectionEnd,
    EntityContainer,
    Health,
    Height,
    HideEntityView,
    ConveyorID,
    ConveyorOrder,
    MatchCategory,
    MaxCharge,
    SpawnerConfigurationSet,
    Width,
    Variation,
    PositionOffsetX,
    PositionOffsetY,
    ChargeRequiresMatchOfMyColour,
    CreatedEntityTemplateID,
    GroupID,
    GroupOrder,
    Marked,
};
DESCRIBE_ENUM(GridEntityPropertyType, Activated, Charge, CustomType, Direction, DirectionBegin, DirectionEnd,
              EntityContainer, Health, Height, HideEntityView, ConveyorID, ConveyorOrder, MatchCategory, MaxCharge,
              SpawnerConfigurationSet, Width, Variation, PositionOffsetX, PositionOffsetY,
              ChargeRequiresMatchOfMyColour, CreatedEntityTemplateID, GroupID, GroupOrder, Marked)
inline constexpr std::size_t k_propertyTypeCount = 24;

SharedText PropertyName(GridEntityPropertyType type);
std::optional<GridEntityPropertyType> PropertyTypeFromName(SharedText name);

// A property's value of whatever type, as data files give it.
class PropertyValue : public std::variant<std::monostate, bool, std::int64_t, double, Direction, std::string> {
public:
    using variant::variant;
    PropertyValue(std::int32_t value) : variant(std::int64_t{value}) {}
    PropertyValue(float value);
    PropertyValue(SharedText value) : variant(value.ToString()) {}
    PropertyValue(const char* value) : variant(std::string(value)) {}

    bool IsPresent() const { return index() != 0; }
    // "True", "12", "2.5", "DownLeft"; the text itself.
    std::string ToString() const;
};

// One property of a description: its name and its value as text.
struct GridEntityPropertyData {
    SharedText type;
    SharedText stringValue;

    GridEntityPropertyData() = default;
    GridEntityPropertyData(SharedText name, const PropertyValue& value) : type(name), stringValue(value.ToString()) {}
    GridEntityPropertyData(GridEntityPropertyType name, const PropertyValue& value)
        : GridEntityPropertyData(PropertyName(name), value) {}
    SharedText Type() const { return type; }
    SharedText Value() const { return stringValue; }
    bool operator==(const GridEntityPropertyData&) const = default;

    DESCRIBE(GridEntityPropertyData, (), type, stringValue)
};

}  // namespace Velmora::Grid

namespace Velmora {

// The values of one property, whatever their type.
class IPropertyTracker : public boost::intrusive_ref_counter<IPropertyTracker> {
public:
    using PropertyValue = Grid::PropertyValue;

    virtual ~IPropertyTracker() = default;
    // True also when neither has a value.
    virtual bool AreValuesEqual(NumericID lhs, NumericID rhs) const = 0;
    virtual void CopyValueFromTracker(NumericID from, NumericID to, const IPropertyTracker& source) = 0;
    // Throws when the value can't be turned into one of the tracker's type.
    virtual void RawSet(NumericID id, const PropertyValue& value) = 0;
    virtual bool HasEntry(NumericID id) const = 0;
    // Gives out the type's default when there is no value.
    virtual bool TryRawGet(NumericID id, PropertyValue& value) const = 0;
    virtual void Unset(NumericID id) = 0;
    virtual boost::intrusive_ptr<IPropertyTracker> Clone() const = 0;
    virtual const char* TypeName() const = 0;
};

// The values of one property by entity, walked in slot order. T is bool, std::int32_t, Direction, SharedText or float.
template <class T>
class PropertyTracker final : public IPropertyTracker {
public:
    const Grid::SlotMap<NumericID, T>& Entries() const { return m_entries; }

    const T* Find(NumericID id) const { return m_entries.Find(id); }
    T Get(NumericID id) const {
        const T* value = m_entries.Find(id);
        return value ? *value : T{};
    }
    void Set(NumericID id, T value) { m_entries.Set(id, value); }

    bool AreValuesEqual(NumericID lhs, NumericID rhs) const override;
    void CopyValueFromTracker(NumericID from, NumericID to, const IPropertyTracker& source) override;
    void RawSet(NumericID id, const PropertyValue& value) override { Set(id, ConvertValueToTrackerType(value)); }
    bool HasEntry(NumericID id) const override { return m_entries.Contains(id); }
    bool TryRawGet(NumericID id, PropertyValue& value) const override;
    void Unset(NumericID id) override { m_entries.Remove(id); }
    boost::intrusive_ptr<IPropertyTracker> Clone() const override { return new PropertyTracker(*this); }
    const char* TypeName() const override;

    static T ConvertValueToTrackerType(const PropertyValue& value);

private:
    Grid::SlotMap<NumericID, T> m_entries;
};
extern template class PropertyTracker<bool>;
extern template class PropertyTracker<std::int32_t>;
extern template class PropertyTracker<Grid::Direction>;
extern template class PropertyTracker<Grid::SharedText>;
extern template class PropertyTracker<float>;

}  // namespace Velmora

namespace Velmora::Grid {

// Every property value of a board's entities, one tracker for each property. Copies share their trackers until one of
// them writes, since a step of the board changes few properties.
class GridEntityPropertyModel {
public:
    // Nothing happens when the property has a tracker already.
    template <class T>
    void RegisterTracker(GridEntityPropertyType type) {
        if (m_trackers[Position(type)]) return;
        m_trackers[Position(type)] = new PropertyTracker<T>;
        m_registered.push_back(type);
    }
    // The properties that have trackers, in the order in which an entity's properties are listed.
    std::span<const GridEntityPropertyType> RegisteredTypes() const { return m_registered; }

    // None also when the property's values are of another type.
    template <class T>
    const PropertyTracker<T>* GetTracker(GridEntityPropertyType type) const {
        return dynamic_cast<const PropertyTracker<T>*>(m_trackers[Position(type)].get());
    }
    const IPropertyTracker* GetRawTracker(GridEntityPropertyType type) const {
        return m_trackers[Position(type)].get();
    }

    bool HasEntry(GridEntityPropertyType type, NumericID id) const {
        const IPropertyTracker* tracker = GetRawTracker(type);
        return tracker && tracker->HasEntry(id);
    }
    template <class T>
    std::optional<T> TryGet(GridEntityPropertyType type, NumericID id) const {
        const PropertyTracker<T>* tracker = GetTracker<T>(type);
        const T* value = tracker ? tracker->Find(id) : nullptr;
        return value ? std::optional<T>(*value) : std::nullopt;
    }
    // The type's default (false, 0, Right, the empty text) when the entity has no value.
    template <class T>
    T Get(GridEntityPropertyType type, NumericID id) const {
        return TryGet<T>(type, id).value_or(T{});
    }
    // Not present when the entity has no value.
    PropertyValue RawGet(GridEntityPropertyType type, NumericID id) const;

    template <class T>
    void Set(GridEntityPropertyType type, NumericID id, T value) {
        if (GetTracker<T>(type)) static_cast<PropertyTracker<T>&>(WritableTracker(type)).Set(id, value);
    }
    // By the name and the value that data gives; names without a tracker are passed over. Throws when the value does
    // not fit.
    void RawSet(SharedText name, NumericID id, const PropertyValue& value);
    void Unset(GridEntityPropertyType type, NumericID id);
    void UnsetAll(NumericID id);
    void CopyValue(GridEntityPropertyType type, NumericID from, NumericID to, const GridEntityPropertyModel& source);

private:
    static std::size_t Position(GridEntityPropertyType type) { return static_cast<std::size_t>(type); }
    IPropertyTracker& WritableTracker(GridEntityPropertyType type);

    std::array<boost::intrusive_ptr<IPropertyTracker>, k_propertyTypeCount> m_trackers;
    std::vector<GridEntityPropertyType> m_registered;
};

namespace GridEntityPropertyDefs {
// Registers the trackers of all properties.
void RegisterProperties(GridEntityPropertyModel& model);
}  // namespace GridEntityPropertyDefs

}  // namespace Velmora::Grid
