#pragma once

#include "core/popups/abstract_popup_controller.h"

namespace Velmora {

// News of the story that the player only has to read; everything they say stands in their templates. The large
// ceremonies have banners instead (StoryHerald).
class StoryPopup : public AbstractPopupController {
public:
    DESCRIBE(StoryPopup, (AbstractPopupController))
};

class ChapterCompletePopup : public StoryPopup {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/Popups/ChapterCompletePopup";
    DESCRIBE(ChapterCompletePopup, (StoryPopup))
};

class EpisodeCompletePopup : public StoryPopup {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/Popups/EpisodeCompletePopup";
    DESCRIBE(EpisodeCompletePopup, (StoryPopup))
};

// All levels are won, and more are on their way.
class OutOfContentPopup : public StoryPopup {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/Popups/OutOfContentPopup";
    DESCRIBE(OutOfContentPopup, (StoryPopup))
};

}  // namespace Velmora
