/*
 * Keeps a whole copy of the level for each edit and an index to the current one; undo and redo
 * move the index and raise that copy.
 */
#include "match3/editor/history.h"

namespace Velmora::LevelEditor {

void History::ResetAll(const LevelData& levelData) {
    m_frames.assign(1, levelData);
    m_currentFrame = 0;
    SetCurrentFrameAsSavePoint();
}

void History::RecordFrame(const LevelData& levelData) {
    m_frames.resize(m_currentFrame + 1, levelData);
    // Saved at frame 4, undone to 2 and edited: the saved frame is cut off, so no frame counts as
    // saved until the next save.
    if (m_savePointFrame > m_currentFrame) m_savePointFrame.reset();
    m_frames.push_back(levelData);
    ++m_currentFrame;
}

void History::Undo() {
    if (!CanUndo()) return;
    --m_currentFrame;
    RestoreCurrentFrame();
}

void History::Redo() {
    if (!CanRedo()) return;
    ++m_currentFrame;
    RestoreCurrentFrame();
}

}  // namespace Velmora::LevelEditor
