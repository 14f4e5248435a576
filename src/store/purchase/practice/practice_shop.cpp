/*
 * Plays the platform's shop without taking money, with settings that choose how it answers or
 * fails. A purchase goes from InitiatePurchase, through a question if the settings want one, to
 * Pay, which writes it to a ledger on disk before it is reported. It stays in the ledger's open
 * list until ConfirmPurchase, and is reported again at each start until then. Most answers wait in
 * m_due and are given by Update, so the shop stands still without it.
 */
#include "store/purchase/practice/practice_shop.h"

#include <algorithm>
#include <chrono>

#include "core/popups/top_popups.h"
#include "engine/base/frame_time.h"
#include "engine/base/resources.h"
#include "engine/base/storage/player_files.h"
#include "store/purchase/iap_tier_utils.h"

namespace Velmora {

namespace {

constexpr const char* k_currency = "USD";
constexpr const char* k_unknownProduct = "something_nobody_knows";

engine::PlayerFile LedgerFile() { return engine::PlayerFile(engine::Folders::Persistent() / "PracticeShop.json"); }

// In the form that most platforms' receipts have: texts within texts.
std::string ReceiptFor(const PracticeLedger::Entry& entry) {
    // Each inner object is dumped to text before it goes into the next, so a reader has to parse
    // three times to reach the orderId in "json".
    const engine::JsonValue order{{"orderId", entry.transactionID}, {"productId", entry.productId}};
    const engine::JsonValue payload{{"json", order.dump()}, {"signature", "practice"}};
    return engine::JsonValue{
        {"Store", "GooglePlay"}, {"TransactionID", entry.transactionID}, {"Payload", payload.dump()}}
        .dump();
}

std::string NewTransactionID() {
    return fmt::format("practice-{}", std::chrono::system_clock::now().time_since_epoch().count());
}

}  // namespace

PracticeShop::PracticeShop()
    : settings(*engine::Resources::Record<PracticeShopSettings>(PracticeShopSettings::k_path)) {}

void PracticeShop::Initialize(const PurchaseCatalogue& catalogue, IPurchaseListener& listener) {
    m_catalogue = catalogue;
    m_listener = &listener;
    const auto state =
        engine::PlayerFiles::Load(LedgerFile(), [this](const std::string& text, const engine::Path& source) {
            try {
                // The ledger is assigned only after the whole text has been parsed, so a text that
                // throws leaves m_ledger as it was.
                m_ledger = engine::FromJson<PracticeLedger>(engine::ParseJson(text, source.string()), source.string());
                return true;
            } catch (const engine::DataError&) { return false; }
        });
    if (state == engine::FileState::Damaged) engine::PlayerFiles::GiveUp(LedgerFile());
    // Even with no delay the shop opens in the next Update, so the listener isn't called back from
    // within its own call to Initialize.
    AnswerIn(0, [this] { Open(); });
}

void PracticeShop::Open() {
    if (settings.isClosed) return m_listener->OnInitializeFailed(PurchaseFailureReason::PurchasingUnavailable);
    for (const CatalogueProduct& sold : m_catalogue.products) {
        StoreProduct product{.id = sold.id, .type = sold.type, .availableToPurchase = true};
        // Without prices the products can still be bought, but their price text stays empty.
        if (!settings.forgetsPrices) {
            product.localizedPrice = sold.price;
            product.localizedPriceString = IAPTierUtils::FormatPriceForCurrency(sold.price, k_currency);
            product.isoCurrencyCode = k_currency;
        }
        m_products.push_back(std::move(product));
    }
    m_listener->OnInitialized();
    // The products have to be listed and announced before this, since Report looks them up. The
    // walk is over a copy because a listener may confirm a purchase at once, which erases it from
    // the open list.
    for (const auto& entry : std::vector(m_ledger.open)) Report(entry);
}

void PracticeShop::InitiatePurchase(const std::string& productId) {
    if (settings.failure) return Fail(productId, *settings.failure);
    const auto isIn = [&productId](const std::vector<PracticeLedger::Entry>& entries) {
        return std::ranges::find(entries, productId, &PracticeLedger::Entry::productId) != entries.end();
    };
    // A product that is bought only once is refused while it is unconfirmed or already owned, with
    // a different reason for each. Others can be bought again while an earlier purchase is still
    // open.
    if (ProductOf(productId).type == ProductType::NonConsumable) {
        if (isIn(m_ledger.open)) return Fail(productId, PurchaseFailureReason::ExistingPurchasePending);
        if (isIn(m_ledger.kept)) return Fail(productId, PurchaseFailureReason::DuplicateTransaction);
    }
    if (settings.asksFirst) Ask(productId);
    else Pay(productId);
}

void PracticeShop::Ask(const std::string& productId) {
    PopupManager* popups = TopPopups();
    if (!popups) return Fail(productId, PurchaseFailureReason::PurchasingUnavailable);
    m_question = popups->Push<PracticePurchasePopup>([&](PracticePurchasePopup& popup) {
        const auto sold = std::ranges::find(m_catalogue.products, productId, &CatalogueProduct::id);
        popup.Setup(sold->title, ProductOf(productId).localizedPriceString,
                    [self = engine::Ref(this), productId](bool wantsIt) {
                        if (!self) return;
                        if (wantsIt) self->Pay(productId);
                        else self->Fail(productId, PurchaseFailureReason::UserCancelled);
                    });
    });
    if (!m_question) Fail(productId, PurchaseFailureReason::PurchasingUnavailable);
}

// From here on the player has paid, whatever becomes of the game.
void PracticeShop::Pay(const std::string& productId) {
    using Answer = PracticeShopSettings::Answer;
    // Nothing is written to the ledger in this case, so a restart doesn't bring the purchase back
    // either.
    if (settings.answer == Answer::Never) return;
    const PracticeLedger::Entry entry{NewTransactionID(), settings.namesUnknownProduct ? k_unknownProduct : productId};
    m_ledger.open.push_back(entry);
    StoreLedger();
    const auto report = [this, entry] { Report(entry); };
    // After a restart, Open reports what was stored above. A deferred purchase first ends the
    // buyer's wait and then falls through to the late report, which arrives when nobody waits any
    // more. The double answer queues the same transaction twice with the same delay, so both
    // reports come in one Update.
    switch (settings.answer) {
        case Answer::AtOnce: return report();
        case Answer::AfterRestart: return;
        case Answer::Deferred: m_listener->OnDeferred(ProductOf(productId)); [[fallthrough]];
        case Answer::Late: return AnswerIn(settings.lateSeconds, report);
        case Answer::Twice: AnswerIn(settings.answerSeconds, report); [[fallthrough]];
        default: return AnswerIn(settings.answerSeconds, report);
    }
}

void PracticeShop::Report(const PracticeLedger::Entry& entry, bool isRestored) {
    StoreProduct product = ProductOf(entry.productId);
    product.transactionID = entry.transactionID;
    product.receipt = ReceiptFor(entry);
    m_listener->ProcessPurchase(product, isRestored);
}

void PracticeShop::ConfirmPurchase(const std::string& transactionId) {
    const auto entry = std::ranges::find(m_ledger.open, transactionId, &PracticeLedger::Entry::transactionID);
    // A transaction that was reported twice may be confirmed twice; the second time it is no
    // longer open and nothing happens. The same goes for restored purchases, which are already in
    // the kept list.
    if (entry == m_ledger.open.end()) return;
    // Consumables leave the ledger for good, so a restore doesn't bring them back. The copy has to
    // be made before the erase, which makes the iterator invalid.
    if (ProductOf(entry->productId).type != ProductType::Consumable) m_ledger.kept.push_back(*entry);
    m_ledger.open.erase(entry);
    StoreLedger();
}

void PracticeShop::RestoreTransactions() {
    if (settings.answer == PracticeShopSettings::Answer::Never) return;
    AnswerIn(settings.answerSeconds, [this] {
        if (settings.failure) return m_listener->OnTransactionsRestored(false);
        // The restored purchases are all reported before the end of the restore is, so the
        // listener has seen them by the time it tells whoever asked.
        for (const auto& entry : std::vector(m_ledger.kept)) Report(entry, true);
        m_listener->OnTransactionsRestored(true);
    });
}

void PracticeShop::Fail(const std::string& productId, PurchaseFailureReason reason) {
    AnswerIn(0, [this, productId, reason] { m_listener->OnPurchaseFailed(ProductOf(productId), reason); });
}

StoreProduct PracticeShop::ProductOf(const std::string& productId) const {
    const auto found = std::ranges::find(m_products, productId, &StoreProduct::id);
    // An unknown product still gets an answer that carries its identifier, with the other fields
    // at their defaults.
    return found == m_products.end() ? StoreProduct{.id = productId} : *found;
}

void PracticeShop::AnswerIn(double seconds, std::function<void()> answer) {
    m_due.push_back({seconds, std::move(answer)});
}

void PracticeShop::Update() {
    std::vector<Due> due;
    // The answers that are due run only after the list has been sorted through, so one that queues
    // another adds to m_due without disturbing the walk; the new one waits for the next Update.
    // With a delay of 2 seconds and frames of 0.5, an answer comes in the fourth Update.
    for (Due& answer : std::exchange(m_due, {})) {
        answer.seconds -= engine::Time::UnscaledDelta();
        (answer.seconds > 0 ? m_due : due).push_back(std::move(answer));
    }
    for (const Due& answer : due) answer.answer();
}

void PracticeShop::StoreLedger() const {
    engine::PlayerFiles::Save(LedgerFile(), engine::FormatJson(engine::ToJson(m_ledger), true));
}

}  // namespace Velmora
