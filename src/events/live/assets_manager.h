#pragma once

#include <set>
#include <string>

#include "content/dlc/files/dlc_service.h"

namespace Velmora {

// Knows the files that live events bring along, and has them downloaded before all others.
class AssetsManager : public engine::Tracked {
public:
    explicit AssetsManager(DLCService& dlcService);

    void Update(const EventCatalogModel& events);
    // False while one is missing; an event is shown only when it is complete.
    bool AllAssetsInstalledForEvent(const std::string& eventId) const;
    // Empty when the event has no such file.
    engine::Path GetAssetPath(const std::string& eventId, const std::string& rel) const;

private:
    static constexpr float k_downloadPriority = 1;

    void OnFileStateChange(const DLCFile& file);

    DLCService& m_dlcService;
    using Addresses = engine::OrderedMap<std::string, std::string>;  // by what the event calls them
    engine::OrderedMap<std::string, Addresses> m_assetCatalogs;
    std::set<std::string, std::less<>> m_wanted;  // the addresses of all events
};

}  // namespace Velmora
