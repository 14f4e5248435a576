#pragma once

#include <functional>
#include <map>
#include <string>

#include "backend/services/consent/consent_merge.h"
#include "backend/services/session_service.h"

namespace Velmora {

// The answers that the backend has from a player.
struct GetRemoteConsentListResult : BaseResponse {
    static constexpr std::string_view k_contentType = ConsentsListModel::k_contentType;
    using Naming = HyphenatedNamingStrategy;

    std::vector<ConsentListItem> requiredConsents;
    DESCRIBE(GetRemoteConsentListResult, (BaseResponse), requiredConsents)
};

// Keeps what the player has agreed to in step with the backend. The answers lie in the ConsentRecords: whatever is
// noted there is sent by itself, and sent again by the next merge when it didn't arrive. Also knows the address of the
// web page that shows them.
class GMConsentService : public SessionService, public engine::Tracked {
public:
    using ManualMerge = std::function<void(const PlayerConsent::MergeOperation&)>;

    GMConsentService(GameManagerService* gameManagerService, TimeService* timeService, RouteDispatcher* routeDispatcher,
                     DataStore* dataStore, ConsentRecords& records);
    ~GMConsentService() override;

    engine::Event<> OnInitialised, OnMerged;
    engine::Event<const std::string&, ConsentType> OnSaved;

    // Brings both sides together, once. With manualMerge what the player has a say in goes to the callback, which may
    // call PerformMerge.
    engine::Task<> Initialise(bool manualMerge = false, ManualMerge onConflict = nullptr);
    bool Initialised() const { return m_initialised; }
    void Uninitialise();
    engine::Task<> Update(bool manualMerge, ManualMerge onConflict);
    engine::Task<> PerformMerge(PlayerConsent::MergeOperation operation);

    engine::Task<> Save(std::string category, ConsentType answer);
    ConsentTypeData LoadLocal(const std::string& category) const { return m_records.Get(category); }
    ConsentMap LoadAllLocal() const;

    engine::Task<> GetRemoteConsent();
    engine::Task<GetRemoteConsentListResult> GetRemoteConsentList() { return GetRemoteConsentList({PlayerId(), {}}); }
    engine::Task<GetRemoteConsentListResult> GetRemoteConsentList(OtherPlayer player);

    // The page's address carries data that only the holder of the player's secret can read.
    engine::Task<DataResponse<GetPlayerSecretModel>> GetPlayerSecret();
    // Empty until the backend has told the page's address.
    std::string GetCachedUrl(const std::string& gameCode, const std::string& key) const;
    static std::string EncryptEncodeUrlData(const std::string& playerId, const std::string& gameCode,
                                            const std::string& deviceId, const std::string& key);

    void Reset();
    engine::Task<> SwitchPlayer();
    void SwitchPlayerWithRemoteState(const GetRemoteConsentListResult& remote);

private:
    // Sends an answer as it is noted, and again when the player has changed his mind meanwhile. Two answers on their
    // way at once could arrive in the wrong order.
    engine::Task<> PutRemoteConsent(std::string category);
    engine::Task<> Upload(std::string category);

    ConsentRecords& m_records;
    std::map<std::string, engine::Task<>> m_uploads;  // the last one of each category
    bool m_initialised = false;
};

}  // namespace Velmora
