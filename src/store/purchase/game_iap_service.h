#pragma once

#include "economy/player/player.h"
#include "economy/settings/purchasable_models.h"
#include "store/purchase/iap_service.h"
#include "store/purchase/store_service.h"

namespace Velmora {

// The purchases that were granted, so that none is granted twice.
struct GrantedPurchasesModel : DataModel<GrantedPurchasesModel> {
    std::vector<std::string> Transactions;  // the latest last
    DESCRIBE(GrantedPurchasesModel, (), Transactions)
};

// Something that the player has paid for and is getting now.
struct GrantedPurchase {
    const StoreProduct& product;
    const KZRIAPProductInformation& information;
    // From another device or an earlier installation: only what he keeps for ever comes again.
    bool isRestored = false;
};

// The game's purchases: gives the player what he has paid for, once, and stores it together with the record of it. That
// holds as well for purchases that the platform reports only after a restart.
class GameIapService : public IapService {
public:
    GameIapService(IPurchasePlatform& platform, PlayerProvider& playerProvider, GameDataModelProvider& dataModels,
                   StoreService& storeService);

    // For features that sell what no list of items can hold, such as a vault's coins or a thing for the world: change
    // the player's goods and models here, and all is stored as one. Who waits until the popups are closed loses it when
    // the game is killed.
    engine::Event<const GrantedPurchase&> GrantingEvent;

    // What is sold, and what is in it. Purchases that nobody knew yet are granted now.
    void SetProductInformation(std::vector<KZRIAPProductInformation> information);
    const std::vector<KZRIAPProductInformation>& ProductInformation() const { return m_productInformation; }
    // None for products that the game doesn't know. Of several entries the first counts.
    const KZRIAPProductInformation* FindProductInformation(const std::string& productId) const;

    // Whether the player may buy it now: known to the shop and the game, and not yet bought too often.
    bool CanBePresented(const std::string& productId, const std::optional<IAPValidationSettingsModel>& limits) const;
    // Refuses as well what the game doesn't know: the player would pay for nothing.
    bool PurchaseProduct(const std::string& productId, Completed completed, Failed failed) override;

    // Products that were granted when nobody waited for them any more, such as after a restart. Taken when the
    // player is told.
    void TellLater(const std::string& productId) { m_latePurchases.push_back(productId); }
    bool HasLatePurchases() const { return !m_latePurchases.empty(); }
    std::vector<std::string> TakeLatePurchases() { return std::exchange(m_latePurchases, {}); }

protected:
    Grant PurchaseCompleted(const StoreProduct& product, bool isRestored) override;
    void OnLatePurchase(const StoreProduct& product) override { TellLater(product.id); }

private:
    static constexpr std::size_t k_rememberedTransactions = 200;

    void CountPurchase(const StoreProduct& product);

    PlayerProvider& m_playerProvider;
    GameDataModelProvider& m_dataModels;
    StoreService& m_storeService;
    std::vector<KZRIAPProductInformation> m_productInformation;
    std::vector<std::string> m_latePurchases;
};

}  // namespace Velmora
