#pragma once

#include <optional>
#include <string>

#include "content/dlc/catalog/content_catalog_model.h"
#include "content/dlc/catalog/content_request_manager.h"

namespace Velmora {

// Puts the catalogue together from the backend's documents: the list of what there is, a document for each entry, and
// one about the player for each event, all under way at once. What is missing at the end is marked as such.
class ContentCatalog {
public:
    ContentCatalog(GameManagerService& gameManagerService, ContentRequestManager& contentRequestManager)
        : m_gameManagerService(gameManagerService), m_contentRequestManager(contentRequestManager) {}

    // A catalogue without a source when the list didn't come.
    engine::Task<ContentCatalogModel> Fetch();
    // Whether settings are for this player and this version of the game.
    bool MatchSegmentationConditions(const SegmentationContentModel& conditions) const;

    // The media types of the events that the game can show.
    std::string EventsAcceptHeader;

private:
    engine::Task<EventModel> FetchEvent(GameEventReferenceModel reference);
    // None when it could not be fetched.
    engine::Task<std::optional<OTAModel>> FetchOTA(OTAReferenceModel reference);
    bool MatchClientVersion(const VersionCompareCondition& condition) const;

    GameManagerService& m_gameManagerService;
    ContentRequestManager& m_contentRequestManager;
};

}  // namespace Velmora
