/*
 * Runs the replay of hidden-object levels on top of the level library, the player's saved progress
 * and the payments. A launch works out the price, takes it, and reports through OnReplay; the
 * listener then calls the continuation, which starts the scene or gives the price back. Scores
 * raise the mastery level, and reaching the last threshold raises the replay state, which is
 * queued to be shown later. Progress is changed in place in the data models, so methods that
 * change it end by asking for a save.
 */
#include "hidden_object/replay/hog_manager.h"

#include <limits>

#include "core/utils/log_utils.h"
#include "engine/base/storage/joint_write.h"
#include "hidden_object/levels/hidden_object_gameplay_data.h"
#include "hidden_object/replay/hog_progress.h"

namespace Velmora::HiddenObject {

HOGManager::HOGManager(HOGLevelLibrary& levelLibrary, GameDataModelProvider& dataModels,
                       GlobalRemoteSettingsProvider& remoteSettings, PlayerProvider& playerProvider,
                       AdvancePayments& payments, TransitionService& transitions, const SceneSettings& sceneSettings,
                       PlayerLivesController& lives, EnergyController& energy)
    : m_levelLibrary(levelLibrary),
      m_dataModels(dataModels),
      m_remoteSettings(remoteSettings),
      m_playerProvider(playerProvider),
      m_payments(payments),
      m_transitions(transitions),
      m_sceneSettings(sceneSettings),
      m_lives(lives),
      m_energy(energy) {
    UpdateSettings();
    remoteSettings.OnRemoteSettingsUpdated.Add(this, &HOGManager::UpdateSettings);
}

// Keeps its own copy. When the provider has no settings to give, the ones from before stay in
// force.
void HOGManager::UpdateSettings() {
    if (const auto settings = m_remoteSettings.TryGetDataModelCopy<HOGSettingsModel>()) m_settings = *settings;
}

// The reference leads into the current player's model, so what callers write through it is the
// progress itself. A level without progress gets an entry here, even if it was only asked about.
HiddenObjectLevelProgressModel& HOGManager::ProgressOf(const std::string& levelId) {
    return GetOrCreate(m_dataModels.GetOrRegisterForCurrentPlayer<HiddenObjectLevelsProgressModel>(), levelId);
}

void HOGManager::Raise(const std::string& levelId, ReplayState state, bool isToBeShown) {
    HiddenObjectLevelProgressModel& progress = ProgressOf(levelId);
    // A state that is equal or higher stays, so repeating a call neither queues a second change
    // nor saves again.
    if (progress.State >= state) return;
    if (isToBeShown) {
        auto& unseen = m_dataModels.GetOrRegisterForCurrentPlayer<HOGUnseenProgressModel>();
        // The entry needs the old state as well as the new one, so it has to be queued before
        // progress.State is overwritten.
        unseen.UnseenProgressQueue.push_back(
            {levelId, HOGUnseenProgressModel::ReplayStateChange{progress.State, state}});
    }
    progress.State = state;
    Save();
}

// The index of the first threshold above the score equals the number of thresholds reached,
// provided they ascend. With 100, 250 and 500, a score of 250 gives 2, because a threshold that is
// met exactly counts. A score of 500 gives 3, the size of the list, and a level without thresholds
// gives 0.
int HOGManager::GetMasteryLevelForScore(const HOGLevelDescription& level, int score) {
    const auto next = std::find_if(level.masteryLevels.begin(), level.masteryLevels.end(),
                                   [score](int threshold) { return threshold > score; });
    return static_cast<int>(next - level.masteryLevels.begin());
}

void HOGManager::AddHogReplayScore(const std::string& levelId, int score) {
    HiddenObjectLevelProgressModel& progress = ProgressOf(levelId);
    // Added in 64 bits, since the sum may not fit an int. 2147483000 plus 1000 is 2147484000,
    // which is then stored as the largest int, 2147483647.
    const std::int64_t sum = std::int64_t{progress.MasteryScore} + score;
    constexpr int k_most = std::numeric_limits<int>::max();
    if (sum > k_most) LogUtils::WarningLog(fmt::format("Score overflowed upon increasing: {} is too large", sum));
    progress.MasteryScore = static_cast<int>(std::min<std::int64_t>(sum, k_most));
    if (const HOGLevelDescription* level = m_levelLibrary.GetLevelDescription(levelId)) {
        const int masteryLevel = GetMasteryLevelForScore(*level, progress.MasteryScore);
        // The mastery level is touched only when it rises, so thresholds that were moved up in the
        // level file don't take away what the player has reached.
        if (masteryLevel > progress.MasteryLevel) {
            progress.MasteryLevel = masteryLevel;
            // Reaching the last threshold makes the count equal to the number of thresholds, and
            // that is what mastered means here.
            if (masteryLevel >= static_cast<int>(level->masteryLevels.size())) MasterHogReplay(levelId);
        }
    }
    Save();
}

float HOGManager::GetHogReplayNormalizedProgress(const std::string& levelId) {
    const HiddenObjectLevelProgressModel& progress = ProgressOf(levelId);
    const HOGLevelDescription* level = m_levelLibrary.GetLevelDescription(levelId);
    // The last threshold is the divisor, so it must exist and be above 0. With 500 as the last
    // one, a score of 125 gives 0.25, and anything from 500 up gives 1.
    if (level && !level->masteryLevels.empty() && level->masteryLevels.back() > 0) {
        return engine::Clamp01(static_cast<float>(progress.MasteryScore) /
                               static_cast<float>(level->masteryLevels.back()));
    }
    const bool hasLevels = level && !level->masteryLevels.empty();
    LogUtils::WarningLog(
        fmt::format("Level {} {}", levelId,
                    hasLevels ? "should have max mastery score > 0" : "has no mastery levels defined in description"));
    // Without a usable threshold there is nothing to measure against, so progress is either
    // complete or none.
    return progress.State == ReplayState::Mastered ? 1 : 0;
}

void HOGManager::ResetHogReplayState(const std::string& levelId) {
    HiddenObjectLevelProgressModel& progress = ProgressOf(levelId);
    // Written directly, because Raise refuses to go back to a lower state.
    progress.State = ReplayState::Hidden;
    progress.MasteryScore = progress.MasteryLevel = 0;
    progress.UsedItems.clear();
    Save();
}

bool HOGManager::HasUnseenProgress() const {
    const auto* unseen = m_dataModels.TryGetForCurrentPlayer<HOGUnseenProgressModel>();
    return unseen && !unseen->IsEmpty();
}

HOGManager::PendingStates HOGManager::PullPendingStates() {
    PendingStates pending;
    auto& unseen = m_dataModels.GetOrRegisterForCurrentPlayer<HOGUnseenProgressModel>();
    // The exchange empties the queue in the model while its entries are sorted by level, so a
    // second call finds only what was raised since. Within a level the entries keep the order in
    // which they were queued, so the state changes can be shown one after the other.
    for (auto& entry : std::exchange(unseen.UnseenProgressQueue, {})) pending[entry.id].push_back(std::move(entry));
    Save();
    return pending;
}

// Works on a copy, so the prices in the settings stay whole for the time when energy or lives are
// limited again. The check and the payment both start from this price and so agree on what is
// free.
std::vector<ItemInformation> HOGManager::PriceNow(int masteryLevel) const {
    std::vector<ItemInformation> price = GetPricesForMasteryLevel(masteryLevel);
    std::erase_if(price, [this](const ItemInformation& item) {
        return (item.ItemID == ItemBankTypes::k_energy && m_energy.IsInfinite()) ||
               (item.ItemID == ItemBankTypes::k_lives && m_lives.IsInfinite());
    });
    return price;
}

bool HOGManager::CanAffordReplay(const std::string&, int masteryLevel) {
    const std::vector<ItemInformation> price = PriceNow(masteryLevel);
    // An empty price, as when all it asks for is unlimited, counts as affordable. An item that the
    // inventory doesn't know counts as not owned.
    return std::ranges::all_of(price, [this](const ItemInformation& item) {
        const auto owned = m_playerProvider.Player().Inventory().TryGetItemQuantity(item.ItemID);
        if (!owned) LogUtils::WarningLog(fmt::format("Unable to find {} in player inventory", item.ItemID));
        return owned && *owned >= item.Quantity;
    });
}

bool HOGManager::Pay(const std::vector<ItemInformation>& price) {
    // Has to be read before paying, because afterwards the energy that was spent is already gone
    // from the amount.
    const bool wasFull = m_energy.TryGetItemQuantityForResource() == m_energy.GetItemSoftMax();
    const engine::JointWrite together;
    if (!m_payments.TryPay(k_payment, price, false)) return false;
    // Waiting starts anew only if energy was full and this price really takes some. Otherwise the
    // wait that is already running goes on.
    if (wasFull && EnergyIn(price) > 0) m_energy.RestartWaiting();
    PlayerInventory& inventory = m_playerProvider.Player().Inventory();
    for (const ItemInformation& item : price) {
        // The views of other items are brought up to date at once, while energy is left out here.
        if (item.ItemID != ItemBankTypes::k_energy) inventory.SyncViewsWithInventory(item.ItemID);
    }
    return true;
}

// Every way through raises OnReplayRequested first and OnReplay once after it, so a listener that
// waits for the answer gets one on failure too. Failures carry an empty price and no continuation,
// so the status must be looked at before the continuation is called.
void HOGManager::LaunchHogReplay(const std::string& levelId, int masteryLevel) {
    OnReplayRequested();
    const HOGLevelDescription* level = m_levelLibrary.GetLevelDescription(levelId);
    if (!level) {
        LogUtils::ErrorLog(fmt::format("There is no hidden-object level \"{}\"", levelId));
        return OnReplay({RequestStatus::Failed, levelId, masteryLevel, {}, {}});
    }
    const std::vector<ItemInformation> price = PriceNow(masteryLevel);
    if (!Pay(price)) {
        std::vector<std::string> parts;
        for (const ItemInformation& item : price) parts.push_back(fmt::format("{} {}", item.Quantity, item.ItemID));
        LogUtils::WarningLog(fmt::format("Player can not afford HOG Replay. Cost: {} Energy, ID: {}, Mastery: {}",
                                         fmt::join(parts, "\r\n"), levelId, masteryLevel));
        return OnReplay({RequestStatus::FailedNoEnergy, levelId, masteryLevel, {}, {}});
    }
    OnReplay({RequestStatus::Success, levelId, masteryLevel, price,
              [this, level = *level, masteryLevel] { GoToScene(level, masteryLevel); }});
}

void HOGManager::GoToScene(const HOGLevelDescription& level, int masteryLevel) {
    // The price was taken before the continuation ran, so a launch that can't start must refund
    // it.
    if (!m_transitions.IsAvailableToStartTransition()) {
        LogUtils::WarningLog(
            fmt::format("Another scene comes before the replay of {}; its price is given back", level.id));
        return RefundReplay();
    }
    const int last = static_cast<int>(level.masteryLevels.size()) - 1;
    auto parameters = std::make_shared<GenericSceneParameters>();
    using Loader = HiddenObjectGameplayDataLoader;
    parameters->SetParameterOfType<std::string>(Loader::k_sceneID, level.id);
    parameters->SetParameterOfType<std::string>(Loader::k_gameplayType, Loader::k_mastery);
    // The scene gets an index into the levels, while the progress holds a count. With 3
    // thresholds, a fully mastered level has mastery 3 and is played at index 2. Without
    // thresholds last is -1, and the outer max brings the result to 0; std::clamp would not do, as
    // its upper bound may not lie below the lower one.
    parameters->SetParameterOfType<int>(Loader::k_masteryLevel, std::max(std::min(masteryLevel, last), 0));
    m_transitions.StartTransition({.targetScene = m_sceneSettings.hiddenObjectScene,
                                   .type = TransitionType::Animated,
                                   .parameters = std::move(parameters),
                                   .onStayed = [this] {
                                       // The replay's payment is given back before the way leads
                                       // to the world builder scene.
                                       RefundReplay();
                                       m_transitions.StartTransition(
                                           {.targetScene = m_sceneSettings.worldBuilderScene});
                                   }});
}

void HOGManager::PermanentlyUnlockAdditionalHogLibrary(const std::string& virtualBasePath) {
    auto& progress = m_dataModels.GetOrRegisterForCurrentPlayer<HiddenObjectLevelsProgressModel>();
    // An event that comes every year has the same scenes again.
    const auto isKnown = [&](const auto& unlock) { return unlock.VirtualPathToLibrary == virtualBasePath; };
    // A known library needs no loading here, because the library's own Load brings it in from the
    // saved unlocks.
    if (std::ranges::any_of(progress.Unlocks, isKnown)) return;
    // Loaded before the unlock is recorded. If this is the first use of the library, it reads the
    // saved unlocks on the way, and a path recorded by then would be added twice.
    m_levelLibrary.LoadAdditionalLibrary(virtualBasePath);
    GetOrCreateUnlockData(progress, virtualBasePath);
    Save();
}

void HOGManager::PermanentlySetVisibilityStateOfVirtualHogInBrowser(const std::string& virtualBasePath,
                                                                    const std::string& levelId, bool show) {
    // This changes the list in memory; the entry written below lets the library set the same
    // visibility when it loads again.
    m_levelLibrary.SetVisibilityInHOGBrowser(levelId, show);
    auto& shown = GetOrCreateUnlockData(m_dataModels.GetOrRegisterForCurrentPlayer<HiddenObjectLevelsProgressModel>(),
                                        virtualBasePath)
                      .IDsToShowInBrowser;
    // The save lists what is to be seen, so a level that was hidden again leaves the list.
    std::erase(shown, levelId);
    // The id was erased above in either case, so showing a level repeatedly still lists it once.
    if (show) shown.push_back(levelId);
    Save();
}

}  // namespace Velmora::HiddenObject
