#pragma once

#include "match3/editor/amounts_panel.h"
#include "match3/editor/goals.h"

namespace Velmora::LevelEditor {

// The goals of the level, or those that lead from the shown board to the next one.
class GoalsPanel : public AmountsPanel {
public:
    // For what is chosen in the palette.
    void AddGoal();

protected:
    void Refresh() override;
    std::vector<Row> Rows() override;
    void Change(std::size_t index, int difference) override;
    void Remove(std::size_t index) override;
    void Include(std::size_t index) override;

private:
    std::vector<Grid::RawObjective>& List();
    int CountToBeginWith(const Grid::RawObjective& goal);

    bool m_isOfBoard = false;
    engine::Inject<Grid::EditorGridRuleContainer> m_rules;
    DESCRIBE(GoalsPanel, (AmountsPanel), m_isOfBoard, AddGoal)
};

}  // namespace Velmora::LevelEditor
