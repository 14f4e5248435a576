/*
 * Edits conveyor belts on the grid so that their sections, order numbers and directions keep
 * fitting together. Painting a tile extends a section or begins one, while erasing in the middle
 * or putting a mark there splits it in two. Changes that split or shorten a belt end in Refresh,
 * which numbers the cells from 0 without gaps and then sets the directions at the ends of the
 * sections. The state is kept in the grid's entities and their properties, so belts, orders and
 * marks are looked up anew for each step.
 */
#include "match3/editor/conveyor_editor.h"

#include <algorithm>

#include "match3/editor/level_files.h"

namespace Velmora::LevelEditor {

using Grid::Direction;
using Grid::GridEntity;
using Grid::GridEntityPropertyType;
using Grid::GridEntityPtr;
using Grid::GridEntityRuleID;
using Grid::GridIndex;

namespace {

constexpr const char* k_section = "ConveyorTile";
constexpr const char* k_blocker = "ConveyorBlocker";

// In a section of one cell, that cell is both ends.
bool IsEnd(const GridEntity& section, GridIndex cell) {
    return cell == section.GridIndices().front() || cell == section.GridIndices().back();
}

}  // namespace

ConveyorEditor::ConveyorEditor(GridEditor& grid) : m_grid(grid) {
    // Erasing in the grid comes through here, so that a belt is mended and doesn't just lose a
    // cell. The hook captures this and needs the editor to be alive when it is called.
    m_grid.CutBelt = [this](const GridEntity& entity, GridIndex cell) { return Cut(entity, cell); };
}

std::optional<int> ConveyorEditor::BeltOf(const Pattern& pattern) {
    for (const auto& property : pattern.properties) {
        if (property.name != Grid::PropertyName(GridEntityPropertyType::ConveyorID)) continue;
        if (const auto* belt = std::get_if<std::int64_t>(&property.value)) return static_cast<int>(*belt);
    }
    return std::nullopt;
}

const GridEntity* ConveyorEditor::SectionAt(GridIndex cell) { return m_grid.FindAt(cell, k_section); }

std::optional<int> ConveyorEditor::BeltAt(GridIndex cell) {
    const GridEntity* section = SectionAt(cell);
    if (!section) return std::nullopt;
    return m_grid.Model().TryGetProperty<std::int32_t>(GridEntityPropertyType::ConveyorID, section->ID());
}

// Blockers and openings carry the same ConveyorID, so the template has to be compared too.
ConveyorEditor::Sections ConveyorEditor::SectionsOf(int belt) {
    Sections sections;
    for (const GridEntity* entity : m_grid.Model().GridEntities()) {
        const auto own = m_grid.Model().TryGetProperty<std::int32_t>(GridEntityPropertyType::ConveyorID, entity->ID());
        if (entity->GridEntityTemplateID() == k_section && own == belt) sections.push_back(entity);
    }
    return sections;
}

const GridEntity* ConveyorEditor::OrderEntityAt(GridIndex cell) {
    for (const GridEntity* entity : m_grid.Model().EntitiesAt(cell)) {
        if (m_grid.HasRule(*entity, GridEntityRuleID::ConveyorBlocker) ||
            m_grid.HasRule(*entity, GridEntityRuleID::ConveyorOpening))
            return entity;
    }
    return nullptr;
}

const GridEntity* ConveyorEditor::MarkAt(GridIndex cell) {
    for (const GridEntity* entity : m_grid.Model().EntitiesAt(cell)) {
        if (m_grid.HasRule(*entity, GridEntityRuleID::ConveyorEntrance) ||
            m_grid.HasRule(*entity, GridEntityRuleID::ConveyorExit))
            return entity;
    }
    return nullptr;
}

// Gives -1 where no order is found, which lies below the first real order, 0.
int ConveyorEditor::OrderAt(GridIndex cell) {
    const GridEntity* entity = OrderEntityAt(cell);
    const auto order =
        entity ? m_grid.Model().TryGetProperty<std::int32_t>(GridEntityPropertyType::ConveyorOrder, entity->ID())
               : std::nullopt;
    return order.value_or(-1);
}

// One more than the highest order on the belt: after 0, 1 and 2 comes 3, and a belt without cells
// starts with 0.
int ConveyorEditor::NextOrder(int belt) {
    int order = -1;
    for (const GridEntity* section : SectionsOf(belt)) {
        for (const GridIndex cell : section->GridIndices()) order = std::max(order, OrderAt(cell));
    }
    return order + 1;
}

// Two things must hold: the section's last cell lies beside the new one, and the section has the
// belt's latest cell, without a mark on it. For order 5 that is the cell with order 4. A marked
// cell closes its section, so the belt goes on in a new one behind it.
const GridEntity* ConveyorEditor::FindSectionToExtend(GridIndex cell, int belt, int order) {
    for (const GridEntity* section : SectionsOf(belt)) {
        const auto cells = section->GridIndices();
        if (!m_grid.Layout().IsAdjacentGridIndex(cells.back(), cell)) continue;
        if (std::any_of(cells.begin(), cells.end(),
                        [&](GridIndex own) { return OrderAt(own) == order - 1 && !MarkAt(own); }))
            return section;
    }
    return nullptr;
}

// A new section gets its ConveyorID from the pattern alone, while belt goes to the blocker, so
// both must name the same belt. A cell that already has a belt is left as it is.
void ConveyorEditor::AddTile(const Pattern& pattern, GridIndex cell, int belt) {
    if (BeltAt(cell)) return;
    // Taken before the new cell joins the belt; FindSectionToExtend looks for the cell just before
    // this number.
    const int order = NextOrder(belt);
    for (const GridEntityPtr& entity : m_grid.EntitiesAt(cell)) {
        if (!m_grid.HasRule(*entity, GridEntityRuleID::IsBoardTile)) m_grid.Erase(*entity, cell);
    }
    const GridEntity* section = FindSectionToExtend(cell, belt, order);
    if (section) m_grid.Spread(section->ID(), cell);
    else section = &m_grid.Add(GridEditor::MovedTo(pattern, cell));
    PutOrderEntity({{cell}, k_blocker, {}}, cell, belt, order);
    RefreshDirections(*section);
}

// Keeps to one blocker or opening for a cell by removing the old one first. The old entity holds
// the order, so callers read it beforehand, as they do by passing OrderAt(cell).
void ConveyorEditor::PutOrderEntity(const Pattern& pattern, GridIndex cell, int belt, int order) {
    if (const GridEntity* before = OrderEntityAt(cell)) m_grid.RemoveEntity(before->ID());
    const GridEntity& entity = m_grid.Add(GridEditor::MovedTo(pattern, cell));
    m_grid.Set<std::int32_t>(entity.ID(), GridEntityPropertyType::ConveyorID, belt);
    m_grid.Set<std::int32_t>(entity.ID(), GridEntityPropertyType::ConveyorOrder, order);
}

// The opening takes the blocker's place and its order, so the numbering of the belt doesn't
// change. An opening of the same template is left alone.
void ConveyorEditor::AddOpening(const Pattern& pattern, GridIndex cell) {
    const auto belt = BeltAt(cell);
    const GridEntity* before = OrderEntityAt(cell);
    if (!belt || !before || before->GridEntityTemplateID() == pattern.id) return;
    PutOrderEntity(pattern, cell, *belt, OrderAt(cell));
}

// True means that the erasing is dealt with here, false that the grid goes on with it. Without a
// belt in the cell, it is the grid's business.
bool ConveyorEditor::Cut(const GridEntity& entity, GridIndex cell) {
    if (!BeltAt(cell)) return false;
    const auto is = [&](GridEntityRuleID rule) { return m_grid.HasRule(entity, rule); };
    // Belts need floor, which goes afterwards.
    if (is(GridEntityRuleID::IsBoardTile)) return RemoveTile(cell), false;
    if (entity.GridEntityTemplateID() == k_section) RemoveTile(cell);
    else if (is(GridEntityRuleID::ConveyorOpening)) RemoveOpening(cell);
    else if (is(GridEntityRuleID::ConveyorEntrance) || is(GridEntityRuleID::ConveyorExit)) RemoveMark(cell);
    else return is(GridEntityRuleID::ConveyorBlocker);  // stays: a belt has one on each cell
    return true;
}

// A belt cell can't be without an order entity, so a blocker with the same order replaces the
// opening.
void ConveyorEditor::RemoveOpening(GridIndex cell) {
    const auto belt = BeltAt(cell);
    const GridEntity* opening = OrderEntityAt(cell);
    if (!belt || !opening || !m_grid.HasRule(*opening, GridEntityRuleID::ConveyorOpening)) return;
    PutOrderEntity({{cell}, k_blocker, {}}, cell, *belt, OrderAt(cell));
}

void ConveyorEditor::AddMark(const Pattern& pattern, GridIndex cell) {
    const auto belt = BeltAt(cell);
    if (!belt) return;
    // A cell has one mark at most, so a new entrance also replaces an exit.
    if (const GridEntity* before = MarkAt(cell)) m_grid.RemoveEntity(before->ID());
    m_grid.Add(GridEditor::MovedTo(pattern, cell));
    const GridEntity& section = *SectionAt(cell);
    // The section already begins or ends here, so there is nothing to split; the directions still
    // have to follow the new mark.
    if (IsEnd(section, cell)) return Refresh(*belt);
    const auto cells = section.GridIndices();
    const auto position = static_cast<std::size_t>(std::find(cells.begin(), cells.end(), cell) - cells.begin());
    // An exit is the last cell of the first part, an entrance the first cell of the second one.
    Split(section, m_grid.HasRule(pattern.id, GridEntityRuleID::ConveyorExit) ? position + 1 : position);
    Refresh(*belt);
}

// Walks in the direction of steps until a number is free. With belts 1, 2 and 4, a step of 1 turns
// belt 1 into 3. A step of -1 leaves belt 2 as it is, since 1 is taken and numbers start at 1.
void ConveyorEditor::Renumber(int belt, int steps) {
    int number = belt + steps;
    while (number > 0 && !SectionsOf(number).empty()) number += steps;
    if (number < 1) return;
    // Goes through the entities and not just the sections, because blockers and openings have to
    // move to the new number with them.
    for (const GridEntity* entity : m_grid.Model().GridEntities()) {
        const auto own = m_grid.Model().TryGetProperty<std::int32_t>(GridEntityPropertyType::ConveyorID, entity->ID());
        if (own == belt) m_grid.Set<std::int32_t>(entity->ID(), GridEntityPropertyType::ConveyorID, number);
    }
}

void ConveyorEditor::RefreshAt(GridIndex cell) {
    if (const auto belt = BeltAt(cell)) Refresh(*belt);
}

void ConveyorEditor::RemoveMark(GridIndex cell) {
    const auto belt = BeltAt(cell);
    const GridEntity* mark = MarkAt(cell);
    if (!belt || !mark) return;
    m_grid.RemoveEntity(mark->ID());
    Refresh(*belt);
}

void ConveyorEditor::RemoveTile(GridIndex cell) {
    const GridEntity* section = SectionAt(cell);
    if (!section) return;
    // Read now, because the cell no longer tells its belt once it has been taken out of the
    // section.
    const auto belt = BeltAt(cell);
    if (!IsEnd(*section, cell)) {
        const auto cells = section->GridIndices();
        // The cell becomes the first one of the second part, so that it can be taken from an end.
        // From A B C D E without C, the sections A B and D E are left.
        Split(*section, static_cast<std::size_t>(std::find(cells.begin(), cells.end(), cell) - cells.begin()));
        // Split has removed the old section, so the one that now holds the cell must be looked up.
        section = SectionAt(cell);
    }
    m_grid.TakeCell(section->ID(), cell);
    if (const GridEntity* order = OrderEntityAt(cell)) m_grid.RemoveEntity(order->ID());
    if (const GridEntity* mark = MarkAt(cell)) m_grid.RemoveEntity(mark->ID());
    // Closes the gap in the numbers: 0, 1, 3, 4 become 0, 1, 2, 3.
    if (belt) Refresh(*belt);
}

// The first part gets the cells before position, the second one the rest, and both keep the
// properties of the whole, its ConveyorID among them. The position must lie between 1 and the
// number of cells less one, or a part would be empty. The old section is gone afterwards.
void ConveyorEditor::Split(const GridEntity& section, std::size_t position) {
    const GridEntityPtr whole = &section;
    Pattern first = DescribeEntity(section, m_grid.Model());
    Pattern second = first;
    const auto border = static_cast<std::ptrdiff_t>(position);
    first.gridIndices.erase(first.gridIndices.begin() + border, first.gridIndices.end());
    second.gridIndices.erase(second.gridIndices.begin(), second.gridIndices.begin() + border);
    m_grid.RemoveEntity(whole->ID());
    m_grid.Add(first);
    m_grid.Add(second);
}

void ConveyorEditor::Refresh(int belt) {
    std::vector<GridIndex> cells;
    const Sections sections = SectionsOf(belt);
    for (const GridEntity* section : sections)
        cells.insert(cells.end(), section->GridIndices().begin(), section->GridIndices().end());
    // Sorting is finished before any order is written, since it reads the very numbers that the
    // loop below replaces. Cells with equal orders stay in the sequence of their sections.
    std::stable_sort(cells.begin(), cells.end(), [this](GridIndex a, GridIndex b) { return OrderAt(a) < OrderAt(b); });
    std::int32_t order = 0;
    for (const GridIndex cell : cells) {
        if (const GridEntity* entity = OrderEntityAt(cell))
            m_grid.Set(entity->ID(), GridEntityPropertyType::ConveyorOrder, order);
        ++order;
    }
    for (const GridEntity* section : sections) RefreshDirections(*section);
}

// A mark on an end cell gives its own direction. Without one, the beginning points from the first
// cell to the second, and the end from the last but one to the last. A single cell without a mark
// points down.
void ConveyorEditor::RefreshDirections(const GridEntity& section) {
    const auto cells = section.GridIndices();
    const auto fixedDirection = [this](GridIndex cell) {
        const GridEntity* mark = MarkAt(cell);
        return mark ? m_grid.Model().TryGetProperty<Direction>(GridEntityPropertyType::Direction, mark->ID())
                    : std::nullopt;
    };
    const auto fixedBegin = fixedDirection(cells.front()), fixedEnd = fixedDirection(cells.back());
    Direction begin = fixedBegin.value_or(Direction::Down), end = fixedEnd.value_or(Direction::Down);
    const Grid::IGridLayout& layout = m_grid.Layout();
    if (cells.size() > 1) {
        if (!fixedBegin) begin = layout.GetDirectionOfGridIndex(cells[0], cells[1]);
        if (!fixedEnd) end = layout.GetDirectionOfGridIndex(cells[cells.size() - 2], cells.back());
    }
    // Two cells are always neighbours, so a ring needs at least three. In a ring without marks,
    // both ends take the way from the last cell to the first, which closes it.
    const bool loops = cells.size() > 2 && layout.IsAdjacentGridIndex(cells.front(), cells.back());
    if (loops && (!fixedBegin || !fixedEnd)) begin = end = layout.GetDirectionOfGridIndex(cells.back(), cells.front());
    m_grid.Set(section.ID(), GridEntityPropertyType::DirectionBegin, begin);
    m_grid.Set(section.ID(), GridEntityPropertyType::DirectionEnd, end);
}

}  // namespace Velmora::LevelEditor
