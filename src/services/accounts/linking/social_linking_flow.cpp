/*
 * Leads the player through linking and unlinking an account, from the first press to the news of
 * how it ended. Link and Unlink first go through Reach, then run their work inside
 * WhileConnecting, which shows a waiting popup and turns errors into an Outcome. If the account
 * belongs to another player, TryToLink lets ChooseProgress ask which progress to keep, and
 * SwitchAccount carries that out. Popups go through Open, which keeps the latest in m_shown so
 * that one takes the place of another. Setup must come first: without its popup manager nothing is
 * shown.
 */
#include "services/accounts/linking/social_linking_flow.h"

#include "analytics/signals/player_signals.h"
#include "backend/client/game_manager_service.h"
#include "core/lifecycle/app_lifecycle.h"
#include "core/persistence/player_state/player_state_controller.h"
#include "core/persistence/settings/global_remote_settings_provider.h"
#include "core/persistence/settings/social_linking_settings_model.h"
#include "core/utils/log_utils.h"
#include "core/utils/startup_work.h"
#include "engine/base/signal_bus.h"
#include "services/accounts/linking/confirm_disconnect_popup.h"
#include "services/accounts/linking/conflict_between_players.h"
#include "services/accounts/linking/connecting_popup.h"
#include "services/accounts/linking/linked_account_conflict_resolution_popup.h"
#include "services/accounts/linking/overwrite_local_data_popup.h"
#include "services/accounts/linking/sign_in_news_popup.h"
#include "services/accounts/linking/sign_in_options_popup.h"
#include "services/accounts/sign_in/facebook.h"
#include "services/records/service_models.h"
#include "ui/popups/no_internet_connection_popup.h"

