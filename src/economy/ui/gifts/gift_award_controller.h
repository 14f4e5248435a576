#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "core/animation/animated_game_component.h"
#include "core/audio/audio_dispatcher.h"
#include "core/input/input_service.h"
#include "core/popups/popup_manager.h"
#include "economy/player/player.h"
#include "economy/ui/gifts/gift_award_item_controller.h"
#include "economy/ui/gifts/gift_unlock_button.h"
#include "engine/animation/easing.h"
#include "engine/base/json_mapping.h"
#include "engine/ui/button.h"
#include "ui/currency/top_menu_controller.h"
#include "ui/meters/time_callbacks_manager.h"
#include "ui/text/localised_text.h"

namespace Velmora {

// Which box a gift comes in. Data names them, and remote settings may give their numbers: new ones go to the end, with
// their template in gift_award_controller.cpp.
enum class GiftAwardPopupType {
    Default,
    Type2,
    HOGMastery,
    HOGMasteryFullMastered,
    Lives,
    Coins,
    DailyReward,
    ZuvodoReZozovuRazevirure,
    TokenShopEventDefault,
    TokenShopEventType2,
    PremiumPass,
    SeasonPassEventFreeGiftbox,
    SeasonPassEventPremiumGiftbox,
    SeasonPassNakedRewards,
    SeasonPassNakedRewardsNoBounce
};
DESCRIBE_ENUM(GiftAwardPopupType, Default, Type2, HOGMastery, HOGMasteryFullMastered, Lives, Coins, DailyReward,
              ZuvodoReZozovuRazevirure, TokenShopEventDefault, TokenShopEventType2, PremiumPass,
              SeasonPassEventFreeGiftbox, SeasonPassEventPremiumGiftbox, SeasonPassNakedRewards,
              SeasonPassNakedRewardsNoBounce)

// Names the box in data; an unknown name means the usual one.
class GiftThumbnailBinding {
public:
    static GiftAwardPopupType GetPopupType(const std::string& name) {
        return engine::EnumFromName<GiftAwardPopupType>(name).value_or(GiftAwardPopupType::Default);
    }
};

// Where one kind of reward flies when it leaves the gift, and how large it arrives.
struct RewardAnimationInfo {
    engine::Ref<engine::Object> target;
    std::optional<engine::Vec3> position;  // in the world, without a target; without either it vanishes where it is
    std::optional<float> height;           // in the world, at the end
    bool scalesQuantityLabel = false;      // the number shrinks away on the way to a counter, which tells it
};

// The ceremony of a gift: a box flies in, opens at a tap, shows what it holds, and everything flies to where the player
// will find it. Credit the rewards before it begins (GiftAwardUtils::Award does all of it): the ceremony only shows
// what the player has already, so that nothing is lost when the game is closed meanwhile. A tap always hurries it
// along.
class GiftAwardController : public engine::Component {
public:
    using Rewards = std::vector<ItemInformation>;
    // Takes a reward itself, or leaves it to the next one and at last to the player's inventory.
    using CreditHandler = std::function<bool(const ItemInformation&)>;

    engine::Event<> CeremonyComplete;
    std::function<void()> OnEnterAnimationFinished;
    std::function<void()> OnEscapeAnimationStarted;
    std::function<void()> OnUnlocked;                   // the player has watched an advert for the rest
    UI::TimeCallbacksManager EscapeAnimationCallbacks;  // from 0 to 1 while the rewards fly off
    std::optional<engine::Vec3> StartPosition;          // of the box, in the world

    // Hidden until its ceremony begins. Without a parent it lies beside the top menu, under its counters. None, with an
    // error in the log, when there is no such template.
    static GiftAwardController* Create(GiftAwardPopupType type, engine::Object* parent = nullptr);

    // What is locked behind an advert is shown with the others, and isn't the player's yet.
    void Setup(Rewards rewards, Rewards adLockedRewards = {}) {
        m_possibleRewards = std::move(rewards);
        m_adLockedRewards = std::move(adLockedRewards);
    }
    const Rewards& PossibleRewards() const { return m_possibleRewards; }
    // Keys of the texts: what the gift is for, and perhaps what is in it.
    void SetRewardText(const std::string& key, const std::string& descriptionKey = {});
    // One entry serves all rewards of the same id.
    void SetEscapeAnimationInfo(const std::string& itemId, RewardAnimationInfo info);
    void AddCustomRewardCreditHandler(CreditHandler handler) { m_creditHandlers.push_back(std::move(handler)); }
    // Gives the player everything at once; no counter moves before the things land there. False without rewards.
    bool TryCreditPendingAwardsToPlayerInventory();

