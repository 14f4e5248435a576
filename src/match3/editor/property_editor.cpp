/*
 * Reads the properties of a thing on the grid as text and steps them up or down. Reading goes
 * through a table of known properties and leaves out what is absent or fixed. Changing notes the
 * values of the given things first, then steps them one by one, writing to the grid or handing
 * belts and covering groups to their own editors. IsFixed stands before both, so what isn't
 * offered can't be changed either.
 */
#include "match3/editor/property_editor.h"

#include <algorithm>
#include <array>

namespace Velmora::LevelEditor {

using Grid::Direction;
using Grid::GridEntity;
using Grid::GridEntityPropertyType;
using enum Grid::GridEntityPropertyType;

namespace {

// Numbers go up and down, the others through these values in a circle.
constexpr std::array k_directions{Direction::Right, Direction::Down, Direction::Left, Direction::Up};
const std::array<SharedText, 8> k_colours{"Red", "Blue", "Green", "Yellow", "Pink", "Purple", "Cyan", "Orange"};
const std::array<SharedText, 4> k_groups{"A", "B", "C", "D"};

template <class T, class Values>
T Next(const T& value, const Values& values, int steps) {
    const auto found = std::ranges::find(values, value);
    const int count = static_cast<int>(values.size());
    // A value that isn't in the list becomes the first one, whatever the steps.
    const int index = found == values.end() ? 0 : static_cast<int>(found - values.begin()) + steps;
    // The count is added because % keeps a minus sign: one step back from Right gives (-1 % 4 + 4)
    // % 4 = 3, which is Up. One step on from Up gives 4 % 4 = 0, Right again.
    return values[static_cast<std::size_t>((index % count + count) % count)];
}

// Belts find their way by themselves, covered ground follows what stands on it, and coins can't be hit.
bool IsFixed(const GridEntity& entity, GridEntityPropertyType type) {
    const SharedText thing = entity.GridEntityTemplateID();
    return (thing == "ConveyorTile" && type != ConveyorID) || thing == "CoveringBlockerTile" ||
           (thing == "ProtectedTile" && type == Health);
}

}  // namespace

std::vector<PropertyEditor::Property> PropertyEditor::PropertiesOf(NumericID id) {
    // The order here is the order of the result, and so of the rows that show it.
    static constexpr std::pair<GridEntityPropertyType, const char*> k_names[] = {
        {Health, "Health"},         {MatchCategory, "Colour"},
        {CustomType, "Group"},      {GroupID, "Group"},
        {ConveyorID, "Belt"},       {GridEntityPropertyType::Direction, "Direction"},
        {DirectionBegin, "Enters"}, {DirectionEnd, "Leaves"},
        {MaxCharge, "Full at"},     {ChargeRequiresMatchOfMyColour, "Own colour"}};
    std::vector<Property> properties;
    const GridEntity* entity = m_grid.Model().Get(id);
    if (!entity) return properties;
    for (const auto& [type, name] : k_names) {
        const Grid::PropertyValue value = m_grid.Model().PropertyModel().RawGet(type, id);
        if (value.IsPresent() && !IsFixed(*entity, type)) properties.push_back({type, name, value.ToString()});
    }
    return properties;
}

void PropertyEditor::Change(const std::vector<NumericID>& things, GridEntityPropertyType type, int steps) {
    const Grid::GridEntityPropertyModel& values = m_grid.Model().PropertyModel();
    // Noted before anything changes, so that the second loop can tell what an earlier step has
    // already moved along. With two cells of belt 2, the first call renumbers the belt, the second
    // cell no longer reads "2", and it is passed over.
    std::vector<std::pair<NumericID, std::string>> before;
    for (const NumericID id : things) {
        if (values.HasEntry(type, id) && !IsFixed(*m_grid.Model().Get(id), type))
            before.emplace_back(id, values.RawGet(type, id).ToString());
    }
    for (const auto& [id, value] : before) {
        // A belt changes as one, however many of its cells are picked out.
        if (values.RawGet(type, id).ToString() == value) Change(*m_grid.Model().Get(id), type, steps);
    }
}

void PropertyEditor::Change(const GridEntity& entity, GridEntityPropertyType type, int steps) {
    const Grid::GridEntityModel& model = m_grid.Model();
    const NumericID id = entity.ID();
    const auto step = [&](const auto& values) {
        m_grid.Set(id, type, Next(model.GetProperty<std::decay_t<decltype(values[0])>>(type, id), values, steps));
    };
    switch (type) {
        case MatchCategory: return step(k_colours);
        case CustomType: return step(k_groups);
        // Of two values, an odd number of steps takes the other and an even one stays.
        case ChargeRequiresMatchOfMyColour: return step(std::array{false, true});
        case GridEntityPropertyType::Direction:
        case DirectionBegin:
        // The belts are refreshed after the write, so that they meet the new direction.
        case DirectionEnd: step(k_directions); return m_conveyors.RefreshAt(entity.Origin());
        default: break;
    }
    const auto number = model.GetProperty<std::int32_t>(type, id);
    // A belt gets the bare difference. The other numbers stop at 1 here: 3 with -5 becomes 1, not
    // -2.
    if (type == ConveyorID) m_conveyors.Renumber(number, steps);
    else if (type == GroupID) m_coveringBlockers.MoveToGroup(entity, std::max(1, number + steps));
    else m_grid.Set(id, type, std::max(1, number + steps));
}

}  // namespace Velmora::LevelEditor
