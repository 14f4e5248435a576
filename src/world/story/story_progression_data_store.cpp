/*
 * Passes story saves and resets to the data model provider; a dirty flag skips requests that are
 * neither immediate nor needed.
 */
#include "world/story/story_progression_data_store.h"

namespace Velmora {

void StoryProgressionDataStore::RequestWriteProgressSaveDataToExternal(bool immediate) {
    if (!immediate && !m_saveDirty) return;
    DataModelProvider.RequestWriteProgressSaveDataToExternal(k_saveReason, immediate);
    m_saveDirty = false;
}

void StoryProgressionDataStore::ResetState() {
    DataModelProvider.Reset();
    MarkSaveDataDirty();
}

}  // namespace Velmora
