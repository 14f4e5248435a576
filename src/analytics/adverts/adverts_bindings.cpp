/*
 * Wires the adverts into the container and starts them at two points of StartupWork: one sets up
 * AdService, the other asks for adverts ahead of time. SetupAdverts carries the remote settings
 * and the player's consent into AdService, and runs again whenever either changes. InitAdverts can
 * run more than once, so each subscription in it is first removed and then added, with the
 * AdService as its key.
 */
#include "analytics/adverts/practice/practice_adverts.h"
#include "analytics/adverts/stu_advertisement_service.h"
#include "analytics/plugins/plugin_manager.h"
#include "core/utils/startup_work.h"
#include "economy/player/player.h"
#include "engine/scene/scene.h"
#include "services/consent/gdpr_service.h"

namespace Velmora {

using engine::Container;

namespace {

void SetupAdverts(Container& container) {
    const auto settings =
        container.Get<GlobalRemoteSettingsProvider>().TryGetDataModelCopy<AdvertisementSettingsModel>();
    // With adverts switched off AdService keeps the values it had; STUAdvertisementService reads
    // the switch anew at each question and so stops by itself.
    if (!settings || !settings->IsAdvertisementEnabled) return;
    auto& ads = container.Get<AdService>();
    ads.EnableDebug = settings->DebugPrint;
    // The cast makes it a division of floats: 1500 ms become 1.5 s, where whole numbers would give
    // 1.
    ads.AvailabilityCheckTimestep = static_cast<float>(settings->CheckTimeStepInMilliseconds) / 1000;
    // This runs again with each change of settings or consent, and a second Initialise would be
    // refused.
    if (!ads.Initialised()) ads.Initialise();
    ads.SetGdprConsent(container.Get<GdprService>().GetTargetedAdsConsentGiven());
}

// Who is about to run out of hearts may soon want to watch for one.
void FetchWhenHeartsRunOut(Container& container) {
    auto& ads = container.Get<AdService>();
    auto& inventory = container.Get<PlayerProvider>().Player().Inventory();
    inventory.RemoveInventoryCallback(ItemBankTypes::k_lives, &ads);
    inventory.RegisterInventoryCallback(ItemBankTypes::k_lives, &ads, [&container](const ItemInformation& hearts) {
        // At one heart left there is still a level's time to load the advert; at zero it is asked
        // for as well.
        if (hearts.Quantity <= 1) container.Get<IAdvertisementService>().RequestAd(AdPlacements::Lives);
    });
}

// Also when another player takes the place of this one.
void InitAdverts(Container& container) {
    auto& ads = container.Get<AdService>();
    if (!ads.Initialised()) container.Get<PluginManager>().Initialise(PluginCategory::Ads);
    SetupAdverts(container);
    auto& settingsUpdated = container.Get<GlobalRemoteSettingsProvider>().OnRemoteSettingsUpdated;
    // Without the removal each further run would add one more SetupAdverts per update.
    settingsUpdated.RemoveAll(&ads);
    settingsUpdated.Add(&ads, [&container] { SetupAdverts(container); });
    auto& answered = container.Get<ConsentRecords>().OnAnswered;
    answered.RemoveAll(&ads);
    answered.Add(&ads, [&container](const std::string&) { SetupAdverts(container); });
    FetchWhenHeartsRunOut(container);
}

// So that the first screen that could offer one finds it there.
void PreloadAds(Container& container) {
    auto& adverts = container.Get<IAdvertisementService>();
    for (const AdPlacements placement : {AdPlacements::TaskUi, AdPlacements::LevelStart, AdPlacements::LevelRetry,
                                         AdPlacements::Lives, AdPlacements::GiftPost, AdPlacements::TaskBar}) {
        if (adverts.IsAdEnabled(placement)) adverts.RequestAd(placement);
    }
}

void BindAdverts(Container& container) {
    // A real network takes its place here.
    container.Single<PracticeAdverts>().As<IAdProvider>();
    container.Single<AdService>().AtStart();
    container.Single<STUAdvertisementService>().As<IAdvertisementService>();
    auto& work = container.Get<StartupWork>();
    work.CallAt("AdvertisementInit", [&container] { InitAdverts(container); });
    work.CallAt("PreloadAds", [&container] { PreloadAds(container); });
}
REGISTER_INSTALLER(Project, BindAdverts);

}  // namespace

}  // namespace Velmora
