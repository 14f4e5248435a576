/*
 * Holds the start-up as three lists of named steps, each step with the names of those it depends
 * on. ColdStartSteps leads up to FinishLauncher, ExitSteps goes on from there through the social
 * login to StartGame, and NewUserSteps is a shorter way to StartGame. The names are the only link
 * between the lists and the work supplied for them, so renaming a step means changing each place
 * that uses it.
 */
#include "app/startup/startup_steps.h"

namespace Velmora::Core::Initialisation {

// Two chains begin without dependencies, connectivity and the transfer of packed content, and they
// meet in InitializeDLCService. GdprConfirmBegin depends on that step, so the terms don't open
// while the player still reads about damaged files, and on LoadPlayerSave. FinishLauncher does not
// name AdjustAnalytics, so it may finish before that step; BeginSocial names it for itself.
const std::vector<StartupStep>& ColdStartSteps() {
    // Built on the first call and kept until the program ends, so callers may hold the reference.
    static const std::vector<StartupStep> steps{
        {"InitialiseConnectivityService", {}},
        {"InitialiseTimeService", {"InitialiseConnectivityService"}},
        {"GameManagerSetup", {"InitialiseTimeService"}, false, "LoginToGM"},
        {"ContentEngineServiceCompleteInitialisation", {"GameManagerSetup"}},
        {"RemoteSettingsServiceCompleteInit", {"ContentEngineServiceCompleteInitialisation"}},
        {"TransferPrePackedContentZips", {}},
        {"UnzipPrePackedContentZips", {"TransferPrePackedContentZips"}},
        {"InitializeDLCService",
         {"RemoteSettingsServiceCompleteInit", "UnzipPrePackedContentZips"},
         false,
         "InitDLCService"},
        {"EventService", {"InitializeDLCService"}},
        {"EnterContentNavigationRoot", {"InitializeDLCService"}, false, "EnterContentRoot"},
        {"EnteredContentNavigationRoot", {"EnterContentNavigationRoot"}},
        {"PlayerStateInit", {"RemoteSettingsServiceCompleteInit"}, false, "InitPlayerSave"},
        {"PlayerStateInitComplete", {"PlayerStateInit"}, true},
        {"ConflictResolutionBegin", {"PlayerStateInit"}},
        {"ConflictResolutionComplete", {"ConflictResolutionBegin"}, true},
        {"LoadPlayerSave",
         {"PlayerStateInitComplete", "GameManagerSetup", "PlayerStateInit", "ConflictResolutionComplete"},
         false,
         "LoadPlayerSave"},
        {"InitSystemsPostContentRoot", {"EnteredContentNavigationRoot"}},
        {"LoadWorld", {"EnteredContentNavigationRoot"}},
        {"InitSystemsPostPlayerSaveLoadedPreSocial", {"LoadPlayerSave", "EnteredContentNavigationRoot"}},
        {"SetSavedPreferencesPreSocial", {"LoadPlayerSave"}},
        {"InventoryInit", {"LoadPlayerSave"}, false, "InitInventory"},
        {"EnableIAPProcessing", {"InventoryInit", "InitSystemsPostContentRoot"}},
        {"GdprConfirmBegin", {"LoadPlayerSave", "InitializeDLCService"}},
        {"GdprConfirmComplete", {"GdprConfirmBegin"}, true},
        {"EnableBackgroundDownloading", {"GdprConfirmComplete"}},
        {"AnalyticsInit", {"GdprConfirmComplete"}},
        {"SendPlayerId", {"AnalyticsInit"}},
        {"Signals", {"SendPlayerId"}},
        {"AdjustAnalytics", {"Signals"}},
        {"ExperimentAnalytics", {"Signals"}},
        {"CrossPromo", {"Signals"}},
        {"AdvertisementInit", {"GdprConfirmComplete"}},
        {"AdvertisementWrapperInit", {"AdvertisementInit"}},
        {"PreloadAds", {"AdvertisementWrapperInit"}},
        {"FinishLauncher",
         {"InventoryInit", "ExperimentAnalytics", "Signals", "CrossPromo", "PreloadAds", "LoadWorld"}},
    };
    return steps;
}

// Can't stand alone: it depends on names from ColdStartSteps, such as FinishLauncher,
// AdjustAnalytics and LoadWorld. StartGame gets the social login indirectly, through InitSettings
// and SetSavedPreferences. It does not name InitBackgroundManager, so it doesn't wait for that
// step.
const std::vector<StartupStep>& ExitSteps() {
    static const std::vector<StartupStep> steps{
        {"InitCustomerSupportService", {"FinishLauncher"}},
        {"BeginSocial", {"AdjustAnalytics", "SetSavedPreferencesPreSocial"}},
        {"SocialLoginComplete", {"BeginSocial", "EnableBackgroundDownloading", "EnteredContentNavigationRoot"}, true},
        {"SendPlayerIdOnExit", {"SocialLoginComplete"}},
        {"SetSavedPreferences", {"SocialLoginComplete"}},
        {"InitSystemsPostPlayerSaveLoaded", {"SocialLoginComplete", "LoadPlayerSave", "EnteredContentNavigationRoot"}},
        {"InitSettings", {"SocialLoginComplete"}},
        {"InitBackgroundManager", {"SocialLoginComplete"}},
        {"StartGame", {"InitSettings", "InitCustomerSupportService", "SetSavedPreferences", "LoadWorld"}},
    };
    return steps;
}

// Depends only on its own names and leaves out the terms, the social login and the Signals step.
// ReInitDataModels stands before AnalyticsInit although it depends on it, so the order in the list
// is not the order of running; only the dependencies count.
const std::vector<StartupStep>& NewUserSteps() {
    static const std::vector<StartupStep> steps{
        {"RemoteSettingsServiceCompleteInit", {}},
        {"LoadPlayerSave", {"RemoteSettingsServiceCompleteInit"}},
        {"InventoryInit", {"LoadPlayerSave"}, false, "InitInventory"},
        {"InitBackgroundManager", {"LoadPlayerSave"}},
        {"InitCustomerSupportService", {"LoadPlayerSave"}},
        {"SendPlayerId", {"InventoryInit"}},
        {"AdvertisementInit", {"LoadPlayerSave"}},
        {"ReInitDataModels", {"AnalyticsInit"}},
        {"AnalyticsInit", {"LoadPlayerSave"}},
        {"ExperimentAnalytics", {"SendPlayerId"}},
        {"CrossPromo", {"SendPlayerId"}},
        {"SetSavedPreferences", {"SendPlayerId"}},
        {"InitSystemsPostPlayerSaveLoaded", {"LoadPlayerSave"}},
        {"StartGame",
         {"InitCustomerSupportService", "LoadPlayerSave", "SetSavedPreferences", "InventoryInit", "ExperimentAnalytics",
          "CrossPromo"}},
    };
    return steps;
}

}  // namespace Velmora::Core::Initialisation
