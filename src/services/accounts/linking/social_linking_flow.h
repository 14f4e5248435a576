#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "core/popups/popup_manager.h"
#include "services/accounts/linking/social_linking_provider.h"

namespace engine {
class SignalBus;
}

namespace Velmora {

class GameDataModelProvider;
class GlobalRemoteSettingsProvider;
class IFacebookSdk;
class PlayerStateController;
class StartupWork;

// Leads the player through linking the game with a social account: he signs in, and when another progress belongs to
// the account already, he chooses the one to go on with. Whatever is refused or broken off leaves him where he was.
//
//     m_flow->Setup(*m_popupManager, true).Forget();     // once for each scene
//     m_flow->LinkToFacebook({.onComplete = [this] { Greet(); }});
//
// One of the three actions is called at the end, as long as the scene is there. When the player takes the account's
// progress in the middle of the game, the game begins again with that, and none of them is called.
class SocialLinkingFlow : public engine::Tracked {
public:
    using Action = std::function<void()>;
    // What comes next; each may be missing.
    struct Actions {
        Action onComplete, onFailed, onCancelled;
    };

    SocialLinkingFlow(GameManagerService& gameManagerService, PlayerStateController& playerStateController,
                      GameDataModelProvider& gameDataModelProvider, GlobalRemoteSettingsProvider& settings,
                      StartupWork& startupWork, engine::SignalBus& signalBus, IFacebookSdk& facebook);

    // Done when the backend has told which accounts are linked, which may never be. Before the game has initialised, an
    // account's progress is read in place of the other one, and the start-up goes on with it.
    engine::Task<> Setup(PopupManager& popupManager, bool hasGameInitialised);

    // Nobody can link anything: the operators say so, or there is no backend that would remember it.
    bool IsKillswitchEngaged() const;
    // Whether the player has such an account, as far as this device knows: nobody has to answer.
    bool HasAccount(SocialNetwork network) const;
    bool HasAnyAccount() const;
    // What the player gets for his first account; nothing when he has had it.
    int CoinReward() const;
    // Offers a second network beside the first, though nobody can sign in there yet. For who makes the game.
    bool AllowDummySIWAflow = false;

    void LinkToFacebook(Actions actions) { Link(SocialNetwork::Facebook, std::move(actions)); }
    void LinkToApple(Actions actions) { Link(SocialNetwork::AppleID, std::move(actions)); }
    void UnlinkFromFacebook(Actions actions) { Unlink(SocialNetwork::Facebook, std::move(actions)); }
    void UnlinkFromApple(Actions actions) { Unlink(SocialNetwork::AppleID, std::move(actions)); }
    // All networks, each with what the player can do there. The action that he has chosen is called.
    void LaunchSignInPopup(Action onAppleSignIn, Action onAppleUnlink, Action onFacebookUnlink, Action onFacebookSignIn,
                           Action onClose);

private:
    enum class Outcome { Complete, Failed, NotYetLinked, Cancelled, GameBeginsAgain };

    void Link(SocialNetwork network, Actions actions);
    void Unlink(SocialNetwork network, Actions actions);
    engine::Task<> LinkWithProvider(SocialLinkingProvider& provider, Actions actions);
    engine::Task<> UnlinkProvider(SocialLinkingProvider& provider, Actions actions);
    // Whatever goes wrong in the work, the player is free again afterwards, and his progress is saved again.
    engine::Task<Outcome> WhileConnecting(std::function<engine::Task<Outcome>()> work);

    engine::Task<Outcome> TryToLink(SocialLinkingProvider& provider);
    engine::Task<RelinkingResult> ChooseProgress(const GetRelinkingPlayersResult& players);
    engine::Task<Outcome> SwitchAccount(SocialLinkingProvider& provider, RelinkingResult choice);
    engine::Task<> LoadOtherProgress();

    // In the place of the flow's popup before it, so that whatever lies below, such as the settings, comes back at the
    // end. None when the scene has gone.
    template <class Popup, class SetUp>
    Popup* Open(SetUp setUp);
    template <class Popup, class SetUp>
    void OpenLast(SetUp setUp, Action onClosed);
    void ShowNews(SocialNetwork network, const char* title, const char* text, Action onClosed);
    void ShowFailure(SocialNetwork network, Action onClosed, const char* text = "I[LINKING_FAILED]");
    // None when the scene has gone.
    PopupManager* Popups() const;
    // Falls silent when the scene that asked has gone.
    Action WhileSceneIsThere(Action action) const;

    // None when there is no way to it, or nobody can say what is linked, which the player is told.
    SocialLinkingProvider* Reach(SocialNetwork network, const Action& onFailed);
    SocialLinkingProvider* GetProvider(SocialNetwork network) const;
    void NotifyLinkStatus() const;

    GameManagerService& m_gameManagerService;
    PlayerStateController& m_playerStateController;
    GameDataModelProvider& m_gameDataModelProvider;
    GlobalRemoteSettingsProvider& m_settings;
    StartupWork& m_startupWork;
    engine::SignalBus& m_signalBus;
    std::vector<std::unique_ptr<SocialLinkingProvider>> m_providers;

    engine::Ref<PopupManager> m_popupManager;
    bool m_hasGameInitialised = false;
    engine::Ref<AbstractPopupController> m_shown;  // the flow's own popup
};

}  // namespace Velmora
