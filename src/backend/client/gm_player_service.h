#pragma once

#include "backend/models/session_models.h"
#include "backend/transport/service_base.h"

namespace Velmora {

// The three requests with which the client logs in. The client root decides when they are sent, and where to.
class GMPlayerService : public ServiceBase {
public:
    using ServiceBase::ServiceBase;

    // A device that the backend doesn't know yet gets a new player with each request that arrives there, and only the
    // answer tells who that is. So it is asked once, and waited for.
    engine::Task<ResponseLinks> Login(const LoginModel& data) {
        RouteRequest request = WithModel(LoginModel::k_contentType, data);
        if (!data.deviceId) {
            request.isPatient = true;
            request.timeoutSeconds = 30;
            request.expectedErrors = {0, 408, 500, 502, 504};
        }
        return PerformManagedRoute(RouteKeys::Login, std::move(request));
    }
    engine::Task<ResponseLinks> PutNewSession() { return PerformManagedRoute(RouteKeys::PutNewSession); }
    engine::Task<ResponseLinks> GetPlayer() { return PerformManagedRoute(RouteKeys::GetPlayer); }
};

}  // namespace Velmora
