#pragma once

#include <unordered_set>

#include "board/view/views/grid_entity_object_factory.h"
#include "board/view/views/grid_view.h"
#include "match3/editor/entity_library_data.h"
#include "match3/editor/level_data.h"

namespace Velmora::LevelEditor {

// What designers can set about the editor itself.
struct LevelEditorSettings {
    static constexpr const char* k_path = "Settings/LevelEditor";

    std::string levelFolder;  // from where the game was started
    // Looks that hold only here: things that players never see, and those that are drawn by lot.
    engine::OrderedMap<std::string, Grid::GridEntityLook> overrideTemplates;
    engine::TemplateLink badge;      // the number of a cell in its belt or group
    engine::TemplateLink selection;  // around what is picked out
    DESCRIBE(LevelEditorSettings, (), levelFolder, overrideTemplates, badge, selection)
};

// The board as the editor shows it: with its hidden things, numbers on belts, and frames around what is selected.
class EditorBoardView {
public:
    // A cell, and the way from it to its nearest edge.
    struct Hit {
        Grid::GridIndex cell;
        Grid::CoordinateOffset gapOffset;
        bool operator==(const Hit&) const = default;
    };

    EditorBoardView(const Grid::GridViewSettings& gameSettings, const LevelEditorSettings& settings);
    ~EditorBoardView() { Clear(); }
    EditorBoardView(const EditorBoardView&) = delete;
    EditorBoardView& operator=(const EditorBoardView&) = delete;

    // Shows this board in the middle of the area. Boards are small: it is made anew after each change.
    void Show(const GridData& grid, const std::vector<NumericID>& selected, const engine::Object& area);
    void Clear();
    // Hides them all, or shows them again when one of them is hidden already.
    void ToggleVisibility(const std::vector<NumericID>& entities);

    std::optional<Hit> HitAt(engine::Vec2 screenPoint) const;
    // For GridUtils::FindTopMostEntity.
    std::optional<float> PictureDepthOf(const Grid::GridEntity& entity) const;
    // What a painted thing looks like in the palette; none when nobody has drawn it.
    engine::SpriteRef PictureOf(const EntityLibraryData::Entity& entry) const;

    // Each number has its own; neighbours in the list differ most.
    static engine::Color GenerateColour(int number);

private:
    void AddBadges(const Grid::GridEntityModel& entityModel);
    void AddBadge(Grid::GridIndex cell, int group, int order);
    void AddSelection(const Grid::GridEntity& entity);

    const LevelEditorSettings& m_settings;
    Grid::GridViewSettings m_looks;
    Grid::GridEntityObjectFactory m_factory{m_looks};
    engine::Ref<Grid::GridView> m_board;
    std::unordered_set<NumericID> m_hidden;
};

}  // namespace Velmora::LevelEditor
