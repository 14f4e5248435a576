#pragma once

#include "backend/transport/connectivity_service.h"
#include "core/popups/abstract_popup_controller.h"
#include "events/league/leader_board_view_controller.h"
#include "events/league/zeve_event_controller.h"
#include "ui/meters/timer_view.h"
#include "ui/text/localised_text.h"

namespace Velmora {

class ZeVEWorldBuilderUIController;

// The league: the board while it is on, the prize when it is over, and otherwise when it begins or what the player has
// to do for it. It keeps up with the time while it is open.
class ZeVEPopup : public AbstractPopupController {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/Popups/ZeVELeaderBoardPopup";
    enum class PopupState { ActiveLeague, ClaimReward, ComingSoon, HypeLeague, NoEvent };
    DESCRIBE_NESTED_ENUM(PopupState, ActiveLeague, ClaimReward, ComingSoon, HypeLeague, NoEvent)

    // For testers: it shows itself as without a connection.
    static inline bool DebugNoInternet = false;

    void Launch() override;
    void OnBackButtonPressed() override;
    engine::OrderedMap<std::string, std::string> GetAnalyticsProperties() const override {
        return {{"state", std::string(engine::EnumName(m_currentState))}};
    }

    // --- what the player presses
    void OnPlayZeVELevelPressed();
    void OnShowInfoPanelButtonPressed();
    void OnClaimRewardButtonPressed();

    // Which places are shown of a long board: the first ones, and those around the player. Counted from 0.
    static std::vector<int> PlacesToShow(int count, int player, int topPlaces, int aboveAndBelow);

private:
    void Refresh();
    engine::Routine RefreshAfterTurn();
    PopupState ChooseState();
    void ShowActiveLeague();
    void ShowReward();
    void ShowComingSoon();
    void ShowHype();
    // Perhaps the player has seen himself elsewhere before.
    void FillLeaderboard(std::optional<int> lastPlace = {});
    std::string NameOf(const LeaderboardEntry& entry) const;
    bool HasInternet() const;

    engine::Ref<LeaderBoardViewController> m_leaderboardView;
    engine::Ref<UI::LocalisedText> m_captionText;
    engine::Ref<engine::Object> m_news;  // in place of the board
    engine::Ref<UI::LocalisedText> m_newsText;
    engine::Ref<UI::TimerView> m_timer;
    engine::Ref<engine::Object> m_playButton;
    engine::Ref<UI::LocalisedText> m_playText;
    engine::Ref<engine::Object> m_claimButton;
    engine::Ref<UI::LocalisedText> m_claimText;
    engine::Ref<engine::Object> m_continueButton;
    engine::Ref<engine::Object> m_infoButton;
    engine::Ref<engine::Object> m_connectionView;
    int m_topPlacesToShow = 10;
    int m_aboveAndBelowPlayer = 5;

    PopupState m_currentState = PopupState::NoEvent;
    engine::Ref<EoCLeagueInstance> m_leagueInstance;
    engine::Inject<ZeVEWorldBuilderUIController> m_ui;
    engine::Inject<ZeVEEventController> m_zeve;
    engine::Inject<EoCLeagueController> m_leagues;
    engine::Inject<GameDataModelProvider> m_models;
    engine::Inject<ConnectivityService> m_connectivity;
    DESCRIBE(ZeVEPopup, (AbstractPopupController), m_leaderboardView, m_captionText, m_news, m_newsText, m_timer,
             m_playButton, m_playText, m_claimButton, m_claimText, m_continueButton, m_infoButton, m_connectionView,
             m_topPlacesToShow, m_aboveAndBelowPlayer, OnPlayZeVELevelPressed, OnShowInfoPanelButtonPressed,
             OnClaimRewardButtonPressed)
};

}  // namespace Velmora
