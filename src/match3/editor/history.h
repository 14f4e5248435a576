#pragma once

#include <optional>
#include <vector>

#include "match3/editor/level_data.h"

namespace Velmora::LevelEditor {

// How the level looked after each edit, so that edits can be taken back and made again.
class History {
public:
    // The level as it was then; the listener takes it over.
    engine::Event<const LevelData&> HistoryChangedEvent;

    // Begins anew with this level, which counts as saved.
    void ResetAll(const LevelData& levelData);
    // Drops what was taken back.
    void RecordFrame(const LevelData& levelData);

    bool CanUndo() const { return m_currentFrame > 0; }
    bool CanRedo() const { return m_currentFrame + 1 < m_frames.size(); }
    void Undo();
    void Redo();
    // Forgets what was changed since the last frame.
    void RestoreCurrentFrame() { HistoryChangedEvent.Raise(m_frames[m_currentFrame]); }

    void SetCurrentFrameAsSavePoint() { m_savePointFrame = m_currentFrame; }
    bool HasUnsavedChanges() const { return m_savePointFrame != m_currentFrame; }

private:
    std::vector<LevelData> m_frames;
    std::size_t m_currentFrame = 0;
    std::optional<std::size_t> m_savePointFrame;  // none when it was dropped
};

}  // namespace Velmora::LevelEditor
