#pragma once

#include <string>

#include "core/scenes/tutorial_watch.h"
#include "economy/player/player.h"
#include "engine/base/signal_bus.h"
#include "events/timed/triggerable_event_controller.h"
#include "events/vault/vault_tier_manager.h"
#include "store/purchase/game_iap_service.h"

namespace Velmora {

// What a won level means for a vault.
struct VaultBonus {
    int CoinsToAdd = 0;
    int CoinsToDump = 0;  // there is no room for them
    int CoinsInVaultAfterBonus = 0;
    int Max = 0;

    static VaultBonus Of(int levelCoins, const VaultTierSettingsModel& tier, int coinsInVault);
};

// Runs the vaults: while one is on, every won level puts coins in, and who wants them buys its lid open. When a vault
// comes and goes is up to the scheduler of timed items, by whose key it goes here; its own id names it in the settings
// and in the save.
class VaultEventController : public engine::Tracked {
public:
    using Keys = TriggerableEventController::Keys;

    VaultEventController(VaultTierManager& tiers, TriggerableEventController& items, GameIapService& purchases,
                         PlayerProvider& playerProvider, GameDataModelProvider& dataModels,
                         const GlobalRemoteSettingsProvider& settings, const KZRPrerequisitesService& prerequisites,
                         engine::SignalBus& signalBus);

    // One was opened, and these coins came out. It is filled anew from now on.
    engine::Event<const std::string& /* vault id */, int /* coins */> VaultOpenedEvent;
    engine::Event<> CoinsChangedEvent;

    // --- which are there
    const VaultTierManager& Tiers() const { return m_tiers; }
    std::string GetVaultID(const std::string& key) const { return m_items.GetAssociatedID(key); }
    Keys GetPending() const;
    Keys GetActive() const { return m_items.GetActiveItemsOfType(TriggerableType::Vault); }
    Keys GetExpiring() const { return m_items.GetExpiringItemsOfType(TriggerableType::Vault); }
    std::optional<DateTime> GetExpiryTime(const std::string& key) const { return m_items.GetExpiryTime(key); }
    // At home: one begins, or one is over. Not during a lesson, nor before the player has got so far.
    bool ShouldShowVaultEvent() const;

    // --- their lives
    bool TryTriggerVault(const std::string& key);
    // Once the player knows that it is over.
    void CloseFinishedVault(const std::string& key);
    // After the coins in a record have changed.
    void NoteCoins() const;

private:
    bool CanShowVaultEvent() const;
    void BeginTier(const std::string& vaultID) const;
    void OnGranting(const GrantedPurchase& bought);
    bool HasBegun(const std::string& vaultID) const;
    // The coins that the player has got.
    ItemInformation Open(const std::string& vaultID, const VaultTierSettingsModel& bought);
    std::string InstanceOf(const std::string& key) const;
    void TellOfReward(const std::string& key, const ItemInformation& coins) const;
    void UpdateAnalyticsUserProperties() const;
    void Save() const { m_dataModels.RequestWriteProgressSaveDataToExternal("VaultController"); }

    VaultTierManager& m_tiers;
    TriggerableEventController& m_items;
    PlayerProvider& m_playerProvider;
    GameDataModelProvider& m_dataModels;
    const GlobalRemoteSettingsProvider& m_settings;
    const KZRPrerequisitesService& m_prerequisites;
    engine::SignalBus& m_signalBus;
    engine::Inject<ITutorialWatch> m_tutorials;
};

}  // namespace Velmora
