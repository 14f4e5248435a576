#pragma once

#include "core/popups/base_herald_controller.h"

namespace Velmora {

// A banner over the whole screen that celebrates the end of a chapter or an episode, or names the next one.
class StoryHerald : public BaseHeraldController {
public:
    enum class Kind { ChapterComplete, EpisodeComplete, EpisodeIntro };

    // Shows it until the player has seen enough. The name may be empty.
    static engine::Routine Play(Kind kind, std::string text, std::string name);

private:
    engine::Ref<engine::Label> m_nameText;
    DESCRIBE(StoryHerald, (BaseHeraldController), m_nameText)
};

}  // namespace Velmora
