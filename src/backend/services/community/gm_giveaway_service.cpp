/*
 * Registers the player for a giveaway and asks whether he is registered. Both methods await a Call
 * to the address they are given, then let a private response type turn the HTTP status into an
 * enum. Callers thus see neither status codes nor error bodies.
 */
#include "backend/services/community/gm_giveaway_service.h"

namespace Velmora {

namespace {

struct GiveawayResponse : BaseResponseWithErrors {
    static constexpr std::string_view k_contentType = "application/vnd.velmora.giveaways.registration.v1+json";

    // Error codes count only with status 422: 422 with 2002 gives InvalidEmail. A 422 without
    // errors, or a status such as 500, falls to code 0 and so to None.
    GiveawayStatus GetStatus() const {
        if (StatusCode == 204) return GiveawayStatus::Success;
        // A refused session (401) is reported like a missing connection (0).
        if (StatusCode == 0 || StatusCode == 401) return GiveawayStatus::ServerNotReachable;
        const Error* error = StatusCode == 422 ? GetFirstError() : nullptr;
        switch (error ? error->clientCode : 0) {
            case 2001: return GiveawayStatus::AlreadyRegistered;
            case 2002: return GiveawayStatus::InvalidEmail;
            case 2003: return GiveawayStatus::EmailAlreadyRegistered;
            default: return GiveawayStatus::None;
        }
    }
    DESCRIBE(GiveawayResponse, (BaseResponseWithErrors))
};

struct GiveawayIsRegisteredResponse : BaseResponse {
    static constexpr std::string_view k_contentType = GiveawayResponse::k_contentType;

    // Here 404 is a proper answer, "not registered", and not a failure.
    GiveawayRegisteredStatus GetStatus() const {
        switch (StatusCode) {
            case 204: return GiveawayRegisteredStatus::Registered;
            case 404: return GiveawayRegisteredStatus::NotRegistered;
            case 0:
            case 401: return GiveawayRegisteredStatus::ServerNotReachable;
            default: return GiveawayRegisteredStatus::None;
        }
    }
    DESCRIBE(GiveawayIsRegisteredResponse, (BaseResponse))
};

}  // namespace

engine::Task<GiveawayStatus> GmGiveawayService::Register(RegisterGiveawayRequest request, std::string url) {
    RouteRequest sent = WithModel(RegisterGiveawayRequest::k_contentType, request);
    // 422 carries the reasons that GetStatus reads; 502 has no case there and ends as None.
    sent.expectedErrors = {422, 502};
    const auto calling = Call<GiveawayResponse>(RouteTo(RouteKeys::Unused, MethodType::POST, url), std::move(sent));
    const GiveawayResponse response = co_await calling;
    co_return response.GetStatus();
}

engine::Task<GiveawayRegisteredStatus> GmGiveawayService::IsRegistered(std::string url) {
    RouteRequest sent;
    sent.expectedErrors = {404, 502};
    const auto calling =
        Call<GiveawayIsRegisteredResponse>(RouteTo(RouteKeys::Unused, MethodType::GET, url), std::move(sent));
    const GiveawayIsRegisteredResponse response = co_await calling;
    co_return response.GetStatus();
}

}  // namespace Velmora