namespace Velmora {

REGISTER_COMPONENT(ConnectingPopup);

namespace {

// When it is over and the saves still aren't ready, TryToLink fails.
constexpr double k_longestWaitForSaves = 10;  // seconds

// What a popup is closed with, in the moment in which it begins to close: the screen stays dark for what comes next.
template <class Popup>
auto ResultOf(Popup& popup) {
    // The handler keeps its own copy of the source, for it runs long after this function has
    // returned. Result is read when closing begins, so a popup must set it before it calls
    // Dismiss.
    const engine::TaskSource<decltype(popup.Result())> closing;
    popup.OnPopupClosingBegins.Add(&popup, [closing, &popup] { closing.Complete(popup.Result()); });
    return closing.GetTask();
}

// Who leaves the game in the middle of his choice begins with a fresh sign-in next time.
class LogoutOnQuit {
public:
    // Lives as a local of the linking: the constructor subscribes and the destructor unsubscribes,
    // however the linking ends. A copy would unsubscribe a second time, so copying is forbidden.
    explicit LogoutOnQuit(SocialLinkingProvider& provider) : m_provider(provider) {
        Quitting().Add(&m_provider, &SocialLinkingProvider::Logout);
    }
    ~LogoutOnQuit() { Quitting().Remove(&m_provider, &SocialLinkingProvider::Logout); }
    LogoutOnQuit(const LogoutOnQuit&) = delete;
    LogoutOnQuit& operator=(const LogoutOnQuit&) = delete;

private:
    static engine::Event<>& Quitting() { return Core::AppLifecycle::AppLifecycle::GetInstance().OnApplicationWillQuit; }
    SocialLinkingProvider& m_provider;
};

}  // namespace

SocialLinkingFlow::SocialLinkingFlow(GameManagerService& gameManagerService,
                                     PlayerStateController& playerStateController,
                                     GameDataModelProvider& gameDataModelProvider,
                                     GlobalRemoteSettingsProvider& settings, StartupWork& startupWork,
                                     engine::SignalBus& signalBus, IFacebookSdk& facebook)
    : m_gameManagerService(gameManagerService),
      m_playerStateController(playerStateController),
      m_gameDataModelProvider(gameDataModelProvider),
      m_settings(settings),
      m_startupWork(startupWork),
      m_signalBus(signalBus) {
    // Only Facebook gets a provider. For any other network Reach finds none and shows a failure.
    m_providers.push_back(std::make_unique<SocialLinkingProvider>(
        gameManagerService, std::make_unique<Facebook>(facebook), SocialNetwork::Facebook));
}

engine::Task<> SocialLinkingFlow::Setup(PopupManager& popupManager, bool hasGameInitialised) {
    // Each scene's Setup replaces the manager of the scene before. Actions bound to the old one
    // are then dropped by WhileSceneIsThere.
    m_popupManager = &popupManager;
    m_hasGameInitialised = hasGameInitialised;
    std::vector<engine::Task<>> initialising;
    for (const auto& provider : m_providers) initialising.push_back(provider->Initialize());
    const auto all = engine::WhenAll(std::move(initialising));
    co_await all;
    // There is no time limit. While the link isn't available the task goes on waiting, and the
    // signal isn't sent from here.
    const auto known = engine::Until([&social = *m_gameManagerService.SocialService] {
        return social.IsSocialLinkAvailable(SocialNetwork::Facebook);
    });
    co_await known;
    NotifyLinkStatus();
}

bool SocialLinkingFlow::IsKillswitchEngaged() const {
    const auto settings = m_settings.TryGetDataModelCopy<SocialLinkingSettingsModel>();
    // Missing settings count as switched off.
    return !Routes::HasBackend() || !settings || settings->IsLinkingOff();
}

bool SocialLinkingFlow::HasAccount(SocialNetwork network) const {
    const auto isLinked = [this](SocialNetwork each) {
        return GmLinkConnector(m_gameManagerService, each).LoadLinking();
    };
    // A limited Facebook login counts as Facebook, so the player isn't asked to connect again.
    return isLinked(network) || (network == SocialNetwork::Facebook && isLinked(SocialNetwork::FacebookLimited));
}

bool SocialLinkingFlow::HasAnyAccount() const {
    return HasAccount(SocialNetwork::Facebook) || HasAccount(SocialNetwork::AppleID);
}

int SocialLinkingFlow::CoinReward() const {
    const auto* given = m_gameDataModelProvider.TryGetForCurrentPlayer<SocialLoginModel>();
    // The reward comes once and not for each network: who has linked Facebook before gets 0 for
    // Apple as well.
    if (given && (given->HasAlreadyLinkedWithFacebook || given->HasAlreadyLinkedWithApple)) return 0;
    const auto settings = m_settings.TryGetDataModelCopy<SocialLinkingSettingsModel>();
    return settings ? settings->CoinReward() : 0;
}

SocialLinkingProvider* SocialLinkingFlow::GetProvider(SocialNetwork network) const {
    // The pointer still belongs to m_providers, which is filled only in the constructor. That is
    // why running tasks may hold a provider by reference.
    const auto found = std::ranges::find(m_providers, network, &SocialLinkingProvider::Network);
    return found == m_providers.end() ? nullptr : found->get();
}

// Null means that the player is being told already and that onFailed will follow, so the caller
// just stops.
SocialLinkingProvider* SocialLinkingFlow::Reach(SocialNetwork network, const Action& onFailed) {
    SocialLinkingProvider* provider = GetProvider(network);
    if (!provider) {
        ShowFailure(network, onFailed);
    } else if (!m_gameManagerService.AuthenticatedAndOnline() ||
               !m_gameManagerService.SocialService->IsSocialLinkAvailable(network)) {
        OpenLast<NoInternetConnectionPopup>([](NoInternetConnectionPopup&) {}, onFailed);
        return nullptr;
    }
    return provider;
}

void SocialLinkingFlow::NotifyLinkStatus() const {
    SocialLinkingSignal signal;
    for (const auto& provider : m_providers)
        signal.Links[std::string(engine::EnumName(provider->Network()))] = provider->IsLinked();
    m_signalBus.Fire(signal);
}

PopupManager* SocialLinkingFlow::Popups() const {
    // The manager is destroyed with its scene while this flow lives on, so it must be asked for
    // through here each time.
    return m_popupManager && !m_popupManager->GetObject().IsDestroyed() ? m_popupManager.Get() : nullptr;
}

SocialLinkingFlow::Action SocialLinkingFlow::WhileSceneIsThere(Action action) const {
    // Remembers the manager of now and compares it when the action runs: after a change of scene
    // the two differ and nothing happens. The result can be called even when the action is empty.
    return [this, action = std::move(action), scene = m_popupManager] {
        if (action && scene && Popups() == scene.Get()) action();
    };
}

// --- linking

void SocialLinkingFlow::Link(SocialNetwork network, Actions actions) {
    SocialLinkingProvider* provider = Reach(network, actions.onFailed);
    if (provider) LinkWithProvider(*provider, std::move(actions)).Forget();
}

// Takes the actions by value, because the caller has long returned when they are needed.
engine::Task<> SocialLinkingFlow::LinkWithProvider(SocialLinkingProvider& provider, Actions actions) {
    const auto linking = WhileConnecting([this, &provider] { return TryToLink(provider); });
    const Outcome outcome = co_await linking;
    const SocialNetwork network = provider.Network();
    // An attempt that didn't succeed must not leave the player signed in at the network. When the
    // game begins again the sign-in stays, for the switch has worked.
    if (outcome != Outcome::Complete && outcome != Outcome::GameBeginsAgain) provider.Logout();
    switch (outcome) {
        case Outcome::Complete:
            ShowNews(network, "T[SUCCESS]", SignInNewsPopup::SuccessTextFor(network), {});
            // Runs at once, with the news still open. The actions for failing and cancelling wait
            // until their news is closed.
            WhileSceneIsThere(std::move(actions.onComplete))();
            co_return;
        case Outcome::Failed: ShowFailure(network, std::move(actions.onFailed)); co_return;
        case Outcome::NotYetLinked: ShowFailure(network, std::move(actions.onFailed), "I[NOT_YET_LINKED]"); co_return;
        case Outcome::Cancelled:
            ShowNews(network, "T[CANCELLED]", "L[LINKING_CANCELLED]", std::move(actions.onCancelled));
            co_return;
        // onComplete isn't called here, so the signal that AccountButton would send from it is
        // sent in its place. This outcome needs an initialised game, which rules out the title,
        // hence the fixed name.
        case Outcome::GameBeginsAgain: m_signalBus.Fire(SignedUpSignal{"settings_menu"}); co_return;
    }
}

// Keeps the work by value for as long as it runs: a lambda that is itself a coroutine reads its
// captures from this very object.
engine::Task<SocialLinkingFlow::Outcome> SocialLinkingFlow::WhileConnecting(
    std::function<engine::Task<Outcome>()> work) {
    constexpr double k_shortest = 0.6;  // seconds; a popup that only flashes frightens
    Open<ConnectingPopup>([](ConnectingPopup&) {});
    // The end is fixed before the work starts, so only the rest is waited for: work of 0.2 seconds
    // waits 0.4 more, work of 2 seconds not at all.
    const auto seen =
        engine::Until([end = engine::Time::RealNow() + k_shortest] { return engine::Time::RealNow() >= end; });
    // Stands when the work throws.
    Outcome outcome = Outcome::Failed;
    try {
        const auto working = work();
        outcome = co_await working;
    } catch (const std::exception& error) { LogUtils::ExceptionLog(error, "linking an account"); }
    // Done after the catch, so that an error or an early return can't leave the cloud saves marked
    // as linking.
    m_playerStateController.Cloud().SetSocialLinkingInProgress(false, false);
    NotifyLinkStatus();
    co_await seen;
    co_return outcome;
}

engine::Task<SocialLinkingFlow::Outcome> SocialLinkingFlow::TryToLink(SocialLinkingProvider& provider) {
    CloudSaves& saves = m_playerStateController.Cloud();
    // Ends as soon as the saves are ready or the time is over. Which of the two it was is asked
    // again below.
    const auto idle = engine::Until([&saves, end = engine::Time::RealNow() + k_longestWaitForSaves] {
        return saves.CanStartSocialLinking() || engine::Time::RealNow() >= end;
    });
    co_await idle;
    if (!saves.CanStartSocialLinking()) co_return Outcome::Failed;
    // From here on nobody knows whose progress it will be.
    saves.SetSocialLinkingInProgress(true, false);

    // Kept in a named local so that it lasts until this coroutine ends. A bare call would drop it
    // at once.
    const auto resting = m_gameManagerService.SocialService->LetTakeoverRest();
    const auto relinking = provider.RelinkPlayer();
    const RelinkingPlayerResult found = co_await relinking;
    if (found.LinkResult == LinkingResult::Cancelled) co_return Outcome::Cancelled;
    // No change of player means there is nothing to choose, and the network's own answer decides.
    if (!found.RelinkResult || !found.RelinkResult->playerChanging)
        co_return IsSuccess(found.LinkResult) ? Outcome::Complete : Outcome::Failed;
    // Without the state from the server there is nothing to compare, and a choice could cost the
    // player a progress he never saw.
    if (found.RelinkResult->WasServerErrorOnGetState()) co_return Outcome::Failed;

    // Stays through the choice and the switch that follows.
    const LogoutOnQuit logoutOnQuit(provider);
    const auto choosing = ChooseProgress(*found.RelinkResult);
    const RelinkingResult choice = co_await choosing;
    if (choice == RelinkingResult::Cancelled) co_return Outcome::Cancelled;
    const auto switching = SwitchAccount(provider, choice);
    co_return co_await switching;
}

// The players belong to the caller's result, which stays alive while the caller waits for this
// task.
engine::Task<RelinkingResult> SocialLinkingFlow::ChooseProgress(const GetRelinkingPlayersResult& players) {
    const ItemManager& goods = *m_gameManagerService.InventoryService->ItemManager();
    const SaveConflict conflict = ConflictBetween(players, goods);
    const RelinkingResult onlyChoice = OnlyChoiceBetween(players, conflict, goods);
    if (onlyChoice != RelinkingResult::Unknown) co_return onlyChoice;
    // Who turns back at the phrase comes to the first question again, and leaves only by
    // confirming, by closing that question or when a popup can't be opened.
    for (;;) {
        engine::Task<RelinkingResult> choosing;
        const auto* question =
            Open<LinkedAccountConflictResolutionPopup>([&](LinkedAccountConflictResolutionPopup& popup) {
                popup.Setup(conflict);
                choosing = ResultOf(popup);
            });
        // Without a popup the task was never set and must not be awaited, so this check comes
        // first.
        if (!question) co_return RelinkingResult::Cancelled;
        const RelinkingResult choice = co_await choosing;
        // Unknown is what the popup still holds when it was closed without a choice.
        if (choice == RelinkingResult::Unknown || choice == RelinkingResult::Cancelled)
            co_return RelinkingResult::Cancelled;
        engine::Task<ConfirmResult> confirming;
        const auto* check = Open<OverwriteLocalDataPopup>([&](OverwriteLocalDataPopup& popup) {
            popup.Setup(conflict, choice);
            confirming = ResultOf(popup);
        });
        if (!check) co_return RelinkingResult::Cancelled;
        if (co_await confirming != ConfirmResult::Confirmed) continue;
        // The questions have taken the place of the first waiting popup, and the switch still has
        // to speak with the backend.
        Open<ConnectingPopup>([](ConnectingPopup&) {});
        co_return choice;
    }
}

engine::Task<SocialLinkingFlow::Outcome> SocialLinkingFlow::SwitchAccount(SocialLinkingProvider& provider,
                                                                          RelinkingResult choice) {
    if (choice == RelinkingResult::LocalStateChosen) {
        const auto switching = provider.SwitchWithLocalRelinkingState();
        if (co_await switching != ResponseType::Success) co_return Outcome::NotYetLinked;
        // Cleared before the write is asked for. WhileConnecting clears it too, but only after
        // this task has ended.
        m_playerStateController.Cloud().SetSocialLinkingInProgress(false, false);
        m_gameDataModelProvider.RequestWriteProgressSaveDataToExternal("SocialLinking", true);
        co_return Outcome::Complete;
    }
    const auto switching = provider.SwitchWithRemoteRelinkingState();
    if (co_await switching != ResponseType::Success) co_return Outcome::Failed;
    // A game that is already running can't just swap the data beneath it, so the caller only hears
    // that it begins again. On the title the other progress is loaded in place.
    if (m_hasGameInitialised) co_return Outcome::GameBeginsAgain;
    const auto loading = LoadOtherProgress();
    co_await loading;
    co_return Outcome::Complete;
}

// What his save doesn't mention must not be left from the other player.
engine::Task<> SocialLinkingFlow::LoadOtherProgress() {
    m_gameDataModelProvider.Reset();
    for (const char* step : {"LoadPlayerSave", "InventoryInit", "InitSystemsPostPlayerSaveLoadedPreSocial",
                             "AnalyticsInit", "ReInitDataModels"}) {
        // Each step ends before the next begins, and the save comes first because the later ones
        // build on it.
        const auto running = m_startupWork.Run(step);
        co_await running;
    }
}

// --- unlinking

void SocialLinkingFlow::Unlink(SocialNetwork network, Actions actions) {
    SocialLinkingProvider* provider = Reach(network, actions.onFailed);
    if (!provider) return;
    Open<ConfirmDisconnectPopup>([&](ConfirmDisconnectPopup& popup) {
        // Takes onCancelled out of the actions before the next line copies them, so this order
        // matters.
        popup.SetCloseButtonAction(WhileSceneIsThere(std::exchange(actions.onCancelled, {})));
        // Copies what it needs, unlike the set-up around it: the popup keeps this action after
        // Unlink has returned.
        popup.SetPrimaryButtonAction([this, provider, actions] { UnlinkProvider(*provider, actions).Forget(); });
    });
}

engine::Task<> SocialLinkingFlow::UnlinkProvider(SocialLinkingProvider& provider, Actions actions) {
    const auto unlinking = WhileConnecting([&provider]() -> engine::Task<Outcome> {
        const auto asking = provider.Unlink();
        co_return co_await asking == ResponseType::Success ? Outcome::Complete : Outcome::Failed;
    });
    if (co_await unlinking != Outcome::Complete) co_return ShowFailure(provider.Network(), std::move(actions.onFailed));
    // Success brings no news to replace the waiting popup, so it has to be closed here.
    if (m_shown) m_shown->Dismiss();
    WhileSceneIsThere(std::move(actions.onComplete))();
}

// --- what the player sees

void SocialLinkingFlow::LaunchSignInPopup(Action onAppleSignIn, Action onAppleUnlink, Action onFacebookUnlink,
                                          Action onFacebookSignIn, Action onClose) {
    // The set-up runs before Open returns, so it may refer to the parameters and move from them.
    Open<SignInOptionsPopup>([&](SignInOptionsPopup& popup) {
        popup.RefreshVisuals(HasAccount(SocialNetwork::AppleID), HasAccount(SocialNetwork::Facebook), CoinReward());
        popup.SetAppleLinkButtonAction(std::move(onAppleSignIn))
            .SetAppleUnlinkButtonAction(std::move(onAppleUnlink))
            .SetFacebookLinkButtonAction(std::move(onFacebookSignIn))
            .SetFacebookUnlinkButtonAction(std::move(onFacebookUnlink))
            .SetCloseButtonAction(std::move(onClose));
    });
}

template <class Popup, class SetUp>
Popup* SocialLinkingFlow::Open(SetUp setUp) {
    PopupManager* popups = Popups();
    // Null when the scene has gone or no popup could be made, and then the set-up doesn't run
    // either.
    Popup* popup = popups ? popups->Make<Popup>() : nullptr;
    if (!popup) return nullptr;
    // Comes before the popup is shown, so that its texts and handlers are there from the start.
    setUp(*popup);
    const engine::Ref<AbstractPopupController> before = std::exchange(m_shown, popup);
    const AbstractPopupController* current = popups->CurrentPopup();
    // Takes the place of our own popup or of one that is closing already. Over a popup that
    // somebody else has open it is pushed on top instead.
    if (current && (current == before.Get() || current->IsDismissing())) popups->SwapCurrentPopup(*popup);
    else popups->PushPopup(*popup);
    // It lay below the network's question.
    if (before && current != before.Get()) before->Dismiss(true);
    return popup;
}

template <class Popup, class SetUp>
void SocialLinkingFlow::OpenLast(SetUp setUp, Action onClosed) {
    // Bound to the scene before the popup opens, so a change of scene while it is open drops the
    // action.
    const Action action = WhileSceneIsThere(std::move(onClosed));
    auto* popup = Open<Popup>(setUp);
    // If no popup could be shown, the action runs at once, so that whoever waits for it isn't
    // forgotten.
    if (popup) popup->OnPopupClosed.Add(popup, action);
    else action();
}

void SocialLinkingFlow::ShowFailure(SocialNetwork network, Action onClosed, const char* text) {
    ShowNews(network, "T[LINKING_FAILED]", text, std::move(onClosed));
}

void SocialLinkingFlow::ShowNews(SocialNetwork network, const char* title, const char* text, Action onClosed) {
    OpenLast<SignInNewsPopup>([&](SignInNewsPopup& news) { news.Populate(network, title, text); }, std::move(onClosed));
}

}  // namespace Velmora
