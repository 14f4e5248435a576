#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "backend/services/session_service.h"
#include "core/persistence/conflicts/conflict_resolution_interfaces.h"
#include "core/persistence/player_state/player_state_backend.h"
#include "core/persistence/player_state/player_state_record.h"
#include "engine/base/event.h"

namespace Velmora {

// Another service's own part of the player's save. It must outlive the player-state service.
class IPlayerStateProvider {
public:
    virtual ~IPlayerStateProvider() = default;
    virtual std::string Name() const = 0;
    virtual void Initialise() = 0;
    virtual engine::JsonValue GetStateData() = 0;
    // After Clear, when the save holds something under this name; none when that is no object.
    virtual void LoadStateData(const engine::JsonValue* data) = 0;
    virtual void Clear() = 0;
};

// The backend's copy of a save.
struct GetRemotePlayerStateResult {
    engine::JsonValue data;  // the document; null when there is none
    std::string updatedAt, etag;
    bool wasError = false;
    int statusCode = 0;
};

// Keeps the player's progress in step between this device and the backend. The game saves into the PlayerStateRecord;
// this service sends what lies there and, at the start, finds out which side has gone on. A tag guards every upload:
// progress that another device made meanwhile is never written over without a decision.
//
//     service.Initialise(true, onConflict);  // once, before the record is read; onConflict ends in PerformMerge
//     service.Save();                        // whenever the record holds something new
class GMPlayerStateService : public SessionService, public IPlayerStateBackend {
public:
    using OnConflict = IConflictBackend::OnConflict;

    GMPlayerStateService(GameManagerService* gameManagerService, TimeService* timeService,
                         RouteDispatcher* routeDispatcher, DataStore* dataStore,
                         std::shared_ptr<PlayerStateRecord> record);
    ~GMPlayerStateService() override;

    engine::Event<> OnInit, OnSave, OnLoad, OnInStep;
    engine::Event<bool, bool> OnGet;  // was there an error, was it that the backend has no save
    engine::Event<bool> OnPut;        // was there an error

    void RegisterDataProvider(IPlayerStateProvider& provider);

    // Asks for the backend's copy before anybody needs it. The next comparison takes that answer, even if the line has
    // gone meanwhile.
    void AskAhead() { m_askedAhead = Fetch(PlayerId(), nullptr); }
    bool HasAskedAhead() const { return m_askedAhead.IsValid(); }
    // Compares both copies and brings the older one up to date. With manualMerge a real conflict goes to the callback
    // instead, and the result is true.
    engine::Task<bool> Initialise(bool manualMerge, OnConflict onConflict, bool forceOffline = false);
    bool Initialised() const { return m_initialised; }
    void Uninitialise();
    // Carries out what the flags of the operation say. What the backend lacks is sent afterwards: a player whose game
    // is starting doesn't wait for a slow one to take what he has anyway.
    engine::Task<> PerformMerge(MergeOperation operation);
    // The first half of it, for those who store more along with it: what the returned function stores is the decision,
    // and Save then tells the backend. None when there is nothing to store.
    std::function<void()> Settle(const MergeOperation& operation);
    // Since the game started, the backend's save was seen to be the one that this device goes on from. Whatever belongs
    // to the progress waits for that; OnInStep tells when it comes true.
    bool IsInStep() const;
    // Since the game started, the backend's save took the place of one with which the player had got on here.
    bool HasGivenUpProgress() const { return m_hasGivenUpProgress; }
    // A digest of the other device's save that took the place of this one's since the game started; empty for none.
    const std::string& TakenOverSave() const { return m_takenOverSave; }
    // The same of the one that the backend has got from another device since this one went on from its save. Throws
    // GMAPIException when the backend doesn't tell.
    engine::Task<std::string> FindSaveOfAnotherDevice();
    // The document to go on with; none when there is no save, or when a conflict went to the callback.
    engine::Task<std::shared_ptr<PlayerDataObj>> Load(bool manualMerge, OnConflict onConflict,
                                                      bool forceOffline = false);

    // IPlayerStateBackend
    engine::Task<> UpdateRecord() override;
    engine::Task<bool> Save() override;
    void SaveInternalData(SavedModelMap& internalData) override;
    void LoadInternalData(const SavedModelMap& internalData) override;

    engine::Task<GetRemotePlayerStateResult> GetRemote();
    engine::Task<GetRemotePlayerStateResult> GetRemote(OtherPlayer player);
    // The save on this device; null when there is none.
    engine::JsonValue GetLocalData() const;
    // There is a save that the backend hasn't got.
    bool IsDue() const;
    std::string GetLocalETag() const;
    // The save on this device counts as the one that the backend has under this tag.
    void SetLocalETag(const std::string& tag);
    std::string GetRemoteETag() const;

    // Forget the save of a player who is not this device's any more.
    void Reset();
    void SwitchPlayer() { Reset(); }
    // Goes on with the save that another player had at the backend; when he had none, with this device's.
    void SwitchPlayerWithRemoteState(const GetRemotePlayerStateResult& remote);

private:
    struct Answer {
        bool wasError = true;
        int statusCode = 0;
        std::string errorMessage, etag;
        std::uint64_t updatedAt = 0;
        std::shared_ptr<PlayerStateGetModel> body;
    };

    // Brings both sides together; true when the conflict went to the callback.
    engine::Task<bool> Synchronise(bool manualMerge, OnConflict onConflict);
    engine::Task<> Begin();
    static bool IsSaidToBeLost(const PlayerStateData& save);
    void ComeIntoStep();
    // Whether the backend still has the copy with this tag; asked once.
    engine::Task<bool> Compare(std::string etag);
    // In place of the copy with this tag; empty when none is known.
    engine::Task<bool> Send(PlayerStateRecord::Save save, std::string etag);
    engine::Task<Answer> Fetch(std::string playerId, std::shared_ptr<GMCAuthenticator> signedBy);
    // The condition says what the backend must have for the save to be taken.
    engine::Task<Answer> Put(std::string document, engine::Headers condition);
    // The condition for a save that may replace what the backend has: nothing, a copy that the same device made, or
    // the one that it goes on from. None when another device has gone on, or nobody answers.
    engine::Task<std::optional<engine::Headers>> FindEarlierCopy(std::shared_ptr<const PlayerStateData> save,
                                                                 bool mayBeOurs);
    // This very save as the backend has it; an error when it hasn't.
    engine::Task<Answer> FindAgain(std::shared_ptr<const PlayerStateData> save);
    engine::Task<Answer> Exchange(RouteKeys key, MethodType method, std::string playerId, RouteRequest request);

    std::shared_ptr<PlayerStateRecord> m_record;
    engine::OrderedMap<std::string, IPlayerStateProvider*> m_providers;
    engine::Task<Answer> m_askedAhead;
    bool m_initialised = false;
    bool m_isContested = false;  // both sides have gone on: nothing is sent until that is decided
    bool m_isCompared = false;   // since the game started, both sides were the same once
    bool m_hasGivenUpProgress = false;
    std::string m_takenOverSave;
};

}  // namespace Velmora
