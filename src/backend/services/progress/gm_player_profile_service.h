#pragma once

#include <functional>
#include <string>

#include "backend/models/player_state_models.h"
#include "backend/services/progress/player_profile_data_store.h"
#include "backend/services/session_service.h"
#include "engine/base/event.h"

namespace Velmora {

// What other players may see of the player: a free document, kept here and at the backend. What could not be sent is
// sent by the next merge, a deletion too.
class GMPlayerProfileService : public SessionService {
public:
    // Which copy is out of date, and whether the player has a say in it.
    struct MergeOperation {
        bool DeleteRequested = false, LocalOutdated = false, RemoteOutdated = false, AskPlayer = false;
        engine::JsonValue local;
        GetPlayerProfileResponse remote;
    };
    using ManualMerge = std::function<void(const MergeOperation&)>;

    GMPlayerProfileService(GameManagerService* gameManagerService, TimeService* timeService,
                           RouteDispatcher* routeDispatcher);

    engine::Event<> OnInit, OnSave, OnLoad, OnDelete, OnDeleteRemote;
    engine::Event<bool, bool> OnGet;  // was there an error, was it that there is no profile
    engine::Event<bool> OnPut;        // was there an error

    engine::Task<GetPlayerProfileResponse> InitialiseAsync(bool manualMergeMode, ManualMerge manualMerge);
    bool Initialised() const { return m_initialised; }
    void Uninitialise() { m_initialised = false; }
    // With manualMergeMode a merge that the player has a say in goes to the callback, which may call PerformMergeAsync.
    engine::Task<MergeOperation> MergeAsync(bool manualMergeMode, ManualMerge manualMerge);
    engine::Task<> PerformMergeAsync(MergeOperation operation);

    // True when the backend has it; it is kept here in any case.
    engine::Task<bool> TrySaveRemoteAsync(engine::JsonValue document);
    // The backend's profile, or this device's when the backend can't be asked.
    engine::Task<GetPlayerProfileResponse> TryLoadRemoteAsync(bool manualMergeMode, ManualMerge manualMerge);
    engine::Task<> TryDeleteRemoteAsync();

    engine::Task<GetPlayerProfileResponse> GetRemoteAsync() { return GetPlayerProfileById(PlayerId()); }
    engine::Task<GetPlayerProfileResponse> GetRemoteAsync(OtherPlayer player);
    engine::Task<GetPlayerProfileResponse> GetPlayerProfileById(std::string playerId) {
        return GetRemoteAsync({std::move(playerId), nullptr});
    }
    engine::Task<PutPlayerProfileResponse> PutRemoteAsync(engine::JsonValue document);
    engine::Task<DeletePlayerProfileResponse> DeleteRemoteAsync();

    // This device's copy; null when there is none.
    engine::JsonValue GetData() const;
    std::uint64_t GetLocalUpdatedAt() const;
    bool ProfileExist() const;

    void Reset();
    void SwitchPlayer() { Reset(); }
    void SwitchPlayerWithRemoteState(const GetPlayerProfileResponse& remote);

private:
    const PlayerProfileData* Local() const;
    void Save(engine::JsonValue document, bool isLocalSave, std::uint64_t updatedAt);
    void Store(PlayerProfileData profile);
    MergeOperation Decide(GetPlayerProfileResponse remote) const;

    mutable DataStoreManager m_stores;
    bool m_initialised = false;
};

}  // namespace Velmora
