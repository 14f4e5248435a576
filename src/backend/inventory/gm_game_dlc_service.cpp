/*
 * Finds the manifest of a content version in two requests: the first turns the version's name into
 * a uuid, the second fetches the manifest under that uuid, narrowed by device, language and scale.
 * Failures before the second request come back as an error response with status 0, not as an
 * exception.
 */
#include "backend/inventory/gm_game_dlc_service.h"

#include <fmt/format.h>

namespace Velmora {

engine::Task<GameDLCManifestResponse> GMGameDLCService::GetDLCManifestDataAsync(std::string contentVersion,
                                                                                std::string platform,
                                                                                std::string language,
                                                                                std::string assetQuality) {
    using Response = GameDLCManifestResponse;
    if (!IsOnline()) co_return BuildErrorResponse<Response>(0, k_clientIsOffline);
    if (contentVersion.empty())
        co_return BuildErrorResponse<Response>(0,
                                               "Content version is null or empty! impossible to perform the request!");
    const auto listing = Call<GameDLCManifestListResponse>(
        Route(RouteKeys::GetDLCManifestList, MethodType::GET, "/dlc/versions?filter[version_name]=" + contentVersion));
    const GameDLCManifestListResponse list = co_await listing;
    const auto& manifests = list.versionedManifests;
    // Exactly one manifest with this very name is accepted; none, several or a similar name count
    // as not found. The uuid must not be empty, because it forms the next path.
    if (list.WasError || manifests.size() != 1 || manifests[0].versionName != contentVersion ||
        manifests[0].uuid.empty())
        co_return BuildErrorResponse<Response>(
            0, "Impossible to find a suitable manifest for game version: " + contentVersion);

    std::string path = "/dlc/versions/" + manifests[0].uuid;
    char separator = '?';
    const auto filter = [&](const char* name, const std::string& value) {
        if (value.empty()) return;
        // The exchange yields '?' for the first filter written and '&' afterwards, even when
        // earlier ones were skipped. With platform "android", no language and quality "x2" the
        // query is ?filter[device_type]=android&filter[content-scale]=x2.
        path += fmt::format("{}filter[{}]={}", std::exchange(separator, '&'), name, value);
    };
    filter("device_type", platform);
    filter("language", language);
    filter("content-scale", assetQuality);
    const auto fetching = Call<Response>(Route(RouteKeys::GetDLCManifest, MethodType::GET, path));
    co_return co_await fetching;
}

}  // namespace Velmora
