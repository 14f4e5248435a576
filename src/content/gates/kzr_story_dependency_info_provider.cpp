/*
 * Turns the story's record of characters into lists of names, one for each token: common, by
 * episode and by chapter. The names go through InPackName, as they do where dialogues ask for
 * their characters.
 */
#include "content/gates/kzr_story_dependency_info_provider.h"

#include "content/content_record.h"
#include "content/gates/story_needs.h"

namespace Velmora::Content {

void KZRStoryDependencyInfoProvider::AddTokens(RequestUtils::TokenValues& tokens) const {
    const auto info = LoadRecord<StoryDependencyInfo>(m_content, StoryDependencyInfo::k_path);
    // Without the record the tokens stay as they were.
    if (!info) return;
    const auto add = [&tokens](const std::string& place, const std::vector<std::string>& characters) {
        // Appends to what the token already holds, so a second call on the same tokens would
        // double the names.
        for (const std::string& id : characters) tokens["DIALOGUE_CHARACTERS_" + place].push_back(InPackName(id));
    };
    add("COMMON", info->CommonCharacterIDs);
    for (const auto& [episode, inEpisode] : info->Episodes) {
        add(episode, inEpisode.CharacterIDs);
        for (const auto& [chapter, inChapter] : inEpisode.Chapters)
            add(episode + "_" + chapter, inChapter.CharacterIDs);
    }
}

}  // namespace Velmora::Content
