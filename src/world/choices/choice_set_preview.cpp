/*
 * Looks up the places and looks stored under a choice and returns them as copies; an unknown
 * choice is logged and gives an empty list.
 */
#include "world/choices/choice_set_preview.h"

#include "core/utils/log_utils.h"

namespace Velmora {

std::vector<ChoiceSetPreview::EntityResource> ChoiceSetPreview::GetChoiceResourceList(
    const std::string& choiceID) const {
    if (const auto* found = m_choiceSetsPreviewResources.Find(choiceID)) return *found;
    LogUtils::ErrorLog("ChoiceSetPreview::GetChoiceResourceList - Couldn't find for - " + choiceID);
    return {};
}

std::vector<ChoiceSetPreview::EntityResource> ChoiceSetPreview::GetOriginalResources() const {
    // What stands there now shares the map with the choices, so a missing entry is no error and
    // just gives an empty list.
    const auto* found = m_choiceSetsPreviewResources.Find(k_originalResources);
    return found ? *found : std::vector<EntityResource>{};
}

}  // namespace Velmora
