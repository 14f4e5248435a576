/*
 * Registers the device's notification token, secret and clock offset at the backend, under the
 * device's id. The token is remembered at the root before the check for a session, so a call made
 * offline isn't lost.
 */
#include "backend/client/gm_player_devices_service.h"

#include <cstdlib>

#include "backend/client/game_manager_service.h"
#include "backend/models/session_models.h"

namespace Velmora {

engine::Task<> GMPlayerDevicesService::PutDevicesAsync(std::string remoteNotificationToken) {
    m_gameManagerService->RemoteNotificationsToken = remoteNotificationToken;
    if (!m_gameManagerService->AuthenticatedAndOnline()) co_return;

    const AuthData& auth = m_gameManagerService->Auth();
    RouteDefinition route(RouteKeys::PutDevices);
    route.Method = MethodType::PUT;
    route.Path = "/devices/" + auth.DeviceID;
    route.Auth = AuthType::SessionAuth;
    route.AcceptHeader = {std::string(DevicesModel::k_contentType)};
    const DevicesModel device{std::move(remoteNotificationToken), auth.DeviceSecret, LocalUtcOffset()};
    // The next login tries again when this fails.
    const auto performing = PerformManagedRoute<DevicesResponse>(std::move(route), WithModel("", device));
    co_await performing;
}

std::string GMPlayerDevicesService::LocalUtcOffset() {
    const DateTime now = DateTime::UtcNow();
    const auto minutes = std::chrono::duration_cast<std::chrono::minutes>(now.ToLocal() - now).count();
    // The sign is written apart from the digits, because whole hours would lose it: -30 minutes
    // give 0 hours. So -210 becomes "-03:30" and 60 becomes "+01:00".
    return fmt::format("{}{:02}:{:02}", minutes < 0 ? '-' : '+', std::abs(minutes) / 60, std::abs(minutes) % 60);
}

}  // namespace Velmora