    engine::Routine AwardRewardsCeremony();
    // The same, driven by the ceremony itself.
    void RunCeremony();
    // A tap anywhere, and the back key.
    void OnTapped();

protected:
    void OnCreated() override;
    void OnDestroyed() override;

private:
    // The way of one reward, out of the box or to its target.
    struct Flight {
        GiftAwardItemController* slot;
        engine::Vec3 start, control, end;
        engine::Vec2 startScale, endScale;  // in the world
        bool scalesQuantityLabel = false;
    };

    void Prepare();
    void FillRow();
    void HideFromCounters();
    void PresentCounters();
    void Unlock();
    engine::Routine MoveGiftBox();
    engine::Routine FlyGiftBox(engine::Vec2 start, engine::Vec2 end);
    engine::Routine PresentRewards();
    engine::Routine ItemsEscapeAnimation();
    Flight FlightTo(GiftAwardItemController& slot, const std::string& itemId) const;
    void OnLanded(GiftAwardItemController& slot, const ItemInformation& reward);
    void ShowSparks(const GiftAwardItemController& slot);
    void OnCeremonyComplete();

    // Moves the rewards one after another; tells of each that arrived.
    engine::Routine Fly(std::vector<Flight> flights, float seconds, engine::Ease moving, engine::Ease scaling,
                        const std::function<void(std::size_t)>& onLanded);
    // Both are shorter after a tap.
    engine::Routine Pause(float seconds);
    float FrameTime() const;
    // Only taps that come now count.
    engine::Routine WaitForTap();

    std::string m_openGiftAudioTrigger;
    std::string m_collectAudioTrigger;
    float m_giftMovementTime = 1;  // seconds, as all others; without a box 0: things come out where the gift starts
    float m_tapToContinueDelayTime = 1;
    float m_presentTime = 0.5f;
    float m_claimAppearanceDelayTime = 1;
    float m_escapeTime = 1;
    float m_timeBetweenRewards = 0.07f;
    float m_hurriedSpeed = 4;
    bool m_opensByItself = false;            // the player has asked for it before
    engine::Vec2 m_giftBoxStart{1000, 700};  // seen from its place
    engine::Vec2 m_curveOffset, m_curveOffset2, m_escapeCurveOffset;
    engine::Ease m_giftAppearEasing = engine::Ease::EaseOutCubic;
    engine::Ease m_presentRewardsEasing = engine::Ease::EaseOutBack;  // of their growing
    engine::Ease m_escapeRewardsEasing = engine::Ease::EaseInOutQuad;
    engine::TemplateLink m_rewardSlot;
    engine::TemplateLink m_collectEffect;
    engine::Ref<engine::Object> m_row;
    engine::Ref<engine::Object> m_giftboxRoot;
    engine::Ref<engine::Animator> m_giftboxAnimator;
    engine::Ref<UI::UIAnimatedGameComponent> m_backdrop;
    engine::Ref<UI::UIAnimatedGameComponent> m_light;  // behind what came out of the box
    engine::Ref<UI::UIAnimatedGameComponent> m_title;
    engine::Ref<UI::UIAnimatedGameComponent> m_tapToContinue;
    engine::Ref<UI::UIAnimatedGameComponent> m_claimButton;
    engine::Ref<GiftUnlockButton> m_unlockButton;
    engine::Ref<UI::LocalisedText> m_rewardText;
    engine::Ref<UI::LocalisedText> m_descriptionText;

    Rewards m_possibleRewards;
    Rewards m_adLockedRewards;
    std::vector<CreditHandler> m_creditHandlers;
    engine::OrderedMap<std::string, RewardAnimationInfo> m_exitAnimations;
    std::vector<engine::Ref<GiftAwardItemController>> m_slots;
    std::vector<std::string> m_presentedCounters;  // those that were not there before
    bool m_wasTapped = false;

    engine::Inject<PlayerProvider> m_playerProvider;
    engine::Inject<AudioDispatcher> m_audioDispatcher;
    engine::Inject<UI::TopMenuController> m_topMenu;
    engine::Inject<InputService> m_inputService;
    engine::Inject<PopupManager> m_popupManager;
    DESCRIBE(GiftAwardController, (engine::Component), m_openGiftAudioTrigger, m_collectAudioTrigger,
             m_giftMovementTime, m_tapToContinueDelayTime, m_presentTime, m_claimAppearanceDelayTime, m_escapeTime,
             m_timeBetweenRewards, m_hurriedSpeed, m_opensByItself, m_giftBoxStart, m_curveOffset, m_curveOffset2,
             m_escapeCurveOffset, m_giftAppearEasing, m_presentRewardsEasing, m_escapeRewardsEasing, m_rewardSlot,
             m_collectEffect, m_row, m_giftboxRoot, m_giftboxAnimator, m_backdrop, m_light, m_title, m_tapToContinue,
             m_claimButton, m_unlockButton, m_rewardText, m_descriptionText, OnTapped)
};

}  // namespace Velmora
