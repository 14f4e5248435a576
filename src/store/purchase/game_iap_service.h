#pragma once

#include "economy/player/player.h"
#include "economy/settings/purchasable_models.h"
#include "store/purchase/iap_service.h"
#include "store/purchase/store_service.h"

namespace Velmora {

// A purchase that the player has got and hasn't been shown.
struct UntoldPurchase {
    std::string ProductID;
    std::vector<ItemInformation> Contents;
    DESCRIBE(UntoldPurchase, (), ProductID, Contents)
};

// The purchases that were granted, so that none is granted twice, and those that the player still has to hear of.
struct GrantedPurchasesModel : DataModel<GrantedPurchasesModel> {
    std::vector<std::string> Transactions;  // the latest last, as below
    std::vector<UntoldPurchase> Untold;
    DESCRIBE(GrantedPurchasesModel, (), Transactions, Untold)
};

// Something that the player has paid for and is getting now.
struct GrantedPurchase {
    const StoreProduct& product;
    const KZRIAPProductInformation& information;
    // What he will be shown. Who gives him more than the list in the information adds it.
    std::vector<ItemInformation>& contents;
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

    // Granted, and nobody waited for it any more.
    engine::Event<const std::string& /* product */> LatePurchaseEvent;
    // What the player has got and hasn't been shown, the oldest first. It is stored with the goods, so that he hears of
    // each of them once, whenever the game was killed.
    const std::vector<UntoldPurchase>& Untold() const;
    // For whoever shows it to him now; none when somebody else has.
    std::optional<UntoldPurchase> TakeUntold(const std::string& productId);

protected:
    Grant PurchaseCompleted(const StoreProduct& product, bool isRestored) override;
    void OnLatePurchase(const StoreProduct& product) override;

private:
    static constexpr std::size_t k_rememberedTransactions = 200;

    GrantedPurchasesModel& Granted() const {
        return m_dataModels.GetOrRegisterForCurrentPlayer<GrantedPurchasesModel>();
    }
    void CountPurchase(const StoreProduct& product, bool isRestored);

    PlayerProvider& m_playerProvider;
    GameDataModelProvider& m_dataModels;
    StoreService& m_storeService;
    std::vector<KZRIAPProductInformation> m_productInformation;
};

}  // namespace Velmora
