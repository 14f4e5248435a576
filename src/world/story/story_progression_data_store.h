#pragma once

#include "core/persistence/serialization/game_data_model_provider.h"
#include "world/story/story_progress_models.h"

namespace Velmora {

// The one way to what is saved about the story. Ask for a model each time: loading a save replaces it.
class StoryProgressionDataStore {
public:
    static constexpr const char* k_saveReason = "Story";

    explicit StoryProgressionDataStore(GameDataModelProvider& dataModelProvider)
        : DataModelProvider(dataModelProvider) {}

    GameDataModelProvider& DataModelProvider;

    EpisodeProgressModel& GetEpisodeProgressModel() const { return Get<EpisodeProgressModel>(); }
    ChapterProgressModel& GetChapterProgressModel() const { return Get<ChapterProgressModel>(); }
    TaskProgressModel& GetTaskProgressModel() const { return Get<TaskProgressModel>(); }
    SeenByUserProgressModel& GetSeenProgressModel() const { return Get<SeenByUserProgressModel>(); }

    // Something changed that may wait until somebody asks for a save.
    void MarkSaveDataDirty() { m_saveDirty = true; }
    // Saves what has changed; immediately also when nothing has.
    void RequestWriteProgressSaveDataToExternal(bool immediate);
    // The player begins anew, with everything.
    void ResetState();

private:
    template <class Model>
    Model& Get() const {
        return DataModelProvider.GetOrRegisterForCurrentPlayer<Model>();
    }
    bool m_saveDirty = false;
};

}  // namespace Velmora
