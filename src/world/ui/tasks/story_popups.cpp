/*
 * Registers the story popups, which add no behaviour of their own.
 */
#include "world/ui/tasks/story_popups.h"

namespace Velmora {

REGISTER_COMPONENT(ChapterCompletePopup);
REGISTER_COMPONENT(EpisodeCompletePopup);
REGISTER_COMPONENT(OutOfContentPopup);

}  // namespace Velmora
