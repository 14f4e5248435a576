/*
 * Fetches the backend's save, weighs it against the one in the shared PlayerStateRecord, and then
 * either writes the backend's document into the record or uploads what the record holds.
 * Synchronise does this when the game starts or loads; Save takes it up later through Compare or
 * Send. Both Fetch and Put go through Exchange, whose Answer carries the tag that guards the next
 * upload. m_isCompared says that both sides were seen to agree, and m_isContested stops Save until
 * a decision is settled. Work given to a worker captures the record by shared pointer, never the
 * service itself.
 */
#include "backend/services/progress/gm_player_state_service.h"

#include <utility>

#include "backend/models/player_state_models.h"
#include "backend/services/progress/player_state_merge.h"
#include "backend/time/time_service.h"
#include "backend/transport/backend_log.h"
#include "backend/transport/gm_exceptions.h"
#include "content/packs/hash_utils.h"

namespace Velmora {

using engine::FileState;

namespace {

// Tries the date form of the documents first and the HTTP header form second. A text that neither
// parser takes yields 0, the same value that an Answer without any date carries.
std::uint64_t ToSeconds(const std::string& time) {
    if (const auto parsed = DateTime::FromText(time)) return TimeService::ToEpochSeconds(parsed->ToUtc());
    if (const auto parsed = engine::ParseHttpDate(time)) return TimeService::ToEpochSeconds(DateTime::From(*parsed));
    return 0;
}

// A tag stands in quotes.
std::string ReadTag(std::string header) {
    // Servers in between mark the tags of what they compress; the backend knows them without.
    if (header.starts_with("W/")) header.erase(0, 2);
    // The quoted tag is decoded as a JSON string: W/"abc" loses its mark above and becomes abc
    // here. A tag without quotes doesn't parse and is returned as it came.
    const auto text = SerialisationUtils::TryDeserialize<std::string>(header);
    return text.HasException() ? header : text.Data;
}

// A null document has two meanings: with isOfUse true the backend holds nothing, with isOfUse
// false it holds something that can't be read. Callers that want to replace the backend's copy
// have to look at both.
struct ReadSave {
    BackendSave save;
    bool isOfUse = true;  // false: there is one, but only a later version of the game can go on with it
};

// No model, or one whose data is null, counts as "no save" and keeps its tag and time. The version
// is judged before the document is read, and reading is tried even when it is too new, so a
// document can come back together with isOfUse false.
ReadSave ReadDocument(const PlayerStateGetModel* model, std::string etag, std::uint64_t updatedAt) {
    ReadSave read{{nullptr, std::move(etag), updatedAt}};
    if (!model || model->data.is_null()) return read;
    PlayerStateData data;
    data.Data = engine::FormatJson(model->data);
    read.isOfUse = !data.IsTooNew();
    try {
        read.save.document = std::make_shared<PlayerDataObj>(PlayerStateSaveVersionUtils::ReadDocument(model->data));
    } catch (const engine::DataError& error) {
        BackendLog().Warn(std::string("The backend's save can't be read: ") + error.what());
        read.isOfUse = false;
    }
    return read;
}

// For backends that give no tags.
bool IsSameSave(const MergeOperation& operation) {
    const auto &mine = operation.local, &theirs = operation.remote;
    // Device and save number decide, the content isn't compared: number 7 of one device on both
    // sides is the same save, 7 against 8 is not.
    return mine && theirs && mine->m_deviceID == theirs->m_deviceID && mine->SaveNumber() == theirs->SaveNumber();
}

// For a save that takes the place of the copy with this tag. A backend that gives no tags can't be held to it.
engine::Headers InPlaceOf(const std::string& tag) {
    // Serialising puts back the quotes that ReadTag took off, so abc goes out as "abc". An empty
    // tag gives no header at all, and the upload is then unconditional.
    return tag.empty() ? engine::Headers() : engine::Headers{{"If-Match", Json::Serialize(tag)}};
}
// For a save that takes nobody's place.
const engine::Headers k_whereNoneIs{{"If-None-Match", "*"}};

}  // namespace

GMPlayerStateService::GMPlayerStateService(GameManagerService* gameManagerService, TimeService* timeService,
                                           RouteDispatcher* routeDispatcher, DataStore* dataStore,
                                           std::shared_ptr<PlayerStateRecord> record)
    : SessionService(gameManagerService, timeService, routeDispatcher, dataStore), m_record(std::move(record)) {
    // The clock holds the raw pointer, so the time service has to live as long as the clock is
    // set.
    m_record->SetClock([timeService] { return TimeService::ToEpochSeconds(timeService->UtcNow()); });
}

// The record is shared and may outlive this service, so it must not keep a clock that reaches into
// the time service.
GMPlayerStateService::~GMPlayerStateService() { m_record->SetClock(nullptr); }

// --- the parts of other services

void GMPlayerStateService::RegisterDataProvider(IPlayerStateProvider& provider) {
    m_providers[provider.Name()] = &provider;
    // The loop in Initialise has already run for a provider that registers late, so it is
    // initialised here.
    if (m_initialised) provider.Initialise();
}

void GMPlayerStateService::SaveInternalData(SavedModelMap& internalData) {
    for (const auto& [name, provider] : m_providers) internalData[name] = provider->GetStateData();
}

void GMPlayerStateService::LoadInternalData(const SavedModelMap& internalData) {
    for (const auto& [name, provider] : m_providers) {
        // Clearing happens even when the save has nothing under this name; otherwise the provider
        // would go on with the state of the save before.
        provider->Clear();
        const engine::JsonValue* data = internalData.Find(name);
        if (data) provider->LoadStateData(data->is_object() ? data : nullptr);
    }
}

// --- which side has gone on

engine::Task<bool> GMPlayerStateService::Initialise(bool manualMerge, OnConflict onConflict, bool forceOffline) {
    // Once initialised, a further call does nothing and reports no conflict until Uninitialise is
    // called.
    if (m_initialised) co_return false;
    for (const auto& [name, provider] : m_providers) provider->Initialise();
    bool isConflict = false;
    if (!forceOffline) {
        const auto synchronising = Synchronise(manualMerge, std::move(onConflict));
        isConflict = co_await synchronising;
    }
    OnInit.Raise();
    m_initialised = true;
    co_return isConflict;
}

void GMPlayerStateService::Uninitialise() {
    m_initialised = false;
    // An answer asked ahead belongs to the player of that moment and must not be compared with the
    // save of the next one. The record itself is left alone here; Reset deletes it separately.
    m_askedAhead = {};
    m_isContested = m_isCompared = m_hasGivenUpProgress = false;
    m_takenOverSave.clear();
    m_dataStore->PlayerState = nullptr;
    m_dataStore->PlayerStateEtag.clear();
    m_dataStore->PlayerStateUpdatedAt = 0;
}

engine::Task<bool> GMPlayerStateService::Synchronise(bool manualMerge, OnConflict onConflict) {
    // Taking the answer out of the member uses it up: the next comparison fetches anew instead of
    // judging by an old copy.
    const engine::Task<Answer> askedAhead = std::exchange(m_askedAhead, {});
    if (!askedAhead.IsValid() && !IsOnline()) co_return false;
    const auto fetching = askedAhead.IsValid() ? askedAhead : Fetch(PlayerId(), nullptr);
    const Answer answer = co_await fetching;
    // Exchange reports a 404 as an error too, so "there is no save" has to be told apart from
    // "nobody answered" before the error is looked at.
    const bool hasNone = answer.statusCode == 404;
    // Without an answer the game goes on with this device's save; it may be newer than what was fetched before.
    if (answer.wasError && !hasNone) co_return false;
    // Settle reads these three values later, so they have to be in place before any decision is
    // made or shown to the player. After a 404 they are all empty.
    m_dataStore->PlayerState = answer.body;
    m_dataStore->PlayerStateEtag = answer.etag;
    m_dataStore->PlayerStateUpdatedAt = answer.updatedAt;

    if (hasNone) {
        const auto beginning = Begin();
        co_await beginning;
        co_return false;
    }
    struct Decision {
        MergeOperation operation;
        bool isPossible = false;
    };
    const auto deciding = engine::OnWorker([record = m_record, answer]() -> Decision {
        const ReadSave remote = ReadDocument(answer.body.get(), answer.etag, answer.updatedAt);
        const FileState state = record->ReadOnce();
        // A damaged record is given up only when a usable save from the backend can take its
        // place. Otherwise the empty Decision leaves isPossible false, which sets m_isContested
        // below and keeps Save from sending anything.
        if (state == FileState::Damaged && remote.save.document && remote.isOfUse) record->GiveUp();
        else if (state != FileState::Whole && state != FileState::Missing) return {};
        const auto local = record->Current().data;
        // A local save from a later version of the game ends the same way: it is neither replaced
        // nor sent by Save.
        if (local && local->IsTooNew()) return {};
        return {DecideMerge(local.get(), remote.save), remote.isOfUse};
    });
    const Decision decision = co_await deciding;
    const MergeOperation& operation = decision.operation;
    m_isContested = !decision.isPossible;
    if (manualMerge && operation.askPlayer && operation.remote) {
        // Holds back Save until the player has chosen. Settle, reached directly or through
        // PerformMerge, takes the flag back.
        m_isContested = true;
        if (onConflict) onConflict(operation);
        co_return true;
    }
    if (!decision.isPossible) co_return false;
    const auto merging = PerformMerge(operation);
    co_await merging;
    co_return false;
}

// The player is new at the backend, or it has lost his save, or only says so.
engine::Task<> GMPlayerStateService::Begin() {
    const auto reading = engine::OnWorker([record = m_record] {
        const auto save = record->ReadOnce() == FileState::Whole ? record->Current().data : nullptr;
        return save && !save->IsTooNew() ? save : nullptr;
    });
    const auto save = co_await reading;
    if (save && IsSaidToBeLost(*save)) co_return;
    // A save without a tag isn't tied to any copy at the backend, so there is nothing to compare
    // it with. One with a tag stays out of step until Send has the backend's confirmation.
    if (!save || save->Etag.empty()) ComeIntoStep();
    // With tag abc the first upload asks for If-Match "abc", which a backend without a save
    // refuses. Send then looks again, gets the 404, and repeats the upload with If-None-Match: *.
    // The start of the game doesn't wait for this.
    if (save) Send(m_record->Current(), save->Etag).Forget();
}

// Another device may have gone on from what the backend had. So nothing old is sent in its place; the next change finds
// out what is there.
bool GMPlayerStateService::IsSaidToBeLost(const PlayerStateData& save) {
    // The tag shows that the backend once had a copy, the flag that nothing was added here since.
    // Tag abc with unsent changes gives false, so that save is still uploaded.
    return !save.Etag.empty() && !save.SavedWhileOffline;
}

// With no save on this device there is nothing that could differ, so that counts as in step.
bool GMPlayerStateService::IsInStep() const { return !m_record->Current().data || (m_isCompared && !m_isContested); }

engine::Task<std::string> GMPlayerStateService::FindSaveOfAnotherDevice() {
    if (!m_record->Current().data) co_return "";
    const auto fetching = Fetch(PlayerId(), nullptr);
    const Answer theirs = co_await fetching;
    // The game may have saved meanwhile, and that save may be the one that was found.
    const auto save = m_record->Current().data;
    if (!save || theirs.statusCode == 404) co_return "";
    if (theirs.wasError) throw GMAPIException(theirs.errorMessage, nullptr, "", "", theirs.statusCode);
    if (!theirs.etag.empty() && theirs.etag == GetLocalETag()) co_return "";
    // It may be a save of ours whose answer got lost.
    const auto comparing = engine::OnWorker([theirs, save] {
        const ReadSave read = ReadDocument(theirs.body.get(), theirs.etag, theirs.updatedAt);
        // What can't be read here can't be shown to be ours, so it counts as another device's.
        if (!read.save.document) return true;
        const PlayerDataObj mine = save->Document();
        // If this device is at number 12, its own number 11 or 12 at the backend is an earlier
        // upload and no finding. Its number 13, or any number of a different device, is one.
        return read.save.document->m_deviceID != mine.m_deviceID ||
               read.save.document->SaveNumber() > mine.SaveNumber();
    });
    if (!co_await comparing) co_return "";
    // Exchange gives each body a digest; an answer without a body can be named only by its tag.
    co_return theirs.body ? theirs.body->digest : theirs.etag;
}

void GMPlayerStateService::ComeIntoStep() {
    m_isContested = false;
    // Both flags are set before the event, so its handlers already find IsInStep true. The
    // exchange makes sure that it is raised on the change and not again while the state lasts.
    if (!std::exchange(m_isCompared, true)) OnInStep.Raise();
}

// Works on what Synchronise left in the data store, so a fetch must have come first. Flags change
// at once, on the caller's side; the returned function touches the record alone and holds its own
// copies, so it can run on a worker.
std::function<void()> GMPlayerStateService::Settle(const MergeOperation& operation) {
    const std::string etag = m_dataStore->PlayerStateEtag;
    const auto model = m_dataStore->PlayerState;
    const bool isTakenOver = operation.localOutdated && model && !model->data.is_null();
    // Every start fetches the backend's copy, also the one that this device knows.
    const bool isKnown = etag.empty() ? IsSameSave(operation) : etag == GetLocalETag();
    if (isTakenOver && !isKnown) m_takenOverSave = model->digest;
    if (operation.remoteOutdated) m_isContested = m_isCompared = false;  // until the backend has heard of it
    else ComeIntoStep();
    if (isTakenOver) {
        // Counts only when the player had changes here and the other side had gone on too. Once
        // true it stays so until Uninitialise.
        m_hasGivenUpProgress |= operation.localChanged && !operation.isOneSided;
        // The save number is drawn now, when the decision is made, and not when the function gets
        // to run.
        return [record = m_record, number = m_record->NextNumber(), etag, model,
                updatedAt = m_dataStore->PlayerStateUpdatedAt] {
            record->Write(PlayerStateData{false, engine::FormatJson(model->data), etag, updatedAt}, number);
        };
    }
    if (!operation.remoteOutdated) return nullptr;
    // Should the upload fail, the decision holds all the same.
    return [record = m_record, etag, theirs = operation.remote] {
        record->Succeed(etag, theirs ? ProgressMark::Of(*theirs) : ProgressMark());
    };
}

engine::Task<> GMPlayerStateService::PerformMerge(MergeOperation operation) {
    const std::function<void()> store = Settle(operation);
    if (!store) co_return;
    const auto storing = engine::OnWorker(store);
    co_await storing;
    // Has to come after the storing: Save reads the document and the tag from the record, and that
    // tag becomes the condition of the upload.
    if (operation.remoteOutdated) Save().Forget();
}

// Compares on each call, whether or not the service is initialised. A null result means a conflict
// given to the callback, no save, or one from a later version.
engine::Task<std::shared_ptr<PlayerDataObj>> GMPlayerStateService::Load(bool manualMerge, OnConflict onConflict,
                                                                        bool forceOffline) {
    if (!forceOffline) {
        const auto synchronising = Synchronise(manualMerge, std::move(onConflict));
        if (co_await synchronising) co_return nullptr;
    }
    const auto reading = engine::OnWorker([record = m_record]() -> std::shared_ptr<PlayerDataObj> {
        // Synchronise may have returned before it read the record, when offline or without an
        // answer, so reading is ensured here.
        record->ReadOnce();
        const auto save = record->Current().data;
        return save && !save->IsTooNew() ? std::make_shared<PlayerDataObj>(save->Document()) : nullptr;
    });
    const auto document = co_await reading;
    // Raised even when there is no document, and before the providers receive their parts of it.
    OnLoad.Raise();
    if (document) LoadInternalData(document->internalData);
    co_return document;
}

engine::Task<> GMPlayerStateService::UpdateRecord() {
    // There is no callback to ask, so a conflict is settled by the flags that DecideMerge sets.
    const auto initialising = Initialise(false, nullptr);
    co_await initialising;
}

// --- saving

engine::Task<bool> GMPlayerStateService::Save() {
    // One snapshot supplies both document and tag, so a save made during the upload can't mix with
    // them. True means that the backend is known to have the save; with nothing unsent, Compare
    // finds that out.
    const PlayerStateRecord::Save save = m_record->Current();
    if (!save.data || !IsOnline() || m_isContested) co_return false;
    if (!save.data->SavedWhileOffline) {
        const auto comparing = Compare(save.data->Etag);
        co_return co_await comparing;
    }
    const auto sending = Send(save, save.data->Etag);
    co_return co_await sending;
}

engine::Task<bool> GMPlayerStateService::Compare(std::string etag) {
    if (m_isCompared) co_return true;
    const std::string player = PlayerId();
    const auto fetching = Fetch(player, nullptr);
    const Answer theirs = co_await fetching;
    // Meanwhile a later save may have been sent, or the game may have gone on as another player.
    if (m_isCompared || PlayerId() != player) co_return m_isCompared;
    // The record is read again because the game may have saved during the request. A save with
    // unsent changes or without a tag is uploaded; otherwise nothing is sent in place of the
    // missing copy.
    if (theirs.statusCode == 404) {
        const PlayerStateRecord::Save save = m_record->Current();
        if (!save.data || IsSaidToBeLost(*save.data)) co_return false;
        const auto sending = Send(save, save.data->Etag);
        co_return co_await sending;
    }
    if (theirs.wasError) co_return false;
    if (theirs.etag == etag) ComeIntoStep();
    else m_isContested = true;
    co_return !m_isContested;
}

// Finds the condition, waits until the player's files are stored, uploads, and confirms the save
// in the record. Each wait may span a change of player, so the id from the start is checked again
// before anything is sent or recorded.
engine::Task<bool> GMPlayerStateService::Send(PlayerStateRecord::Save save, std::string etag) {
    const std::string player = PlayerId();
    // A save that was never compared with the backend's must not replace it unseen.
    std::optional<engine::Headers> condition = etag.empty() ? std::nullopt : std::optional(InPlaceOf(etag));
    // No value means that the save must not be sent; empty headers mean that it may go without a
    // condition.
    if (!condition) {
        const auto finding = FindEarlierCopy(save.data, m_isCompared);
        condition = co_await finding;
    }
    if (!condition) co_return false;
    if (!condition->contains("If-Match")) {
        const auto beginning = engine::OnWorker([record = m_record, save] { record->BeginFirstUpload(save); });
        co_await beginning;
    }
    // After a kill this device must know what the backend heard of it.
    const auto storing = engine::PlayerFiles::WhenStored();
    const bool isStored = co_await storing;
    if (!isStored || PlayerId() != player) co_return false;
    const auto putting = Put(save.data->Data.Get(), *condition);
    Answer answer = co_await putting;
    // If an upload in place of abc was stored as def but its answer was lost, the next one is
    // refused with 412. FindEarlierCopy recognises this device's save, and the upload is repeated
    // once in place of def.
    if ((answer.statusCode == 412 || answer.statusCode == 404) && PlayerId() == player) {
        // What is in the way may be an earlier save of ours whose answer got lost.
        const auto finding = FindEarlierCopy(save.data, true);
        condition = co_await finding;
        if (!condition) co_return false;
        const auto resending = Put(save.data->Data.Get(), *condition);
        answer = co_await resending;
    }
    if (!answer.wasError && answer.etag.empty() && PlayerId() == player) {
        // Anybody in between can say yes; and without its tag the save would be taken for somebody else's next time.
        const auto looking = FindAgain(save.data);
        answer = co_await looking;
    }
    // Meanwhile the game may have gone on as another player.
    if (answer.wasError || PlayerId() != player) co_return false;
    ComeIntoStep();
    m_dataStore->PlayerStateEtag = answer.etag;
    m_dataStore->PlayerStateUpdatedAt = answer.updatedAt;
    // Confirm is told which save was sent, since the record may hold a later one by now.
    const auto confirming =
        engine::OnWorker([record = m_record, save, answer] { record->Confirm(save, answer.etag, answer.updatedAt); });
    co_await confirming;
    OnSave.Raise();
    co_return true;
}

// Turns a copy that isn't exactly this save into an error, so Send can't confirm something the
// backend doesn't have. Device and number must both be equal; a later number of the same device
// doesn't do.
engine::Task<GMPlayerStateService::Answer> GMPlayerStateService::FindAgain(
    std::shared_ptr<const PlayerStateData> save) {
    const auto fetching = Fetch(PlayerId(), nullptr);
    Answer theirs = co_await fetching;
    if (theirs.wasError) co_return theirs;
    const auto comparing = engine::OnWorker([theirs, save] {
        const ReadSave read = ReadDocument(theirs.body.get(), theirs.etag, theirs.updatedAt);
        if (!read.isOfUse || !read.save.document) return false;
        const PlayerDataObj mine = save->Document();
        return read.save.document->m_deviceID == mine.m_deviceID &&
               read.save.document->SaveNumber() == mine.SaveNumber();
    });
    theirs.wasError = !co_await comparing;
    co_return theirs;
}

engine::Task<std::optional<engine::Headers>> GMPlayerStateService::FindEarlierCopy(
    std::shared_ptr<const PlayerStateData> save, bool mayBeOurs) {
    const std::string player = PlayerId();
    const auto fetching = Fetch(player, nullptr);
    const Answer theirs = co_await fetching;
    // What is found concerns nobody else who plays here meanwhile.
    if (PlayerId() != player) co_return std::nullopt;
    // Has to stand before the error check, because a 404 comes as an error too.
    if (theirs.statusCode == 404) co_return k_whereNoneIs;
    // Without an answer m_isContested stays unset, so a later Save may try again. A foreign copy
    // sets it below and stops Save until a merge.
    if (theirs.wasError) co_return std::nullopt;
    const auto comparing = engine::OnWorker([theirs, save, mayBeOurs] {
        const ReadSave read = ReadDocument(theirs.body.get(), theirs.etag, theirs.updatedAt);
        if (!read.isOfUse || !read.save.document) return false;
        const bool isFromHere = read.save.document->m_deviceID == save->Document().m_deviceID;
        // The device alone is proof only if mayBeOurs allows it. Otherwise the backend's copy must
        // carry the very mark that this save keeps as its common point.
        return (mayBeOurs && isFromHere) || ProgressMark::Of(*read.save.document) == save->Common;
    });
    // The tag just seen becomes the condition, so a copy that arrives between this look and the
    // upload is not replaced unseen.
    if (co_await comparing) co_return InPlaceOf(theirs.etag);
    m_isContested = true;
    co_return std::nullopt;
}

// --- requests

engine::Task<GetRemotePlayerStateResult> GMPlayerStateService::GetRemote() { return GetRemote({PlayerId(), nullptr}); }

engine::Task<GetRemotePlayerStateResult> GMPlayerStateService::GetRemote(OtherPlayer player) {
    const auto fetching = Fetch(player.PlayerID, player.signedBy);
    const Answer answer = co_await fetching;
    // Goes to the caller alone: neither the record nor the data store changes. The time stays the
    // backend's text, which SwitchPlayerWithRemoteState turns into seconds.
    GetRemotePlayerStateResult result;
    result.wasError = answer.wasError;
    result.statusCode = answer.statusCode;
    result.etag = answer.etag;
    if (answer.body) {
        result.data = answer.body->data;
        result.updatedAt = answer.body->last_modified;
    }
    co_return result;
}

engine::Task<GMPlayerStateService::Answer> GMPlayerStateService::Fetch(std::string playerId,
                                                                       std::shared_ptr<GMCAuthenticator> signedBy) {
    RouteRequest request;
    // A new player has no save, so a 404 is an ordinary answer here.
    request.expectedErrors = {404};
    request.signedBy = std::move(signedBy);
    const auto exchanging = Exchange(RouteKeys::GetPlayerState, MethodType::GET, playerId, std::move(request));
    Answer answer = co_await exchanging;
    if (!answer.wasError && answer.etag.empty() && (!answer.body || answer.body->data.is_null())) {
        // Neither a save, nor a word that there is none.
        answer.wasError = true;
        // Status 0 keeps callers from taking this for the 404 on which they would begin anew or
        // upload.
        answer.statusCode = 0;
        answer.errorMessage = "The answer is empty";
    }
    OnGet.Raise(answer.wasError, answer.statusCode == 404);
    co_return answer;
}

engine::Task<GMPlayerStateService::Answer> GMPlayerStateService::Put(std::string document, engine::Headers condition) {
    RouteRequest request;
    // The document is joined in as text, so it must already be valid JSON: {"a":1} becomes
    // {"data":{"a":1}}.
    request.body = R"({"data":)" + document + "}";
    request.headers = std::move(condition);
    request.expectedErrors = {404};  // what it was to replace is gone
    const auto exchanging = Exchange(RouteKeys::PutPlayerState, MethodType::PUT, PlayerId(), std::move(request));
    const Answer answer = co_await exchanging;
    OnPut.Raise(answer.wasError);
    // A 412 is the condition doing its work, and Send deals with it, so it isn't logged as an
    // error.
    if (answer.wasError && answer.statusCode != 412) BackendLog().Error(answer.errorMessage);
    co_return answer;
}

// Progress is long: unlike other answers, these are read by a worker.
engine::Task<GMPlayerStateService::Answer> GMPlayerStateService::Exchange(RouteKeys key, MethodType method,
                                                                          std::string playerId, RouteRequest request) {
    // An Answer starts out as an error, so each early return below reports a failure; the flag is
    // cleared only after the body has been read.
    Answer answer;
    answer.errorMessage = k_clientIsOffline;
    if (!IsOnline()) co_return answer;
    request.outboundContentType = PlayerStateGetModel::k_contentType;
    HttpResponse response;
    try {
        const auto performing = m_routeDispatcher->PerformRoute(
            Route(key, method, "/player-state/" + playerId, {std::string(PlayerStateGetModel::k_contentType)}),
            std::move(request));
        response = co_await performing;
    } catch (const std::exception& error) {
        answer.errorMessage = error.what();
        co_return answer;
    }
    answer.statusCode = response.ResultCode;
    answer.errorMessage = response.Success() ? "" : MessageOf(response);
    if (!response.Success()) co_return answer;

    const auto reading =
        engine::OnWorker([text = response.Body.value_or("")]() -> std::shared_ptr<PlayerStateGetModel> {
            // An empty body is no error at this point; Fetch decides whether the answer says
            // enough.
            if (text.empty()) return nullptr;
            auto model = Json::Deserialize<PlayerStateGetModel>(text, "the backend's save");
            // Taken from the parsed and newly formatted data, so different spacing in the response
            // doesn't change the digest.
            model.digest = Content::HashUtils::GetMD5HashStringForBytes(engine::FormatJson(model.data));
            return std::make_shared<PlayerStateGetModel>(std::move(model));
        });
    try {
        answer.body = co_await reading;
    } catch (const engine::DataError& error) {
        // Some server in between answers with a page of its own.
        answer.statusCode = 0;
        answer.errorMessage = error.what();
        co_return answer;
    }
    answer.wasError = false;
    if (const std::string* tag = engine::FindHeader(response.Headers, "ETag")) answer.etag = ReadTag(*tag);
    const std::string* header = engine::FindHeader(response.Headers, "LastModified");
    if (!header) header = engine::FindHeader(response.Headers, "Last-Modified");
    // The document's own time comes first; the header serves only an answer without a body.
    if (answer.body) answer.updatedAt = ToSeconds(answer.body->last_modified);
    else if (header) answer.updatedAt = ToSeconds(*header);
    co_return answer;
}

// --- this device's copy

engine::JsonValue GMPlayerStateService::GetLocalData() const {
    const auto save = m_record->Current().data;
    return save ? engine::ParseJson(save->Data.Get(), "the save document") : engine::JsonValue();
}

bool GMPlayerStateService::IsDue() const {
    const auto save = m_record->Current().data;
    return save && save->SavedWhileOffline;
}

std::string GMPlayerStateService::GetLocalETag() const {
    const auto save = m_record->Current().data;
    return save ? save->Etag : "";
}

void GMPlayerStateService::SetLocalETag(const std::string& tag) {
    // Set on both sides, so that GetRemoteETag and GetLocalETag name the same copy afterwards.
    m_dataStore->PlayerStateEtag = tag;
    m_record->SetETag(tag);
}

std::string GMPlayerStateService::GetRemoteETag() const { return m_dataStore->PlayerStateEtag; }

void GMPlayerStateService::Reset() {
    Uninitialise();
    m_record->Delete();
}

void GMPlayerStateService::SwitchPlayerWithRemoteState(const GetRemotePlayerStateResult& remote) {
    Uninitialise();
    // This device's save stays, but its tag and common mark are emptied. As the flags were just
    // reset, it isn't in step until the backend has been asked.
    if (remote.data.is_null()) return m_record->Succeed("", {});
    m_record->Write(PlayerStateData{false, engine::FormatJson(remote.data), remote.etag, ToSeconds(remote.updatedAt)},
                    m_record->NextNumber());
    // What was just written is the backend's own copy, so no further comparison is needed.
    ComeIntoStep();
}

}  // namespace Velmora
