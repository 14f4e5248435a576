#pragma once

#include "match3/editor/amounts_panel.h"

namespace Velmora::LevelEditor {

// Which pieces fall into the shown board, and how often each of them beside the others.
class FallingPanel : public AmountsPanel {
public:
    // What is chosen in the palette.
    void AddPiece();

protected:
    std::vector<Row> Rows() override;
    void Change(std::size_t index, int difference) override;
    void Remove(std::size_t index) override;

private:
    using Items = std::vector<Grid::GridLoader::RawGridEntityDistributionItemModel>;
    Items& List();

    engine::Inject<Grid::EditorGridRuleContainer> m_rules;
    DESCRIBE(FallingPanel, (AmountsPanel), AddPiece)
};

}  // namespace Velmora::LevelEditor
