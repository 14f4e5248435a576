#pragma once

#include "backend/models/session_models.h"
#include "backend/transport/service_base.h"

namespace Velmora {

// The three requests with which the client logs in. The client root decides when they are sent, and where to.
class GMPlayerService : public ServiceBase {
public:
    using ServiceBase::ServiceBase;

    engine::Task<ResponseLinks> Login(const LoginModel& data) {
        return PerformManagedRoute(RouteKeys::Login, WithModel(LoginModel::k_contentType, data));
    }
    engine::Task<ResponseLinks> PutNewSession() { return PerformManagedRoute(RouteKeys::PutNewSession); }
    engine::Task<ResponseLinks> GetPlayer() { return PerformManagedRoute(RouteKeys::GetPlayer); }
};

}  // namespace Velmora
