/*
 * Looks up the replay data of an event by level id and keeps the key of its case name, which is
 * translated only when the card asks for its text.
 */
#include "world/ui/replays/event_hog_list_view_entry.h"

#include "core/utils/log_utils.h"
#include "ui/text/localisation_utils.h"

namespace Velmora {

REGISTER_COMPONENT(EventHOGListViewEntry);

void EventHOGListViewEntry::ResolveAssets(const HiddenObject::HOGLevelDescription& level) {
    // The base goes first, so that its picture is replaced by the event's, and stays when there is
    // no data.
    HOGListViewEntry::ResolveAssets(level);
    const auto* data = m_eventBasedHogReplayDataProvider->TryGetEventBasedHOGReplayData(level.id);
    if (!data) {
        return LogUtils::ErrorLog(
            fmt::format("Tried to load {} from {}, but it is not registered. Falling back on AssetManifest.", level.id,
                        "EventBasedHOGReplayDataProvider"));
    }
    ShowThumbnail(data->Thumbnail);
    m_caseNameKey = data->CaseNameLocKey;
}

std::string EventHOGListViewEntry::GetRevealedStateName() const {
    return m_caseNameKey.empty() ? HOGListViewEntry::GetRevealedStateName()
                                 : LocalisationUtils::GetLocalisedTextFromKey(m_caseNameKey);
}

}  // namespace Velmora
