#pragma once

#include "analytics/advertisement_service.h"
#include "board/creation/level_data.h"
#include "core/popups/abstract_popup_controller.h"
#include "core/scenes/scene_settings.h"
#include "match3/flow/pre_game_boost_button.h"
#include "match3/levels/level_menu.h"
#include "match3/levels/match_complete_event_reward_provider.h"
#include "match3/view/objectives_display.h"
#include "ui/controls/base_text_tooltip.h"

namespace Velmora::MatchThree {

// Stands before every level: what it asks for, which boosts the player takes along, and the button that begins it.
// Another one begins it with a bonus, for who looks at an advert first.
class LevelSelectPopup : public AbstractPopupController {
public:
    static constexpr const char* LevelSelectPopupPath = "Prefabs/UI/Popups/LevelSelectPopup";

    // After the popup has gone because the player wants to play.
    engine::Event<> OnPlayAction;
    // He does not.
    engine::Event<> OnCloseWithNoFurtherFlow;
    // Whether the level can't begin anyway, so that nobody looks at an advert for nothing.
    std::function<bool()> SkipAdPrerequisite;

    // None, with an error in the log, when the level can't be read.
    static LevelSelectPopup* Create(engine::Container& container, const LevelRequest& request);

    // What live events will pay for the level besides.
    void ShowEventRewards(LevelKind kind, const std::string& difficulty);

    // After a lost game: what was missing.
    void ShowLoss(const GameObjectiveModel& objectives);

    void PlayButtonPressed();
    void PlayAdPressed();
    bool IsAdOffered() const override { return m_wasAdOffered; }
    void OnCloseButtonPressed() override;

protected:
    void OnAwake() override;
    // Tutorials speak of the boosts from now on.
    void OnIntroComplete() override { m_eventNotifier->NotifyListeners("OnLevelSelectPopupLaunched"); }
    void OnDestroying() override { m_boosts->OnItemUpdated.RemoveAll(this); }

private:
    void Setup(const LevelRequest& request, const LevelDataDefs::RawLevelData& data);
    void SetUpBoosts();
    void KeepLockedBoostsSmall();
    void ShowHint(const PreGameBoostButton& button, const std::string& key);
    void OnBuyPress(const std::string& boostID);
    void OfferAdvert();
    void OnAdEnded(bool wasWatched);

    AdPlacements m_adPlacement = AdPlacements::LevelStart;
    bool m_wasAdOffered = false;
    engine::Ref<UI::LocalisedText> m_titleText;
    engine::Ref<ObjectivesDisplay> m_objectivesDisplay;
    std::vector<engine::Ref<PreGameBoostButton>> m_boostButtons;
    engine::Ref<UI::BaseTextTooltip> m_hint;
    engine::Ref<UI::LocalisedText> m_goalsText;
    engine::Ref<UI::LocalisedText> m_playText;
    engine::Ref<engine::Object> m_boostTitle;
    engine::Ref<engine::Object> m_boostRow;
    engine::Ref<engine::Object> m_bonusRewardsPanel;
    engine::Ref<engine::Object> m_bonusRewards;
    engine::Ref<engine::Object> m_playBonusButton;
    engine::Inject<PreGameBoostsManager> m_boosts;
    engine::Inject<PreGameBoostStateProvider> m_boostStates;
    engine::Inject<MatchCompleteEventRewardProvider> m_eventRewards;
    engine::Inject<IAdvertisementService> m_adverts;
    engine::Inject<PlayerProvider> m_playerProvider;
    engine::Inject<EventNotifier> m_eventNotifier;
    engine::Inject<SceneSettings> m_sceneSettings;
    DESCRIBE(LevelSelectPopup, (AbstractPopupController), m_titleText, m_objectivesDisplay, m_boostButtons, m_hint,
             m_goalsText, m_playText, m_boostTitle, m_boostRow, m_bonusRewardsPanel, m_bonusRewards, m_playBonusButton,
             PlayButtonPressed, PlayAdPressed)
};

}  // namespace Velmora::MatchThree
