/*
 * Shows and edits one list of goals, which List picks anew at each use: the level's, or those of
 * the current board. Rows follow the order of that list, so the index that Change, Remove and
 * Include get is a place in it. Edits go straight into the level and end with
 * HandleLevelDataChanged; a refused one only tells why.
 */
#include "match3/editor/goals_panel.h"

#include <algorithm>

namespace Velmora::LevelEditor {

REGISTER_COMPONENT(GoalsPanel);

std::vector<Grid::RawObjective>& GoalsPanel::List() {
    LevelData& level = m_editor->Level();
    return m_isOfBoard ? level.CurrentGrid().Settings.transitionObjectives : level.Objectives;
}

void GoalsPanel::Refresh() {
    AmountsPanel::Refresh();
    const LevelData& level = m_editor->Level();
    // These goals lead to the next board, so the last one hides the panel: of three boards, index
    // 2 fails because 2 + 1 is not below 3.
    if (m_isOfBoard) GetObject().SetActive(level.CurrentGridIndex() + 1 < level.GridCount());
}

std::vector<AmountsPanel::Row> GoalsPanel::Rows() {
    std::vector<Row> rows;
    for (const Grid::RawObjective& goal : List()) {
        const std::size_t things = Goals::ThingsOf(goal).size();
        // One picture stands for the whole goal; a goal with three things adds "+2".
        rows.push_back({Goals::PictureOf(goal), things > 1 ? fmt::format("+{}", things - 1) : "",
                        std::to_string(Goals::CountOf(goal))});
    }
    return rows;
}

void GoalsPanel::Change(std::size_t index, int difference) {
    Grid::RawObjective& goal = List()[index];
    // A count of 3 changed by -5 becomes 1, not -2; only Remove takes a goal away.
    Goals::SetCount(goal, std::max(1, Goals::CountOf(goal) + difference));
    m_editor->HandleLevelDataChanged();
}

void GoalsPanel::Remove(std::size_t index) {
    List().erase(List().begin() + static_cast<std::ptrdiff_t>(index));
    m_editor->HandleLevelDataChanged();
}

void GoalsPanel::Include(std::size_t index) {
    const EntityLibraryData::Entity* entry = m_editor->Palette().Entry;
    if (!entry) return m_editor->Tell("Choose on the left what shall count as well.");
    if (!Goals::Include(List()[index], *entry))
        return m_editor->Tell(fmt::format("\"{}\" needs a goal of its own.", entry->name));
    m_editor->HandleLevelDataChanged();
}

// What the boards hold. Of what never ends, a fair number.
int GoalsPanel::CountToBeginWith(const Grid::RawObjective& goal) {
    constexpr int k_ofWhatNeverEnds = 10;
    const LevelData& level = m_editor->Level();
    // A board's own goal is measured by that board alone, the same way FindGoalOutOfReach does it
    // later.
    const std::span<const GridData> boards =
        m_isOfBoard ? std::span(&level.CurrentGrid(), 1) : std::span(level.Grids());
    // The 10 is for endless supply only. A supply of 0 becomes 1, so a goal can be added before
    // its things are placed.
    return std::max(1, Goals::SupplyOf(goal, boards, *m_rules).value_or(k_ofWhatNeverEnds));
}

void GoalsPanel::AddGoal() {
    const EntityLibraryData::Entity* entry = m_editor->Palette().Entry;
    if (!entry) return m_editor->Tell("Choose on the left what the player shall go for.");
    // The count is 0 for now because the comparison below sets 0 on a copy of each listed goal. So
    // the same goal with a count of 12 is still recognised; the real count is set after that.
    Grid::RawObjective goal = Goals::Create(*entry, 0);
    if (!Goals::PictureOf(goal)) return m_editor->Tell(fmt::format("Levels can't ask for \"{}\".", entry->name));
    const bool isKnown = std::ranges::any_of(List(), [&goal](Grid::RawObjective other) {
        Goals::SetCount(other, 0);
        return other.type == goal.type && other.data == goal.data;
    });
    if (isKnown) return m_editor->Tell("It stands in the list already.");
    Goals::SetCount(goal, CountToBeginWith(goal));
    List().push_back(std::move(goal));
    m_editor->HandleLevelDataChanged();
}

}  // namespace Velmora::LevelEditor
