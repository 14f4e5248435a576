#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "content/content_abstraction_system.h"

namespace Velmora::MatchThree {

// The match-three levels in the order in which they are played. Players count them from 1.
class LevelLibrary {
public:
    static constexpr const char* k_virtualResourcePath = "LevelList/LevelLibrary";

    struct LevelDescription {
        std::string id;
        std::string filename;  // without folder and extension

        DESCRIBE(LevelDescription, (), id, filename)
    };

    explicit LevelLibrary(Content::ContentAbstractionSystem& cas) : m_cas(cas) {}

    // None beyond the list, or for an unknown id. All of these read the list when they are first asked, and throw when
    // there is none.
    const LevelDescription* GetLevelDescription(int levelIndex);
    const LevelDescription* GetLevelDescription(std::string_view levelID);
    int GetLevelCount() { return static_cast<int>(Levels().size()); }

private:
    const std::vector<LevelDescription>& Levels();

    Content::ContentAbstractionSystem& m_cas;
    std::vector<LevelDescription> m_levels;
    bool m_isLoaded = false;
};

}  // namespace Velmora::MatchThree
