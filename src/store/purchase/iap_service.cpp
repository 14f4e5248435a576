/*
 * Carries a purchase from the player's request through the platform's answer to the grant, and
 * confirms it to the platform once no save is left to write. The waiting callbacks sit in
 * m_purchase or m_restore, never both; an answer from the platform empties the slot, or Update
 * does when patience runs out. Paid purchases reach Complete at once or by way of
 * m_pendingProducts, and their transactions gather in m_granted. Both the timeout and the
 * confirmations depend on Update being called.
 */
#include "store/purchase/iap_service.h"

#include <algorithm>

#include "core/utils/log_utils.h"
#include "engine/base/frame_time.h"
#include "engine/base/resources.h"
#include "engine/base/storage/joint_write.h"
#include "engine/base/storage/player_files.h"

namespace Velmora {

void IapService::Initialize() {
    m_platform.Initialize(*engine::Resources::Record<PurchaseCatalogue>(PurchaseCatalogue::k_path), *this);
}

void IapService::OnInitialized() {
    // The flag goes up before the events, so that a listener can already look up products or start
    // a purchase from within them.
    m_isInitialized = true;
    OnInitializedEvent.Raise();
    OnEventCompleted.Raise();
}

void IapService::OnInitializeFailed(PurchaseFailureReason reason) {
    LogUtils::ErrorLog(fmt::format("The platform's shop stays closed: {}", engine::EnumName(reason)));
}

const StoreProduct* IapService::GetProduct(const std::string& productId) const {
    if (!m_isInitialized) return nullptr;
    const auto found = std::ranges::find(m_platform.Products(), productId, &StoreProduct::id);
    return found == m_platform.Products().end() ? nullptr : &*found;
}

std::string IapService::GetProductPriceString(const std::string& productId) const {
    const StoreProduct* product = GetProduct(productId);
    return product ? product->localizedPriceString : std::string();
}

Decimal IapService::GetProductPrice(const std::string& productId) const {
    const StoreProduct* product = GetProduct(productId);
    return product ? product->localizedPrice : Decimal();
}

std::string IapService::GetProductISOCurrencyCode(const std::string& productId) const {
    const StoreProduct* product = GetProduct(productId);
    return product ? product->isoCurrencyCode : std::string();
}

bool IapService::PurchaseProduct(const std::string& productId, Completed completed, Failed failed) {
    const StoreProduct* product = GetProduct(productId);
    if (!product || !product->availableToPurchase || IsPurchaseOrRestoreInProgress()) return false;
    // The shop may answer before it returns.
    m_purchase = Purchase{*product, std::move(completed), std::move(failed)};
    m_patience = k_secondsToAnswer;
    m_platform.InitiatePurchase(productId);
    return true;
}

bool IapService::RestoreProducts(Done completed, Done failed) {
    if (!m_isInitialized || IsPurchaseOrRestoreInProgress()) return false;
    m_restore = Restore{std::move(completed), std::move(failed)};
    m_patience = k_secondsToAnswer;
    m_platform.RestoreTransactions();
    return true;
}

void IapService::ProcessPurchase(const StoreProduct& product, bool isRestored) {
    const PaidPurchase paid{product, isRestored};
    // While purchases are held back, Complete isn't even tried. What is held, or can't be given
    // yet, is kept once for each transactionID, so a second delivery adds nothing.
    if (!ProcessPurchaseAsPending && Complete(paid)) return;
    const auto isSame = [&](const PaidPurchase& held) { return held.product.transactionID == product.transactionID; };
    if (std::ranges::none_of(m_pendingProducts, isSame)) m_pendingProducts.push_back(paid);
}

void IapService::ConfirmPendingPurchasesManually() {
    // The list is emptied before the walk, because purchases that still can't be given go back
    // into it.
    for (const PaidPurchase& paid : std::exchange(m_pendingProducts, {})) {
        if (!Complete(paid)) m_pendingProducts.push_back(paid);
    }
}

bool IapService::Complete(const PaidPurchase& paid) {
    const StoreProduct& product = paid.product;
    const Grant grant = PurchaseCompleted(product, paid.isRestored);
    if (grant == Grant::NotYet) {
        EndPurchase(product.id, [&](const Purchase& purchase) {
            purchase.failed(product, PurchaseFailureReason::ExistingPurchasePending);
        });
        return false;
    }
    // Repeats are noted too, since the platform needs their confirmation as well. Only a fresh
    // grant that isn't a restored one goes on to answer the buyer or to count as late.
    m_granted.push_back(product.transactionID);
    if (grant == Grant::GivenBefore || paid.isRestored) return true;
    if (!EndPurchase(product.id, [&](const Purchase& purchase) { purchase.completed(product); }))
        OnLatePurchase(product);
    return true;
}

void IapService::OnPurchaseFailed(const StoreProduct& product, PurchaseFailureReason reason) {
    LogUtils::WarningLog(fmt::format("{} was not bought: {}", product.id, engine::EnumName(reason)));
    if (!EndPurchase(product.id, [&](const Purchase& purchase) { purchase.failed(purchase.product, reason); }))
        RefusedLateEvent.Raise(product, reason);
}

// Whoever has to agree takes longer than a player can wait; what is paid in the end is granted then.
void IapService::OnDeferred(const StoreProduct& product) {
    OnPurchaseFailed(product, PurchaseFailureReason::ExistingPurchasePending);
}

// Answers to earlier purchases, which nobody waits for any more, don't end the present one.
bool IapService::EndPurchase(const std::string& productId, const std::function<void(const Purchase&)>& tell) {
    if (!m_purchase || m_purchase->product.id != productId) return false;
    // The slot is freed before the callback runs, so the callback may start another purchase and a
    // second answer can't reach it.
    const Purchase purchase = *std::exchange(m_purchase, std::nullopt);
    tell(purchase);
    OnEventCompleted.Raise();
    return true;
}

void IapService::OnTransactionsRestored(bool isSuccessful) {
    if (!m_restore) return;
    const Restore restore = *std::exchange(m_restore, std::nullopt);
    (isSuccessful ? restore.completed : restore.failed)();
    OnEventCompleted.Raise();
}

void IapService::Update() {
    ConfirmWhatIsStored();
    // Time runs only while an answer is due and the platform isn't asking the player. With frames
    // of half a second, 119 of them leave 0.5 of the 60 seconds; the 120th reaches 0 and ends the
    // wait.
    if (!IsPurchaseOrRestoreInProgress() || m_platform.IsAskingPlayer()) return;
    m_patience -= engine::Time::UnscaledDelta();
    if (m_patience > 0) return;
    if (m_restore) return OnTransactionsRestored(false);
    // This is a copy because EndPurchase empties m_purchase while the argument is still held by
    // reference.
    OnPurchaseFailed(StoreProduct(m_purchase->product), PurchaseFailureReason::ExistingPurchasePending);
}

void IapService::ConfirmWhatIsStored() {
    // Confirming earlier would let the platform forget a purchase whose goods a crash could still
    // lose. Until then the transactions stay listed for a later Update.
    if (m_granted.empty() || engine::JointWrite::IsOpen() || engine::PlayerFiles::IsWriteDue()) return;
    for (const std::string& transaction : std::exchange(m_granted, {})) m_platform.ConfirmPurchase(transaction);
}

}  // namespace Velmora
