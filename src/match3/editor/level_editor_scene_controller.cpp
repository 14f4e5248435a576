/*
 * Joins strokes, buttons and files to one shared level, and keeps the history and the screen in
 * step with it. A stroke passes through BeginStroke, UpdateStroke and EndStroke, which paint,
 * erase or select by the current mode. Finished edits go through HandleLevelDataChanged, which
 * records a history frame, while contents that come from the history or a file are only shown, by
 * ShowLevel. Drawing is put off: methods set m_isBoardOutdated, and Update draws the board at most
 * once per call.
 */
#include "match3/editor/level_editor_scene_controller.h"

#include <algorithm>

#include "board/rules/grid_utils.h"
#include "core/utils/log_utils.h"
#include "engine/input/input.h"
#include "match3/editor/goals.h"

namespace Velmora::LevelEditor {

REGISTER_COMPONENT(LevelEditorSceneController);

// The handlers are in place before Show fills the level, so an event raised on the way already
// reaches them.
void LevelEditorSceneController::OnCreated() {
    m_history->HistoryChangedEvent.Add(this, &LevelEditorSceneController::OnHistoryFrameChanged);
    m_levelData->OnGridIndexChangedEvent.Add(this, [this](int) { ShowLevel(); });
    m_selection->OnSelectionChangedEvent.Add(this, [this] { m_isBoardOutdated = true; });
    m_painter->OnPlacementRefusedEvent.Add(this, &LevelEditorSceneController::Tell);
    m_inputListener->OnTouchBeganEvent.Add(this, &LevelEditorSceneController::BeginStroke);
    m_inputListener->OnTouchMovedEvent.Add(this, &LevelEditorSceneController::UpdateStroke);
    m_inputListener->OnTouchEndedEvent.Add(this, &LevelEditorSceneController::EndStroke);
    Show(m_files->CreateEmptyLevelData(), "");
}

void LevelEditorSceneController::OnStart() {
    // Setting the mode it already has lights the right mark before anyone has pressed a button.
    SetMode(m_mode);
    OnLevelChangedEvent.Raise();
}

void LevelEditorSceneController::Update() {
    // While a test is played, no strokes are read and no board is drawn here; a flag set meanwhile
    // waits until the test has ended.
    if (m_testRunner->IsRunning()) return;
    m_inputListener->Update();
    // The flag is cleared before the board is drawn, so a request made during the drawing is kept
    // for the next update.
    if (std::exchange(m_isBoardOutdated, false))
        m_board->Show(m_levelData->CurrentGrid(), m_selection->Entities(), *m_boardArea);
    ShowStatus();
}

void LevelEditorSceneController::ShowStatus() {
    const auto hit = m_board->HitAt(engine::Input::PointerPosition());
    // A message outranks the cell under the pointer. With neither, the text is empty.
    m_status->SetText(m_message.empty() && hit ? DescribeCell(hit->cell) : m_message);
}

// With things in use from column 2 and row 1 on, cell (4, 3) reads "2, 2". Gaps are left out of
// the bounds only, not out of the list of what lies in the cell.
std::string LevelEditorSceneController::DescribeCell(Grid::GridIndex cell) {
    Grid::GridEntityList things;
    for (const Grid::GridEntity* entity : m_grid->Model().GridEntities()) {
        if (entity->GridEntityTemplateID() != "Gap") things.push_back(entity);
    }
    // Counted as in the file, whose boards begin with the first cell in use.
    const auto bounds = Grid::GridUtils::GetBoundsOfEntities(things);
    std::string text = fmt::format("{}, {}", cell.x - bounds.left, cell.y - bounds.bottom);
    for (const Grid::GridEntity* entity : m_grid->Model().EntitiesAt(cell)) {
        const Pattern thing = DescribeEntity(*entity, m_grid->Model());
        text += fmt::format("   {}", thing.id);
        for (const auto& property : thing.properties) text += ' ' + property.value.ToString();
    }
    return text;
}

void LevelEditorSceneController::ChoosePaletteEntry(const EntityLibraryData::Entity& entry) {
    m_palette.UpdateSelection(entry, *m_library);
    // Erase stays on, since the palette also says what to erase. From the other modes a choice
    // leads straight to painting.
    if (m_mode != LevelEditorMode::Erase) SetMode(LevelEditorMode::Add);
}

void LevelEditorSceneController::SetMode(LevelEditorMode mode) {
    m_mode = mode;
    if (mode == LevelEditorMode::Add) m_selection->RemoveAllFromSelection();
    // The mode's number is the index of its mark: Pick is 2, so the third mark lights and the rest
    // go dark. Reordering the modes means reordering the marks in the scene; empty slots are
    // passed over.
    for (std::size_t i = 0; i < m_modeMarks.size(); ++i) {
        if (m_modeMarks[i]) m_modeMarks[i]->SetActive(i == static_cast<std::size_t>(mode));
    }
}

bool LevelEditorSceneController::IsShiftHeld() {
    return engine::Input::IsKeyDown("Left Shift") || engine::Input::IsKeyDown("Right Shift");
}

// The board view supplies the depth, so what counts as topmost follows how the pictures are drawn.
// Callers must expect null for a cell that has no entity to offer.
const Grid::GridEntity* LevelEditorSceneController::TopMostEntityAt(Grid::GridIndex cell) {
    return Grid::GridUtils::FindTopMostEntity(
        cell, m_grid->Model(), *m_ruleContainer,
        [this](const Grid::GridEntity& entity) { return m_board->PictureDepthOf(entity); });
}

void LevelEditorSceneController::BeginStroke(int finger) {
    Tell("");
    m_painter->BeginStroke();
    m_selection->BeginStroke();
    if (finger != EditorInputListener::k_secondaryFinger) return;
    // The mode is set directly and not through SetMode, so the marks stay as they are during this
    // one stroke. EndStroke brings the former mode back.
    m_modeAfterStroke = m_mode;
    m_mode = LevelEditorMode::Erase;
}

// Changes the grid as the stroke moves, but records nothing. Pick, and Select without Shift, do
// nothing here and wait for EndStroke.
void LevelEditorSceneController::UpdateStroke(const EditorBoardView::Hit& hit) {
    if (m_mode == LevelEditorMode::Add) {
        if (m_palette.Patterns.empty()) Tell("Choose a thing on the left first.");
        for (const Pattern& pattern : m_palette.Patterns) m_painter->AddEntityAtIndex(hit.cell, hit.gapOffset, pattern);
    } else if (m_mode == LevelEditorMode::Erase) {
        if (m_palette.Patterns.empty()) Tell("Choose on the left what shall be erased.");
        for (const Pattern& pattern : m_palette.Patterns)
            m_painter->RemoveEntityAtIndex(hit.cell, hit.gapOffset, pattern.id);
    } else if (m_mode == LevelEditorMode::Select && IsShiftHeld()) {
        if (const Grid::GridEntity* entity = TopMostEntityAt(hit.cell)) m_selection->UpdateSelection(entity->ID());
    }
    // Shown as it is painted; the stroke is one step of the history.
    if (m_grid->HasChanged()) m_isBoardOutdated = true;
}

void LevelEditorSceneController::EndStroke(const std::optional<EditorBoardView::Hit>& hit) {
    // The local mode keeps what this stroke did while m_mode goes back. After erasing with the
    // second button in Add mode, mode is Erase and m_mode is Add again; after a plain stroke both
    // are the same.
    const LevelEditorMode mode = std::exchange(m_mode, m_modeAfterStroke.value_or(m_mode));
    m_modeAfterStroke.reset();
    if (m_grid->TakeChange()) {
        if (m_painter->IsStrokeComplete()) return HandleLevelDataChanged();
        // Nothing of this stroke has been recorded, so the current frame is still the level as it
        // was before it.
        m_history->RestoreCurrentFrame();
        return Tell("A tunnel needs at least three cells: draw it from its entry to its exit.");
    }
    // Reached only when the stroke changed nothing on the grid, so it can be taken as a tap that
    // picks or selects.
    const Grid::GridEntity* entity = hit ? TopMostEntityAt(hit->cell) : nullptr;
    if (mode == LevelEditorMode::Pick && entity) {
        // Picking works once: the mode turns to Select, so the next tap selects a single entity.
        SetMode(LevelEditorMode::Select);
        m_selection->SelectAllMatching(*entity, m_grid->Model());
    } else if (mode == LevelEditorMode::Select && !IsShiftHeld()) {
        // Ending on a cell without an entity keeps the selection; only ending off the board
        // empties it. With Shift held, UpdateStroke has already done the selecting.
        if (entity) m_selection->SetSelection({entity->ID()});
        else if (!hit) m_selection->RemoveAllFromSelection();
    }
}

// Call it once per edit and after the level has been altered, as each call records a frame. The
// frame comes before the event, so listeners that ask about unsaved changes are answered with the
// edit counted in.
void LevelEditorSceneController::HandleLevelDataChanged() {
    m_history->RecordFrame(*m_levelData);
    m_isBoardOutdated = true;
    OnLevelChangedEvent.Raise();
}

// For contents that are not a new edit, hence no history frame. The selection holds IDs, which may
// name nothing on the board now shown.
void LevelEditorSceneController::ShowLevel() {
    m_selection->RemoveAllFromSelection();
    m_isBoardOutdated = true;
    OnLevelChangedEvent.Raise();
}

// Ends in ShowLevel and not in HandleLevelDataChanged, which would record the step through the
// history as a new edit.
void LevelEditorSceneController::OnHistoryFrameChanged(const LevelData& frame) {
    m_levelData->AssignFromLevelData(frame);
    ShowLevel();
}

void LevelEditorSceneController::HandleDeletePressed() {
    // Copied first, because the selection is emptied before the entities go and so doesn't name
    // removed ones.
    const std::vector<NumericID> entities = m_selection->Entities();
    m_selection->RemoveAllFromSelection();
    for (const NumericID id : entities) m_painter->RemoveEntity(id);
    if (m_grid->TakeChange()) HandleLevelDataChanged();
}

// Changes the view alone, not the level, so no frame is recorded.
void LevelEditorSceneController::HandleToggleVisibilityPressed() {
    m_board->ToggleVisibility(m_selection->Entities());
    m_isBoardOutdated = true;
}

void LevelEditorSceneController::HandleAddGridPressed() {
    m_levelData->InsertNewGrid(m_files->CreateEmptyGridData());
    HandleLevelDataChanged();
}

void LevelEditorSceneController::HandleDeleteGridPressed() {
    if (m_levelData->GridCount() < 2) return Tell("A level has at least one board.");
    m_levelData->RemoveCurrentGrid();
    HandleLevelDataChanged();
}

// The history starts over from the new contents, so undo can't lead back into the level shown
// before. An empty path stands for a level without a file. It is set before ShowLevel raises its
// event, so listeners find the new path.
void LevelEditorSceneController::Show(const LevelData& levelData, const std::string& path) {
    m_currentFilePath = path;
    m_levelData->AssignFromLevelData(levelData);
    m_history->ResetAll(*m_levelData);
    ShowLevel();
}

void LevelEditorSceneController::SetUpNewLevel() { Show(m_files->CreateEmptyLevelData(), ""); }

void LevelEditorSceneController::LoadLevelFile(const std::string& path) {
    const auto text = engine::Files::Read(path);
    if (!text) return Tell(fmt::format("{} can't be read", path));
    try {
        // The text is parsed in full before Show runs, which is why a faulty file leaves the
        // current level untouched.
        Show(m_files->LoadLevelData(*text, path), path);
        Tell(fmt::format("Loaded {}", path));
    } catch (const std::exception& error) {
        LogUtils::ExceptionLog(error, path);
        Tell(error.what());
    }
}

void LevelEditorSceneController::SaveLevel(const std::string& path) {
    try {
        const std::string text = LevelFiles::SerializeLevel(m_files->Commit(*m_levelData));
        if (!engine::Files::Write(path, text)) return Tell(fmt::format("{} can't be written", path));
    } catch (const std::exception& error) {
        LogUtils::ExceptionLog(error, path);
        return Tell(error.what());
    }
    // Reached only after the file was written: a failed save keeps the old path and the old save
    // point.
    m_currentFilePath = path;
    m_history->SetCurrentFrameAsSavePoint();
    OnLevelChangedEvent.Raise();
    // The two checks only warn, as the level is already saved, and the first that finds something
    // decides the message.
    if (const std::string problem = Goals::FindGoalOutOfReach(*m_levelData, *m_ruleContainer); !problem.empty())
        return Tell(fmt::format("Saved. But {}.", problem));
    if (const auto board = Goals::FindBoardWithoutWayOn(*m_levelData))
        return Tell(
            fmt::format("Saved. But board {} needs goals of its own: nobody would reach the next one.", *board));
    Tell(fmt::format("Saved as {}", path));
}

void LevelEditorSceneController::LaunchTestLevel() {
    const auto& grids = m_levelData->Grids();
    const auto isEmpty = [](const GridData& grid) {
        return Grid::GridUtils::FindAllEntitiesWithTemplateID("BoardTile", grid.EntityModel()).empty();
    };
    // One board without a BoardTile is enough to refuse the test.
    if (std::any_of(grids.begin(), grids.end(), isEmpty)) return Tell("Each board needs some floor to play on.");
    try {
        m_testRunner->LoadLevel(m_files->Commit(*m_levelData));
    } catch (const std::exception& error) {
        // LoadLevel may throw after it has stored the match, so whatever was started is shut down
        // here.
        ShutDownTestLevel();
        return Tell(fmt::format("This can't be played yet: {}", error.what()));
    }
    // The editor's view goes only once the match has loaded. The match plays what Commit returned,
    // not m_levelData.
    m_board->Clear();
    m_panels->SetActive(false);
}

void LevelEditorSceneController::ShutDownTestLevel() {
    m_testRunner->ShutDown();
    m_panels->SetActive(true);
    // LaunchTestLevel cleared the board, so it has to be drawn again.
    m_isBoardOutdated = true;
}

}  // namespace Velmora::LevelEditor
