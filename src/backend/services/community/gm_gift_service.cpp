/*
 * Lists the gifts that wait for the player, collects one, or creates gifts for others. Each method
 * is a single Call whose task goes straight back to the caller, so errors arrive in the response.
 */
#include "backend/services/community/gm_gift_service.h"

namespace Velmora {

engine::Task<GiftAssignmentsListResponse> GMGiftService::GetGiftAssignments() {
    return Call<GiftAssignmentsListResponse>(
        Route(RouteKeys::GetGiftAssignments, MethodType::GET, "/gifts/assignments"));
}

// The path has "assignment" in the singular, unlike the list's: "g1" gives "/gifts/assignment/g1".
engine::Task<GiftCollectedResponse> GMGiftService::DeleteGiftAssignment(const std::string& assignmentId) {
    return Call<GiftCollectedResponse>(
        Route(RouteKeys::DeleteGiftAssignment, MethodType::DELETE, "/gifts/assignment/" + assignmentId));
}

engine::Task<GiftAssignmentsCreatedResponse> GMGiftService::CreateGiftAssignments(std::string platform,
                                                                                  std::vector<std::string> recipients,
                                                                                  engine::JsonValue payload) {
    GiftCreateAssignmentsModel gifts;
    // The parameters are the method's own copies, so they can be moved into the model.
    gifts.recipients = std::move(recipients);
    gifts.platform = std::move(platform);
    gifts.payload = std::move(payload);
    return Call<GiftAssignmentsCreatedResponse>(
        Route(RouteKeys::PostCreateGiftAssignments, MethodType::POST, "/gifts/assignments"),
        WithModel(GiftCreateAssignmentsModel::k_contentType, gifts));
}

}  // namespace Velmora
