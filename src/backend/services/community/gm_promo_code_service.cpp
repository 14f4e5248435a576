/*
 * Looks up promo codes and claims them. Both methods put the encoded code into a path, await the
 * Call and let a private response type turn the answer into a PromoCodeStatus. The two share one
 * table of backend codes, but find the code in different places: a lookup in the body's claimable
 * part, a claim in the first error.
 */
#include "backend/services/community/gm_promo_code_service.h"

#include "backend/transport/url_utils.h"

namespace Velmora {

namespace {

// Two codes, 1002 and 1004, end as the same status. An unknown code, 0 included, gives Undefined.
PromoCodeStatus FromGmErrorClientCode(int code) {
    switch (code) {
        case 1001: return PromoCodeStatus::UnclaimableAlreadyClaimed;
        case 1002:
        case 1004: return PromoCodeStatus::InvalidPromoCode;
        case 1003: return PromoCodeStatus::UnclaimableNoRemainingUses;
        case 1005: return PromoCodeStatus::UnclaimableExpired;
        default: return PromoCodeStatus::Undefined;
    }
}

struct PromoCodeDetailsResponse : BaseResponse {
    static constexpr std::string_view k_contentType = "application/vnd.velmora.promo-codes.promo-code.v1+json";

    struct ClaimableModel {
        int claimableStatus = 0;
        DESCRIBE(ClaimableModel, (), claimableStatus)
    };
    struct PromoCodeModel {
        engine::JsonValue payload;
        DESCRIBE(PromoCodeModel, (), payload)
    };

    // The HTTP status decides first; the body counts only after that.
    PromoCodeStatus GetPromoCodeStatus() const {
        if (StatusCode == 0 || StatusCode == 401) return PromoCodeStatus::ServerNotReachable;
        if (StatusCode == 404) return PromoCodeStatus::InvalidPromoCode;
        // Being optional, a missing part is told apart from a status of 0, which would mean
        // claimable.
        if (!claimable) return PromoCodeStatus::Undefined;
        const int status = claimable->claimableStatus;
        // 0 must be caught before the table, which would make it Undefined; 1003 gives
        // UnclaimableNoRemainingUses.
        return status == 0 ? PromoCodeStatus::Claimable : FromGmErrorClientCode(status);
    }

    std::optional<ClaimableModel> claimable;
    PromoCodeModel promoCode;
    DESCRIBE(PromoCodeDetailsResponse, (BaseResponse), claimable, promoCode)
};

struct ClaimPromoCodeResponse : BaseResponseWithErrors {
    PromoCodeStatus GetClaimStatus() const {
        switch (StatusCode) {
            case 204: return PromoCodeStatus::Claimed;
            case 0:
            case 401: return PromoCodeStatus::ServerNotReachable;
            case 404: return PromoCodeStatus::InvalidPromoCode;
            // A refused claim gives its reason here: 422 with 1005 means expired.
            case 422:
                return GetFirstError() ? FromGmErrorClientCode(GetFirstError()->clientCode)
                                       : PromoCodeStatus::Undefined;
            default: return PromoCodeStatus::Undefined;
        }
    }
    DESCRIBE(ClaimPromoCodeResponse, (BaseResponseWithErrors))
};

// The player typed it: it may hold anything.
std::string PathOf(const std::string& code) { return "/promo-codes/code-id/" + UrlUtils::UrlEncode(code); }

}  // namespace

engine::Task<PromoCodeData> GmPromoCodeService::GetDetails(std::string code) {
    RouteRequest request;
    request.expectedErrors = {401, 404};
    const auto calling = Call<PromoCodeDetailsResponse>(
        Route(RouteKeys::GetPromoCodeDetails, MethodType::GET, PathOf(code)), std::move(request));
    const PromoCodeDetailsResponse response = co_await calling;
    // The payload is handed over whatever the status, so callers should look at Status first.
    co_return PromoCodeData{response.GetPromoCodeStatus(), response.promoCode.payload};
}

engine::Task<PromoCodeStatus> GmPromoCodeService::Claim(std::string code) {
    RouteRequest request;
    request.expectedErrors = {401, 404, 422};
    // "/claim" is added after the code is encoded, so that its slash still separates the path.
    const auto calling = Call<ClaimPromoCodeResponse>(
        Route(RouteKeys::PutClaimPromoCode, MethodType::PUT, PathOf(code) + "/claim"), std::move(request));
    const ClaimPromoCodeResponse response = co_await calling;
    co_return response.GetClaimStatus();
}

}  // namespace Velmora
