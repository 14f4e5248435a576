/*
 * Edits the default distribution set of the current board: what can fall in and with which weight.
 * The rows, the changes and the additions all reach the set through List, so they work directly on
 * the level data. Each successful edit reports to the editor that the level has changed; refusals
 * only tell the designer why.
 */
#include "match3/editor/falling_panel.h"

#include <algorithm>

namespace Velmora::LevelEditor {

REGISTER_COMPONENT(FallingPanel);

// Boards may have several sets; the one that new boards and their first pieces are drawn from is shown.
FallingPanel::Items& FallingPanel::List() {
    // A board without its default set gets an empty one here, so even listing the rows can add a
    // set to the level.
    Grid::GridLoader::RawGridData& board = m_editor->Level().CurrentGrid().Settings;
    const auto set = std::ranges::find(board.distributionSets, board.defaultDistributionSet,
                                       &Grid::GridLoader::RawGridEntityDistributionSetModel::id);
    if (set != board.distributionSets.end()) return set->items;
    return board.distributionSets.emplace_back(board.defaultDistributionSet).items;
}

std::vector<AmountsPanel::Row> FallingPanel::Rows() {
    std::vector<Row> rows;
    for (const auto& item : List()) {
        // Only the first entity of an item is shown. If the library has no entry for it, the row
        // has no picture and shows the template's ID.
        const Pattern piece = item.entities.empty() ? Pattern{} : item.entities.front();
        const EntityLibraryData::Entity* entry = m_editor->Library().FindLike(piece);
        rows.push_back({entry ? m_editor->PictureOf(*entry) : nullptr, entry ? entry->name : piece.id.ToString(),
                        std::to_string(item.probability)});
    }
    return rows;
}

void FallingPanel::Change(std::size_t index, int difference) {
    std::int32_t& probability = List()[index].probability;
    // The weight stops at 1: 3 changed by -10 gives 1. Taking a piece out altogether is left to
    // Remove.
    probability = std::max(1, probability + difference);
    m_editor->HandleLevelDataChanged();
}

void FallingPanel::Remove(std::size_t index) {
    if (List().size() < 2) return m_editor->Tell("Something has to fall in.");
    List().erase(List().begin() + static_cast<std::ptrdiff_t>(index));
    m_editor->HandleLevelDataChanged();
}

void FallingPanel::AddPiece() {
    constexpr int k_probability = 10;
    const EntityLibraryData::Entity* entry = m_editor->Palette().Entry;
    if (!entry) return m_editor->Tell("Choose on the left what shall fall in.");
    // The piece gets no cells, since it has no fixed place on the board.
    Pattern piece{{}, entry->id, entry->properties};
    const bool isDrawnByLot = std::ranges::any_of(
        piece.properties, [](const auto& property) { return property.value.ToString() == "Random"; });
    if (isDrawnByLot || !m_rules->DoesGridEntityTemplateHaveRule(piece.id, Grid::GridEntityRuleID::FallsWithGravity))
        return m_editor->Tell(fmt::format("\"{}\" can't fall in.", entry->name));
    // Only items with this single piece count as known. A piece within a larger item can still be
    // added alone, and the properties must match in order as well.
    const bool isKnown = std::ranges::any_of(List(), [&piece](const auto& item) {
        return item.entities.size() == 1 && item.entities.front().id == piece.id &&
               item.entities.front().properties == piece.properties;
    });
    if (isKnown) return m_editor->Tell("It stands in the list already.");
    auto& item = List().emplace_back();
    item.entities.push_back(std::move(piece));
    item.probability = k_probability;
    m_editor->HandleLevelDataChanged();
}

}  // namespace Velmora::LevelEditor
