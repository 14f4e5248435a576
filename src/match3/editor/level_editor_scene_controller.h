#pragma once

#include "match3/editor/editor_input_listener.h"
#include "match3/editor/entity_painter.h"
#include "match3/editor/entity_selection.h"
#include "match3/editor/history.h"
#include "match3/editor/level_files.h"
#include "match3/editor/match_three_test_runner.h"

namespace Velmora::LevelEditor {

// What a stroke over the board does.
enum class LevelEditorMode { Add, Erase, Pick, Select };
DESCRIBE_ENUM(LevelEditorMode, Add, Erase, Pick, Select)

// The scene in which designers make levels: it brings strokes, buttons and files to the level, shows the board, and
// lets the level be played on the spot.
class LevelEditorSceneController : public engine::Component {
public:
    // Other contents, another board, other goals: panels show the level anew.
    engine::Event<> OnLevelChangedEvent;

    LevelData& Level() { return *m_levelData; }
    const EntityLibraryData& Library() const { return *m_library; }
    const PaletteSelectionModel& Palette() const { return m_palette; }
    engine::SpriteRef PictureOf(const EntityLibraryData::Entity& entry) const { return m_board->PictureOf(entry); }
    // Painting begins with it.
    void ChoosePaletteEntry(const EntityLibraryData::Entity& entry);
    void SetMode(LevelEditorMode mode);
    // After any edit.
    void HandleLevelDataChanged();
    void Tell(const std::string& message) { m_message = message; }

    void HandleUndoHistoryPressed() { m_history->Undo(); }
    void HandleRedoHistoryPressed() { m_history->Redo(); }
    void HandleDeletePressed();
    void HandleToggleVisibilityPressed();
    void HandleAddGridPressed();
    void HandleDeleteGridPressed();

    const std::string& CurrentFilePath() const { return m_currentFilePath; }
    bool HasUnsavedChanges() const { return m_history->HasUnsavedChanges(); }
    void SetUpNewLevel();
    // Both tell what went wrong, and leave the level as it is.
    void LoadLevelFile(const std::string& path);
    void SaveLevel(const std::string& path);

    void LaunchTestLevel();
    void ShutDownTestLevel();

protected:
    void OnCreated() override;
    void OnStart() override;
    void Update() override;
    void OnDestroyed() override { m_board->Clear(); }
    void OnResized() override { m_isBoardOutdated = true; }

private:
    void BeginStroke(int finger);
    void UpdateStroke(const EditorBoardView::Hit& hit);
    void EndStroke(const std::optional<EditorBoardView::Hit>& hit);
    void OnHistoryFrameChanged(const LevelData& frame);
    void Show(const LevelData& levelData, const std::string& path);
    void ShowLevel();
    void ShowStatus();
    std::string DescribeCell(Grid::GridIndex cell);
    const Grid::GridEntity* TopMostEntityAt(Grid::GridIndex cell);
    static bool IsShiftHeld();

    engine::Ref<engine::Object> m_boardArea;
    engine::Ref<engine::Object> m_panels;
    engine::Ref<MatchThree::MatchThreeTestRunner> m_testRunner;
    engine::Ref<engine::Label> m_status;                   // a message, or else what lies under the pointer
    std::vector<engine::Ref<engine::Object>> m_modeMarks;  // in the order of the modes

    engine::Inject<LevelData> m_levelData;
    engine::Inject<History> m_history;
    engine::Inject<LevelFiles> m_files;
    engine::Inject<EntityLibraryData> m_library;
    engine::Inject<Grid::EditorGridRuleContainer> m_ruleContainer;
    engine::Inject<GridEditor> m_grid;
    engine::Inject<EntityPainter> m_painter;
    engine::Inject<EntitySelection> m_selection;
    engine::Inject<EditorBoardView> m_board;
    engine::Inject<EditorInputListener> m_inputListener;

    PaletteSelectionModel m_palette;
    LevelEditorMode m_mode = LevelEditorMode::Select;
    std::optional<LevelEditorMode> m_modeAfterStroke;  // while the second button erases
    std::string m_currentFilePath;
    std::string m_message;  // until the next stroke
    bool m_isBoardOutdated = true;

    DESCRIBE(LevelEditorSceneController, (engine::Component), m_boardArea, m_panels, m_testRunner, m_status,
             m_modeMarks, SetMode, HandleUndoHistoryPressed, HandleRedoHistoryPressed, HandleDeletePressed,
             HandleToggleVisibilityPressed, HandleAddGridPressed, HandleDeleteGridPressed, LaunchTestLevel,
             ShutDownTestLevel)
};

}  // namespace Velmora::LevelEditor
