#pragma once

#include <string>

#include "backend/models/content_models.h"
#include "backend/services/session_service.h"

namespace Velmora {

// Finds the list of files that belong to a version of the game's content.
class GMGameDLCService : public SessionService {
public:
    using SessionService::SessionService;

    // What is empty doesn't narrow the list.
    engine::Task<GameDLCManifestResponse> GetDLCManifestDataAsync(std::string contentVersion, std::string platform,
                                                                  std::string language, std::string assetQuality);
};

}  // namespace Velmora
