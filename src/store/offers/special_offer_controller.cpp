/*
 * Ties the scheduler's timed items to the settings that say what each offer sells. Three
 * identifiers are in play: the scheduler's key leads to an offer ID, the offer ID to a product,
 * and the product to its bundle; Find follows that path and gives nothing if a step is missing.
 * TryTriggerOffer begins a run with its purchase count reset, OnGranting counts a purchase for
 * that run, and CheckForExpiry leaves it to the scheduler whether the run is over. Settings are
 * fetched anew for each question, so pointers into them stay within the call.
 */
#include "store/offers/special_offer_controller.h"

#include "core/utils/log_utils.h"
#include "economy/player/economy_models.h"
#include "economy/settings/economy_settings_model.h"
#include "progression/general_game_settings_model.h"
#include "store/purchase/iap_settings_model.h"
#include "store/purchase/packs/offer_look.h"

namespace Velmora {

namespace {

SingleSpecialOfferViewSettingsModel ViewOf(const RealCurrencyPurchaseableModel& purchasable) {
    SingleSpecialOfferViewSettingsModel view;
    engine::JsonReader("the offer of " + purchasable.purchaseableIdentifier).Read(view, purchasable.viewData.data);
    return view;
}

}  // namespace

SpecialOfferController::SpecialOfferController(KZRPrerequisitesService& prerequisites,
                                               TriggerableEventController& items, GameIapService& purchases,
                                               GameDataModelProvider& dataModels,
                                               GlobalRemoteSettingsProvider& settings)
    : m_prerequisites(prerequisites), m_items(items), m_dataModels(dataModels), m_settings(settings) {
    purchases.GrantingEvent.Add(this, &SpecialOfferController::OnGranting);
    // The product's ID is ignored, because CloseWhatIsBought goes through whatever the scheduler
    // calls expiring.
    purchases.LatePurchaseEvent.Add(this, [this](const std::string&) { CloseWhatIsBought(); });
    // Its icon would lead nowhere.
    items.AddTypeSpecificValidityCheck(TriggerableType::SpecialOffer,
                                       [this](const std::string& key) { return !Find(key); });
}

// --- what is on

bool SpecialOfferController::CanShowSpecialOffers() const {
    const auto settings = m_settings.GetDataModelCopy<GeneralGameSettingsModel>();
    // Without a tutorial watch no lesson counts as running; without settings nothing is shown.
    return settings && !(m_tutorials && m_tutorials->HasActiveTutorial()) &&
           m_prerequisites.AreAllPrerequisitesMet(settings->SpecialOffersUnlockPrerequisites);
}

bool SpecialOfferController::IsOfferActive(const std::string& offerID) const {
    return std::ranges::any_of(GetActiveOffers(),
                               [&](const std::string& key) { return m_items.GetAssociatedID(key) == offerID; });
}

std::optional<std::string> SpecialOfferController::TryGetSpecialOfferWithHighestPriority() const {
    // The smallest pair wins, and the end only counts between equal priorities. Priority 5 becomes
    // -5 and so beats priority 3, however soon that one closes. Without validation data the
    // priority is 0, and an offer without an end comes after its equals that have one.
    const auto rank = [this](const std::string& key) {
        const auto* validity = m_items.DataManager().GetValidationData(key);
        const DateTime end = m_items.GetExpiryTime(key).value_or(DateTime::k_max);
        return std::pair(validity ? -validity->Priority : 0, end);
    };
    const Keys active = GetActiveOffers();
    const auto best = std::ranges::min_element(active, {}, rank);
    return best == active.end() ? std::nullopt : std::optional(*best);
}

std::string SpecialOfferController::GetPurchasableID(const std::string& offerID) const {
    const auto offers = m_settings.GetDataModelCopy<SpecialOffersSettingsModel>();
    const auto* offer = offers ? offers->SpecialOfferData.Find(offerID) : nullptr;
    return offer ? offer->purchaseableIdentifier : std::string();
}

std::optional<RealCurrencyPurchaseableModel> SpecialOfferController::TryGetPurchaseData(const std::string& offerID,
                                                                                        bool useOriginal) const {
    const auto offers = m_settings.GetDataModelCopy<SpecialOffersSettingsModel>();
    const auto products = m_settings.GetDataModelCopy<IAPSettingsModel>();
    const auto* offer = offers ? offers->SpecialOfferData.Find(offerID) : nullptr;
    if (!offer || !products) return std::nullopt;
    const auto* found = products->TryGet(useOriginal ? offer->originalPriceIdentifier : offer->purchaseableIdentifier);
    // Copied out, as found points into products, which is held only for this call.
    return found ? std::optional(*found) : std::nullopt;
}

std::optional<SpecialOffer> SpecialOfferController::Find(const std::string& key) const {
    const std::string offerID = m_items.GetAssociatedID(key);
    const auto offers = m_settings.GetDataModelCopy<SpecialOffersSettingsModel>();
    const auto economy = m_settings.GetDataModelCopy<EconomySettingsModel>();
    const auto* offer = offers ? offers->SpecialOfferData.Find(offerID) : nullptr;
    auto purchasable = TryGetPurchaseData(offerID);
    // A bundle can only be found through a purchasable, and that only through a known offer, so
    // the one test below covers all three.
    const auto* bundle = purchasable && economy ? economy->TryGetBundle(purchasable->bundleIdentifier) : nullptr;
    if (!bundle) {
        LogUtils::ErrorLog(fmt::format("The settings don't say what is sold in the special offer {}", offerID));
        return std::nullopt;
    }
    // Has to come first, because both the copy of the product and ViewOf read it afterwards.
    OfferLook::Complete(*purchasable);
    return SpecialOffer{
        key, *purchasable, *bundle, ViewOf(*purchasable), offer->percentageDiscount, m_items.GetExpiryTime(key)};
}

std::optional<std::string> SpecialOfferController::GetAdviceLocalisationKey(const std::string& offerID) const {
    const auto purchasable = TryGetPurchaseData(offerID);
    return purchasable ? std::optional(ViewOf(*purchasable).AdviceLocalisationKey) : std::nullopt;
}

// --- their lives

bool SpecialOfferController::TryTriggerOffer(const std::string& key) {
    // Checked before the scheduler is asked, so that an offer whose contents are unknown doesn't
    // begin.
    if (!Find(key)) return false;
    return m_items.TryActivateItem(
        key, TriggerableType::SpecialOffer,
        [this](const std::string&, const std::string& offerID, const std::string& instanceID) {
            auto* purchases = m_dataModels.GetForCurrentPlayer<IAPUserData>();
            // Counts are kept per run: they are reset for the new instance ID, so what was bought
            // in an earlier run doesn't use up this one.
            if (purchases) purchases->ResetIndividualPurchaseCount(GetPurchasableID(offerID), instanceID);
            m_dataModels.RequestWriteProgressSaveDataToExternal("SpecialOfferController");
        });
}

// Belongs to the purchase and is stored with it, also when that was paid for before a restart.
void SpecialOfferController::OnGranting(const GrantedPurchase& bought) {
    // Stands before the check for restored purchases, so that their looks are applied too, though
    // they aren't counted below.
    m_looks->ApplyWBChoicesFromNonWBStoreFront(bought.information.contentList);
    const std::string& purchasableID = bought.information.purchaseableIdentifier;
    auto* purchases = m_dataModels.GetForCurrentPlayer<IAPUserData>();
    if (bought.isRestored || !purchases) return;
    // The save knows what is on also while the game starts, before the scheduler has looked.
    for (const TriggerableEventProgressInfo& run : m_items.DataManager().SaveData().ProgressInfos) {
        if (run.Expired) continue;
        const auto* item = m_items.DataManager().Find(run.Identifier);
        // Each unexpired run that sells this product is counted, so two running offers with the
        // same product both go up.
        if (item && GetPurchasableID(item->TriggerableIdentifier) == purchasableID)
            purchases->IncrementPurchaseCount(purchasableID, run.InstanceId);
    }
}

// Its icon and its place in the shop go as well.
void SpecialOfferController::CloseWhatIsBought() {
    // Comes before the closing, which reads the scheduler's list of expiring offers.
    m_items.ForceExpiryChecks();
    CloseExpiredOffers();
}

void SpecialOfferController::CheckForExpiry(const std::string& key) {
    m_items.CheckForExpiry(key);
    m_dataModels.RequestWriteProgressSaveDataToExternal("SpecialOffer");
}

void SpecialOfferController::CloseExpiredOffers() {
    // The keys are gathered before the loop, because CheckForExpiry goes back into the scheduler
    // while it runs.
    const Keys expired = m_items.GetExpiringItemsOfType(TriggerableType::SpecialOffer);
    for (const std::string& key : expired) CheckForExpiry(key);
}

void SpecialOfferController::ProcessObsoleteSaveData() {
    auto* purchases = m_dataModels.TryGetForCurrentPlayer<IAPUserData>();
    if (!purchases || purchases->SpecialOfferInfos.empty()) return;
    auto* progress = m_dataModels.GetForCurrentPlayer<TriggerableEventUserData>();
    if (!progress) return;
    // The old list is emptied as it is taken, so a second call finds nothing and adds no run
    // twice. This waits until progress is known to exist, or the old runs would be lost.
    for (const SpecialOfferProgressInfo& old : std::exchange(purchases->SpecialOfferInfos, {})) {
        // One old entry becomes two: the times go to the scheduler's progress and the counts to
        // the purchases, joined by the same instance ID.
        progress->ProgressInfos.push_back({.Identifier = old.Identifier,
                                           .InstanceId = old.InstanceID,
                                           .TimesActivated = old.TimesActivated,
                                           .StartTime = old.StartTime,
                                           .ClosingTime = old.ClosingTime,
                                           .CooledDownTime = old.CooledDownTime,
                                           .Cooldown = old.Cooldown});
        purchases->InstancedPurchasableDataList.push_back(
            {GetPurchasableID(old.Identifier), {{old.GlobalPurchases, old.IndividualPurchases, old.InstanceID}}});
    }
}

}  // namespace Velmora
