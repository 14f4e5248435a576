/*
 * Sets up the container for the level editor scene: first the board view and match bindings that
 * it shares with play, then the editor's records, then its own objects. The objects are bound by
 * type, and the container puts them together from what is bound here.
 */
#include "board/play/board_services.h"
#include "board/view/board_view_bindings.h"
#include "core/utils/bind_record.h"
#include "engine/scene/scene.h"
#include "match3/editor/level_editor_scene_controller.h"
#include "match3/game/match3_bindings.h"

namespace Velmora::LevelEditor {

namespace {

void InstallLevelEditor(engine::Container& container) {
    Grid::BindBoardView(container);
    MatchThree::BindUncountedMatch(container);
    // Get needs BoardServices at once, so this stands after the bindings above. GridEditor takes
    // the factory itself, not the services.
    container.Instance(container.Get<Grid::BoardServices>().gridEntityFactory);

    BindRecord<LevelEditorSettings>(container, LevelEditorSettings::k_path);
    BindRecord<EntityLayersData>(container, EntityLayersData::k_entityLayersFilePath);
    BindRecord<EntityLibraryData>(container, EntityLibraryData::k_entityLibraryFilePath);
    // The rules get a function that loads a text by its name from the resources.
    container.Single<Grid::EditorGridRuleContainer>([](engine::Container&) {
        return std::make_unique<Grid::EditorGridRuleContainer>(
            [](std::string_view name) { return engine::Resources::Text(name); });
    });
    container.Single<LevelFiles::Sheet>([](engine::Container& scene) {
        const auto& looks = scene.Get<Grid::GridViewSettings>();
        return std::make_unique<LevelFiles::Sheet>(LevelFiles::Sheet{looks.maximumWidth, looks.maximumHeight});
    });
    container.Single<LevelFiles>();
    // GridEditor holds a reference to this level, so another level is assigned into it and does
    // not replace the object.
    container.Single<LevelData>();
    container.Single<History>();
    container.Single<GridEditor>();
    container.Single<EntityPainter>();
    container.Single<EntitySelection>();
    container.Single<EditorBoardView>();
    container.Single<EditorInputListener>();
}
REGISTER_INSTALLER(LevelEditor, InstallLevelEditor);

}  // namespace

}  // namespace Velmora::LevelEditor
