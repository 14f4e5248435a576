/*
 * Grants what was paid for, and remembers which transactions were granted and which purchases the
 * player hasn't been shown. PurchaseCompleted looks up the contents, changes goods, counts and
 * records under one joint write, and answers whether the purchase was given now, was given before
 * or has to wait. It all rests on the list from SetProductInformation: a product without an entry
 * is neither presented, sold nor granted. Whoever shows a purchase takes it with TakeUntold, which
 * removes it from the record.
 */
#include "store/purchase/game_iap_service.h"

#include <algorithm>

#include "core/persistence/serialization/saved_models.h"
#include "core/utils/log_utils.h"
#include "economy/player/economy_models.h"
#include "engine/base/storage/joint_write.h"

namespace Velmora {

REGISTER_SAVED_MODEL(GrantedPurchasesModel);

GameIapService::GameIapService(IPurchasePlatform& platform, PlayerProvider& playerProvider,
                               GameDataModelProvider& dataModels, StoreService& storeService)
    : IapService(platform), m_playerProvider(playerProvider), m_dataModels(dataModels), m_storeService(storeService) {
    ProcessPurchaseAsPending = true;
    Initialize();
}

void GameIapService::SetProductInformation(std::vector<KZRIAPProductInformation> information) {
    m_productInformation = std::move(information);
    if (!ProcessPurchaseAsPending) ConfirmPendingPurchasesManually();
}

const KZRIAPProductInformation* GameIapService::FindProductInformation(const std::string& productId) const {
    const auto found = std::ranges::find(m_productInformation, productId, &KZRIAPProductInformation::storeProductID);
    return found == m_productInformation.end() ? nullptr : &*found;
}

bool GameIapService::CanBePresented(const std::string& productId,
                                    const std::optional<IAPValidationSettingsModel>& limits) const {
    const StoreProduct* product = GetProduct(productId);
    if (!product || !product->availableToPurchase || !FindProductInformation(productId)) return false;
    const auto* purchases = m_dataModels.TryGetForCurrentPlayer<IAPUserData>();
    const IAPInfo* bought = purchases ? purchases->IAPInfos.TryGet(productId) : nullptr;
    // Without limits, without a limit count or without an earlier purchase nothing stands in the
    // way. With a limit of 2, a count of 1 still passes and a count of 2 doesn't.
    return !limits || !limits->purchaseLimitCount || !bought || bought->PurchaseCount < *limits->purchaseLimitCount;
}

bool GameIapService::PurchaseProduct(const std::string& productId, Completed completed, Failed failed) {
    if (FindProductInformation(productId))
        return IapService::PurchaseProduct(productId, std::move(completed), std::move(failed));
    LogUtils::ErrorLog(fmt::format("Nobody knows what is in {}, so it can't be bought", productId));
    return false;
}

IapService::Grant GameIapService::PurchaseCompleted(const StoreProduct& product, bool isRestored) {
    auto& granted = Granted().Transactions;
    // Comes before the lookup, so that a granted transaction is recognised even when its product
    // is no longer known.
    if (std::ranges::find(granted, product.transactionID) != granted.end()) return Grant::GivenBefore;
    const KZRIAPProductInformation* information = FindProductInformation(product.id);
    if (!information) {
        LogUtils::WarningLog(fmt::format("{} was paid, but nobody knows what is in it: it stays open", product.id));
        // Nothing has been changed or recorded up to here, so the same transaction can still be
        // granted in full once its contents are known.
        return Grant::NotYet;
    }
    const engine::JointWrite together;
    m_playerProvider.Player().AddRewards(information->contentList, isRestored);
    CountPurchase(product, isRestored);
    // A copy of the list, which handlers of GrantingEvent may add to. It goes into Untold only
    // after they have run, so their additions are stored with it.
    UntoldPurchase news{product.id, information->contentList};
    LogUtils::Tell("granting " + product.id, [&] {
        GrantingEvent.Raise({product, *information, news.Contents, isRestored});
    });
    // Who restores his purchases is told of them all at once.
    if (!isRestored) Granted().Untold.push_back(std::move(news));
    granted.push_back(product.transactionID);
    // Each grant adds one entry, so dropping one is enough: the 201st pushes out the oldest, and
    // 200 stay.
    if (granted.size() > k_rememberedTransactions) granted.erase(granted.begin());
    m_dataModels.RequestWriteProgressSaveDataToExternal("Store");
    return Grant::Given;
}

// What comes back was bought once, and paid for long ago.
void GameIapService::CountPurchase(const StoreProduct& product, bool isRestored) {
    int& count = m_dataModels.GetOrRegisterForCurrentPlayer<IAPUserData>().GetOrCreateIAPInfo(product.id).PurchaseCount;
    // A restored purchase lifts a count of 0 to 1 and leaves 3 at 3; a new one turns 3 into 4.
    count = isRestored ? std::max(count, 1) : count + 1;
    if (isRestored) return;
    m_storeService.AddToPurchaseHistory(product.id, product.localizedPrice, product.isoCurrencyCode);
}

// --- what the player still has to hear of

const std::vector<UntoldPurchase>& GameIapService::Untold() const { return Granted().Untold; }

std::optional<UntoldPurchase> GameIapService::TakeUntold(const std::string& productId) {
    auto& untold = Granted().Untold;
    const auto found = std::ranges::find(untold, productId, &UntoldPurchase::ProductID);
    if (found == untold.end()) return {};
    UntoldPurchase taken = std::move(*found);
    untold.erase(found);
    m_dataModels.RequestWriteProgressSaveDataToExternal("Store");
    return taken;
}

// The counters tell the truth at once, wherever the player is.
void GameIapService::OnLatePurchase(const StoreProduct& product) {
    PlayerInventory& inventory = m_playerProvider.Player().Inventory();
    // PurchaseCompleted appends its news at the end, hence back(). The event has to wait until the
    // loop is done, because a listener may take the entry out of the list.
    for (const ItemInformation& item : Untold().back().Contents) inventory.SyncViewsWithInventory(item.ItemID);
    LatePurchaseEvent.Raise(product.id);
}

}  // namespace Velmora
