/*
 * Keeps a table from step type to maker function, which registrations fill and Make reads.
 */
#include "story/tutorials/tutorial_action.h"

#include <map>

namespace Velmora::Tutorial {

namespace {

std::map<TutorialActionType, TutorialActions::Maker>& Makers() {
    // Made at first use, since static registrations in other files may run early.
    static std::map<TutorialActionType, TutorialActions::Maker> makers;
    return makers;
}

}  // namespace

// The first maker of a type stays; a second gets false.
bool TutorialActions::Register(TutorialActionType type, Maker maker) { return Makers().emplace(type, maker).second; }

std::shared_ptr<ITutorialAction> TutorialActions::Make(TutorialActionType type) {
    const auto found = Makers().find(type);
    return found == Makers().end() ? nullptr : std::shared_ptr<ITutorialAction>(found->second());
}

}  // namespace Velmora::Tutorial
