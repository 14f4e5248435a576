/*
 * Keeps the consent records and the backend in step. Update fetches the backend's list, lets Merge
 * judge it, and either hands the result to the callback or applies it through PerformMerge.
 * Uploads, whether they come from a noted answer, from Save or from a merge, go through
 * PutRemoteConsent, which keeps one task per category. The records are the shared state: Upload
 * reads from them what to send and clears SavedOffline there once the backend has accepted it.
 */
#include "backend/services/consent/gm_consent_service.h"

#include "backend/client/game_manager_service.h"
#include "backend/services/consent/crypt_lib.h"
#include "backend/time/time_service.h"
#include "backend/transport/url_utils.h"

namespace Velmora {

using PlayerConsent::ConsentValue;
using PlayerConsent::MergeOperation;

namespace {

// No secret: the page decrypts with the same.
constexpr const char* k_pageStartValue = "consent-page-v01";

// A category other than the three tested here is sent as the terms of service.
RouteKeys PutKeyOf(const std::string& category) {
    if (category == ConsentCategory::TARGETED_ADS) return RouteKeys::PutTargetedAdsConsent;
    if (category == ConsentCategory::TARGETED_SALES) return RouteKeys::PutTargetedSalesConsent;
    if (category == ConsentCategory::PUSH_NOTIFICATIONS) return RouteKeys::PutPushNotificationsConsent;
    return RouteKeys::PutTermsOfServiceConsent;
}

std::string VersionToSend(const std::string& category, const std::string& known) {
    // While no version is known, the first one is named: an address for the terms, v1 for the
    // rest.
    if (known != ConsentTypeData::k_noVersion) return known;
    return category == ConsentCategory::TERMS_OF_SERVICE ? Routes::TermsOfServiceDomain() + "/versioned/1.html" : "v1";
}

}  // namespace

GMConsentService::GMConsentService(GameManagerService* gameManagerService, TimeService* timeService,
                                   RouteDispatcher* routeDispatcher, DataStore* dataStore, ConsentRecords& records)
    : SessionService(gameManagerService, timeService, routeDispatcher, dataStore), m_records(records) {
    m_records.SetClock([timeService] { return TimeService::ToEpochSeconds(timeService->UtcNow()); });
    // Nobody waits for this upload. If it fails, SavedOffline isn't cleared and a later merge can
    // send the answer.
    m_records.OnAnswered.Add(this, [this](const std::string& category) { PutRemoteConsent(category).Forget(); });
}

// The clock holds a pointer to the time service, and the records are only referenced here, so they
// could otherwise call it after this service is gone.
GMConsentService::~GMConsentService() { m_records.SetClock(nullptr); }

// --- merging

engine::Task<> GMConsentService::Initialise(bool manualMerge, ManualMerge onConflict) {
    if (m_initialised) co_return;
    const auto updating = Update(manualMerge, std::move(onConflict));
    co_await updating;
    // Set even when Update stopped early because the client was offline or the list failed; Update
    // can still be called directly.
    m_initialised = true;
    OnInitialised.Raise();
}

void GMConsentService::Uninitialise() {
    m_initialised = false;
    m_dataStore->Consent = nullptr;
}

engine::Task<> GMConsentService::Update(bool manualMerge, ManualMerge onConflict) {
    if (!IsOnline()) co_return;
    const auto fetchingPage = GetRemoteConsent();
    GetRemoteConsentListResult list;
    std::optional<ConsentMap> known;
    // A list from before the player's latest answer would undo it.
    do {
        known = m_records.Consents();
        const auto fetchingList = GetRemoteConsentList();
        list = co_await fetchingList;
        if (list.WasError) co_return;
    } while (m_records.Consents() != known);
    co_await fetchingPage;
    // Without local answers there is nothing to compare: the list is taken over, OnMerged isn't
    // raised and nobody is asked.
    if (!m_records.Consents()) {
        m_records.Change([&list](ConsentMap& consents) { consents = PlayerConsent::TakeOver(list.requiredConsents); });
        co_return;
    }
    const MergeOperation operation = PlayerConsent::Merge(*m_records.Consents(), list.requiredConsents);
    OnMerged.Raise();
    // In manual mode one question holds back the whole operation, including the categories that
    // need none, until PerformMerge is called with it.
    if (manualMerge && operation.GetFinalAskPlayer()) {
        if (onConflict) onConflict(operation);
        co_return;
    }
    const auto merging = PerformMerge(operation);
    co_await merging;
}

engine::Task<> GMConsentService::PerformMerge(MergeOperation operation) {
    // The records come first, because Upload reads the version from them and the merge may have
    // brought another one.
    m_records.Change([&operation](ConsentMap& consents) { PlayerConsent::MergeRemoteToLocal(operation, consents); });
    for (const auto& [category, value] : operation.consents) {
        if (value.Type != ConsentValue::MergeType::RemoteOutdated) continue;
        const auto saving = PutRemoteConsent(category);
        co_await saving;
    }
}

// --- answers

engine::Task<> GMConsentService::Save(std::string category, ConsentType answer) {
    m_records.Note(category, answer);
    // If noting the answer has already started an upload, this waits for that same task. OnSaved
    // follows even when sending failed.
    const auto sending = PutRemoteConsent(category);
    co_await sending;
    OnSaved.Raise(category, answer);
}

ConsentMap GMConsentService::LoadAllLocal() const {
    ConsentMap consents;
    for (const char* category : ConsentCategory::ALL) consents[category] = LoadLocal(category);
    return consents;
}

engine::Task<> GMConsentService::PutRemoteConsent(std::string category) {
    engine::Task<>& upload = m_uploads[category];
    // A running upload is shared instead of doubled; its loop looks at the records again when the
    // reply arrives. std::map keeps the reference valid while other categories are added.
    if (!upload.IsValid() || upload.IsDone()) upload = Upload(category);
    return upload;
}

engine::Task<> GMConsentService::Upload(std::string category) {
    while (IsOnline()) {
        const std::string player = PlayerId();
        const ConsentTypeData sent = m_records.Get(category);
        ConsentPutModel model;
        model.consentVersion = VersionToSend(category, sent.ConsentVersion);
        model.consentTimestamp = sent.ConsentTimestamp;
        model.consentGiven = sent.ConsentType == ConsentType::Given;
        const auto calling =
            Call<BaseResponse>(Route(PutKeyOf(category), MethodType::PUT,
                                     "/player-summary/" + player + "/consent/" + category, {"application/json"}),
                               WithModel(ConsentPutModel::k_contentType, model));
        const BaseResponse response = co_await calling;
        // Meanwhile the player may have changed his mind, or somebody else may play.
        const ConsentTypeData noted = m_records.Get(category);
        const bool isTheSame = noted.ConsentType == sent.ConsentType && PlayerId() == player;
        if (isTheSame && !response.WasError)
            m_records.Change([&](ConsentMap& consents) { consents[category].SavedOffline = false; });
        // If Given was sent and an unsent Denied is noted by now, another round sends that, with
        // the player's id read anew. An unchanged answer ends the loop even after an error, and
        // SavedOffline then stays for the next merge.
        if (isTheSame || !noted.SavedOffline) co_return;
    }
}

// --- what the backend has

engine::Task<> GMConsentService::GetRemoteConsent() {
    const auto fetching = Fetch<ConsentModel>(
        Route(RouteKeys::GetConsent, MethodType::GET, "/player-summary/" + PlayerId() + "/consent"));
    co_await fetching;
}

engine::Task<GetRemoteConsentListResult> GMConsentService::GetRemoteConsentList(OtherPlayer player) {
    RouteRequest request;
    request.signedBy = player.signedBy;
    return Call<GetRemoteConsentListResult>(
        Route(RouteKeys::GetConsentList, MethodType::GET, "/player-summary/" + player.PlayerID + "/consent"),
        std::move(request));
}

engine::Task<DataResponse<GetPlayerSecretModel>> GMConsentService::GetPlayerSecret() {
    return Fetch<GetPlayerSecretModel>(
        Route(RouteKeys::GetPlayerSecret, MethodType::GET, "/player-summary/" + PlayerId() + "/secret"));
}

std::string GMConsentService::GetCachedUrl(const std::string& gameCode, const std::string& key) const {
    if (!m_dataStore->Consent || m_dataStore->Consent->consent_url.empty()) return "";
    const std::string& page = m_dataStore->Consent->consent_url;
    const std::string player = PlayerId();
    if (player.empty()) return page;
    // The page's address is taken to have no query of its own.
    return page + "?player-id=" + player +
           "&data=" + EncryptEncodeUrlData(player, gameCode, m_gameManagerService->DeviceId(), key);
}

std::string GMConsentService::EncryptEncodeUrlData(const std::string& playerId, const std::string& gameCode,
                                                   const std::string& deviceId, const std::string& key) {
    const std::string data =
        fmt::format("{{\"playerId\":\"{}\",\"gameCode\":\"{}\",\"deviceId\":\"{}\"}}\n", playerId, gameCode, deviceId);
    // Base64 can contain plus signs, slashes and equals signs, which have a meaning in addresses,
    // so URL encoding comes last. The start value's 16 characters fill one cipher block exactly.
    return UrlUtils::UrlEncode(CryptLib::Encrypt(data, key, k_pageStartValue));
}

// --- other players

void GMConsentService::Reset() {
    Uninitialise();
    m_records.Delete();
}

engine::Task<> GMConsentService::SwitchPlayer() {
    // Comes first, so that m_initialised doesn't stop Initialise and the former player's answers
    // aren't merged with the new one's.
    Reset();
    const auto initialising = Initialise();
    co_await initialising;
}

void GMConsentService::SwitchPlayerWithRemoteState(const GetRemoteConsentListResult& remote) {
    if (remote.WasError) return;
    m_records.Change([&remote](ConsentMap& consents) {
        consents = PlayerConsent::TakeOver(remote.requiredConsents);
        // Merge serves only to find the latest time in the list. With items at 100 and 250 each
        // answer gets 250, so a later merge with the same list meets equal times and no
        // contradiction.
        const std::uint64_t time = PlayerConsent::Merge(consents, remote.requiredConsents).remoteTime;
        for (auto& [category, consent] : consents) consent.ConsentTimestamp = time;
    });
}

}  // namespace Velmora
