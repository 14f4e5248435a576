/*
 * Keeps a player's JSON profile on this device in step with the backend's copy. The plain requests
 * only talk to the backend and raise events, while merging and the Try methods also change the
 * stored copy. A merge fetches the remote profile, Decide picks the side that is outdated, and
 * PerformMergeAsync carries that out. The choice rests on the stored UpdatedAt, SavedWhileOffline
 * and DeleteRequested, which are written through Store.
 */
#include "backend/services/progress/gm_player_profile_service.h"

#include "backend/time/time_service.h"

namespace Velmora {

GMPlayerProfileService::GMPlayerProfileService(GameManagerService* gameManagerService, TimeService* timeService,
                                               RouteDispatcher* routeDispatcher)
    : SessionService(gameManagerService, timeService, routeDispatcher, nullptr) {
    // Local reads this store, so it is registered before anything else; Reset registers it again
    // after deleting it.
    m_stores.RegisterDeviceStorage<PlayerProfileDataStore>();
}

// --- requests

engine::Task<GetPlayerProfileResponse> GMPlayerProfileService::GetRemoteAsync(OtherPlayer player) {
    RouteRequest request;
    request.expectedErrors = {404, 408};
    request.signedBy = player.signedBy;
    // Noted before the wait, because the connection may change until the reply. The event is
    // raised only for a request made while online.
    const bool isSent = IsOnline();
    const auto calling = Call<GetPlayerProfileResponse>(
        Route(RouteKeys::GetPlayerProfile, MethodType::GET, "/player-profiles/profiles/" + player.PlayerID),
        std::move(request));
    const auto response = co_await calling;
    if (isSent) OnGet.Raise(response.WasError, response.StatusCode == 404);
    co_return response;
}

engine::Task<PutPlayerProfileResponse> GMPlayerProfileService::PutRemoteAsync(engine::JsonValue document) {
    const bool isSent = IsOnline();
    const auto calling = Call<PutPlayerProfileResponse>(
        Route(RouteKeys::PutPlayerProfile, MethodType::PUT, "/player-profiles/profiles/" + PlayerId()),
        WithModel(PutPlayerProfileRequest::k_contentType, PutPlayerProfileRequest{std::move(document)}));
    auto response = co_await calling;
    if (isSent) OnPut.Raise(response.WasError);
    if (response.WasError) co_return response;
    const std::string* date = engine::FindHeader(response.Headers, "Date");
    const auto time = date ? engine::ParseHttpDate(*date) : std::nullopt;
    // The backend's clock dates the save, so later comparisons don't mix it with the device's
    // clock. Without a readable Date header updatedAt stays as it came.
    if (time) response.updatedAt = TimeService::ToEpochSeconds(DateTime::From(*time));
    co_return response;
}

engine::Task<DeletePlayerProfileResponse> GMPlayerProfileService::DeleteRemoteAsync() {
    const bool isSent = IsOnline();
    const auto calling = Call<DeletePlayerProfileResponse>(
        Route(RouteKeys::DeletePlayerProfile, MethodType::DELETE, "/player-profiles/profiles/" + PlayerId()));
    const auto response = co_await calling;
    if (isSent) OnDeleteRemote.Raise();
    co_return response;
}

// --- merging

GMPlayerProfileService::MergeOperation GMPlayerProfileService::Decide(GetPlayerProfileResponse remote) const {
    const PlayerProfileData* local = Local();
    const bool hasRemote = !remote.WasError;
    MergeOperation operation;
    operation.local = GetData();
    // A pending deletion outranks both times, but only online, since it has to be sent.
    if (IsOnline() && local && local->DeleteRequested) {
        operation.DeleteRequested = operation.AskPlayer = true;
    } else if (hasRemote && local && remote.updated_at > local->UpdatedAt) {
        // Backend 300, device 200: the player is asked before the device's copy is replaced, even
        // if nothing in it is unsent.
        operation.LocalOutdated = operation.AskPlayer = true;
    } else if (!local || !IsOnline() || !local->SavedWhileOffline ||
               (hasRemote && remote.updated_at >= local->UpdatedAt)) {
        // Equal times, such as 200 and 200, end here, as does a copy with nothing unsent. This is
        // also set after a failed fetch, which is why PerformMergeAsync looks for data before it
        // saves.
        operation.LocalOutdated = true;
    } else {
        // What remains is an unsent copy on an online client, while the backend's is older, say
        // 150 against 200, or couldn't be fetched.
        operation.RemoteOutdated = operation.AskPlayer = true;
    }
    operation.remote = std::move(remote);
    return operation;
}

engine::Task<GMPlayerProfileService::MergeOperation> GMPlayerProfileService::MergeAsync(bool manualMergeMode,
                                                                                        ManualMerge manualMerge) {
    const auto fetching = GetRemoteAsync();
    const MergeOperation operation = Decide(co_await fetching);
    // The operation is returned unperformed, and both sides stay as they are until
    // PerformMergeAsync is called with it.
    if (manualMergeMode && operation.AskPlayer) {
        if (manualMerge) manualMerge(operation);
        co_return operation;
    }
    const auto merging = PerformMergeAsync(operation);
    co_await merging;
    co_return operation;
}

engine::Task<> GMPlayerProfileService::PerformMergeAsync(MergeOperation operation) {
    if (operation.DeleteRequested) {
        const auto deleting = TryDeleteRemoteAsync();
        co_await deleting;
    } else if (operation.LocalOutdated) {
        if (!operation.remote.data.is_null()) Save(operation.remote.data, false, operation.remote.updated_at);
    } else if (operation.RemoteOutdated) {
        const engine::JsonValue document = GetData();
        const auto putting = PutRemoteAsync(document);
        const auto response = co_await putting;
        // If sending fails, the stored copy keeps SavedWhileOffline and the next merge can try
        // again.
        if (!response.WasError) Save(document, false, response.updatedAt);
    }
}

engine::Task<GetPlayerProfileResponse> GMPlayerProfileService::InitialiseAsync(bool manualMergeMode,
                                                                               ManualMerge manualMerge) {
    using Response = GetPlayerProfileResponse;
    if (m_initialised) co_return BuildErrorResponse<Response>(0, "Player Profile service already initialised");
    // Read before the merge, which may delete the stored copy and the mark with it.
    const bool wasDeleted = Local() && Local()->DeleteRequested;
    const auto merging = MergeAsync(manualMergeMode, std::move(manualMerge));
    const MergeOperation operation = co_await merging;
    OnInit.Raise();
    // Has to follow the merge, because TryDeleteRemoteAsync sets it to false.
    m_initialised = true;

    const engine::JsonValue local = GetData();
    // After a requested deletion the fetched profile isn't returned, as it is the one to be
    // deleted.
    if (!operation.remote.data.is_null() && !wasDeleted) {
        if (!local.is_null()) co_return operation.remote;
        co_return BuildErrorResponse<Response>(0, "Missing local player profile data");
    }
    if (local.is_null()) co_return BuildErrorResponse<Response>(0, "Unknown error");
    Response response;
    response.data = local;
    co_return response;
}

// --- saving and loading

engine::Task<bool> GMPlayerProfileService::TrySaveRemoteAsync(engine::JsonValue document) {
    const auto putting = PutRemoteAsync(document);
    const auto response = co_await putting;
    // A failed save is stored as unsent with the device's time, so that Decide can weigh it
    // against the backend's copy later.
    Save(std::move(document), response.WasError,
         response.WasError ? TimeService::ToEpochSeconds(m_timeService->UtcNow()) : response.updatedAt);
    OnSave.Raise();
    co_return !response.WasError;
}

engine::Task<GetPlayerProfileResponse> GMPlayerProfileService::TryLoadRemoteAsync(bool manualMergeMode,
                                                                                  ManualMerge manualMerge) {
    // Unsent changes are merged first, or the fetch below could return a profile without them.
    if (IsOnline() && Local() && Local()->SavedWhileOffline) {
        const auto merging = MergeAsync(manualMergeMode, std::move(manualMerge));
        co_await merging;
    }
    const auto fetching = GetRemoteAsync();
    auto response = co_await fetching;
    // What is still to be sent stays.
    const bool isDue = Local() && (Local()->SavedWhileOffline || Local()->DeleteRequested);
    if (response.WasError) {
        // The caller gets the stored copy in place of the error, with null data if there is none.
        response = {};
        response.data = GetData();
    } else if (Local() && !isDue) {
        // Without a stored copy the fetched profile is returned but not kept.
        Save(response.data, false, response.updated_at);
    }
    OnLoad.Raise();
    co_return response;
}

engine::Task<> GMPlayerProfileService::TryDeleteRemoteAsync() {
    const auto deleting = DeleteRemoteAsync();
    const auto response = co_await deleting;
    if (!response.WasError) {
        Reset();
    } else if (const PlayerProfileData* local = Local()) {
        PlayerProfileData marked = *local;
        // The mark makes Decide choose the deletion again at the next merge online; data and time
        // stay as they were.
        marked.DeleteRequested = true;
        Store(std::move(marked));
    }
    m_initialised = false;
    OnDelete.Raise();
}

// --- this device's copy

const PlayerProfileData* GMPlayerProfileService::Local() const {
    // The pointer leads into the store, so it should be fetched anew after Store, Reset or a wait.
    const auto& profile = m_stores.Get<PlayerProfileDataStore>().PlayerProfile();
    return profile ? &*profile : nullptr;
}

void GMPlayerProfileService::Save(engine::JsonValue document, bool isLocalSave, std::uint64_t updatedAt) {
    // The last value clears DeleteRequested, so saving a document withdraws a pending deletion.
    Store({isLocalSave, std::move(document), updatedAt, false});
}

void GMPlayerProfileService::Store(PlayerProfileData profile) {
    m_stores.Get<PlayerProfileDataStore>().SetPlayerProfile(std::move(profile));
    m_stores.Commit<PlayerProfileDataStore>();
}

// Null stands for no stored profile, and callers test for it.
engine::JsonValue GMPlayerProfileService::GetData() const { return Local() ? Local()->Data : engine::JsonValue(); }

std::uint64_t GMPlayerProfileService::GetLocalUpdatedAt() const { return Local() ? Local()->UpdatedAt : 0; }

// A profile that waits for its deletion counts as gone.
bool GMPlayerProfileService::ProfileExist() const { return Local() && !Local()->DeleteRequested; }

void GMPlayerProfileService::Reset() {
    m_initialised = false;
    m_stores.Delete<PlayerProfileDataStore>();
    m_stores.RegisterDeviceStorage<PlayerProfileDataStore>();
}

void GMPlayerProfileService::SwitchPlayerWithRemoteState(const GetPlayerProfileResponse& remote) {
    m_initialised = false;
    // Stored as already sent and with the backend's time, so a merge with the same profile finds
    // equal times and asks nothing.
    Save(remote.data, false, remote.updated_at);
}

}  // namespace Velmora
