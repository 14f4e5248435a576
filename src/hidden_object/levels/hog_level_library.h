#pragma once

#include <string>
#include <vector>

#include "content/content_abstraction_system.h"
#include "core/persistence/serialization/game_data_model_provider.h"

namespace Velmora::HiddenObject {

// One hidden-object level as the replay list and the scores see it.
struct HOGLevelDescription {
    std::string id;
    bool showInBrowser = false;
    std::vector<std::string> taskIds;    // the story's tasks that play it
    std::vector<std::string> filenames;  // the level data paths of its pictures
    int unlockEpisode = 0, unlockChapter = 0;
    std::vector<int> masteryLevels;  // the scores at which mastery rises
    std::string specialLocation;     // of the level's file; the usual folder when empty
    std::string specialListPrefab;
    std::string specialTheme;
    DESCRIBE(HOGLevelDescription, (), id, showInBrowser, taskIds, filenames, unlockEpisode, unlockChapter,
             masteryLevels, specialLocation, specialListPrefab, specialTheme)
};

// The list of all hidden-object levels. Events may add lists of their own, whose levels come first.
class HOGLevelLibrary {
public:
    static constexpr const char* k_virtualBasePath = "HiddenObject/LevelData";

    HOGLevelLibrary(Content::ContentAbstractionSystem& content, GameDataModelProvider& dataModels)
        : m_content(content), m_dataModels(dataModels) {}

    int LevelsCount() { return static_cast<int>(Levels().size()); }
    std::vector<std::string> GetLevels();
    std::vector<std::string> GetBrowsableLevels();
    // None when there is no such level. Adding a library moves descriptions: don't keep them beyond that.
    const HOGLevelDescription* GetLevelDescription(const std::string& levelId);
    // The level that has this level data path.
    const HOGLevelDescription* FindLevelDescriptionByFilename(const std::string& fileName);
    const HOGLevelDescription& GetLevelDescriptionAtIndex(int index);
    bool IsBrowsable(const std::string& levelId);

    std::vector<HOGLevelDescription> LoadLevelDescriptions(const std::string& basePath) const;
    void LoadAdditionalLibrary(const std::string& virtualBasePath);
    void SetVisibilityInHOGBrowser(const std::string& levelId, bool show);
    // The next question reads the files again.
    void Reset();

private:
    std::vector<HOGLevelDescription>& Levels();
    void Load();
    HOGLevelDescription* Find(const std::string& levelId);

    Content::ContentAbstractionSystem& m_content;
    GameDataModelProvider& m_dataModels;
    std::vector<HOGLevelDescription> m_levels;
    bool m_isLoaded = false;
};

}  // namespace Velmora::HiddenObject
