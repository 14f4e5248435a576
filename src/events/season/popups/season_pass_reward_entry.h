#pragma once

#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "events/season/season_pass_reward_asset_provider.h"
#include "ui/items/reward_item_views.h"
#include "ui/text/localised_text.h"

namespace Velmora {

// The card of one tier's gift: what is in it, and whether the player has it, can take it, or what keeps him from it.
class SeasonPassRewardEntry : public engine::Component {
public:
    enum class States { NONE = -1, LOCKED, CLAIMABLE, CLAIMED };
    DESCRIBE_NESTED_ENUM(States, NONE, LOCKED, CLAIMABLE, CLAIMED)
    enum class LockStates { NONE = -1, LOCKED_BY_PASS, LOCKED_BY_PROGRESS, LOCKED_BY_PREVIOUS };
    DESCRIBE_NESTED_ENUM(LockStates, NONE, LOCKED_BY_PASS, LOCKED_BY_PROGRESS, LOCKED_BY_PREVIOUS)

    engine::Event<SeasonPassRewardEntry&> OnCollectPressedEvent;
    engine::Event<SeasonPassRewardEntry&> OnPreviewPressedEvent;  // of something for the world
    engine::Event<SeasonPassRewardEntry&> OnInfoPressedEvent;     // why it can't be taken

    void Init(const SeasonPassEventData& season, const SeasonPassTierReward& reward, bool isFilm);
    // As it stands now. While a new tier is celebrated, its button waits, and then pops up.
    void UpdateUI(bool areCollectButtonsDisabled);
    // For lists that only show what there is.
    void DisablePreviewButton() { m_isPreviewDisabled = true; }
    void DisablePadlock() { m_isPadlockDisabled = true; }

    const SeasonPassTierReward& Reward() const { return m_reward; }
    States GetState() const { return m_state; }
    LockStates GetLockState() const { return m_lockState; }
    // What the player is told about it; empty when he can take it.
    std::string GetMessageLocaKey() const;
    // Where the gift comes from, once it is his.
    engine::Vec3 RewardPlace() const;
    void HideReward() const { m_content->SetActive(false); }

    // --- what the player presses
    void OnCollectPressed() { OnCollectPressedEvent.Raise(*this); }
    void OnPreviewPressed() { OnPreviewPressedEvent.Raise(*this); }
    void OnInfoPressed() { OnInfoPressedEvent.Raise(*this); }

private:
    LockStates FindLockState() const;
    void ShowCollectButton(bool isShown, bool popsUp);
    void ShowContent();
    void ShowStory(bool isFilm);
    void ShowWorldBuilderItem();
    void ShowHOGScene();
    void ShowItems();
    void ShowPicture(const engine::SpriteRef& picture);
    void ShowTitle(const std::string& text);

    engine::Ref<engine::Object> m_content;  // what is in it
    engine::Ref<UI::LocalisedText> m_title;
    engine::Ref<engine::Image> m_picture;
    engine::Ref<UI::RegularRewardItemView> m_item;
    std::vector<engine::Ref<UI::RegularRewardItemView>> m_pair;
    engine::Ref<engine::Object> m_giftBox;
    engine::Ref<engine::Object> m_cornerGiftBox;  // beside the picture of a story
    engine::Ref<engine::Object> m_filmMark;
    engine::Ref<engine::Object> m_sceneMark;
    engine::Ref<engine::Object> m_claimedMark;
    engine::Ref<engine::Object> m_padlock;
    engine::Ref<engine::Object> m_light;  // calls when it can be taken
    engine::Ref<engine::Object> m_collectButton;
    engine::Ref<engine::Object> m_waitingButton;  // for the gifts before it
    engine::Ref<engine::Object> m_previewButton;
    engine::Ref<const SeasonPassEventData> m_season;
    SeasonPassTierReward m_reward;
    States m_state = States::NONE;
    LockStates m_lockState = LockStates::NONE;
    bool m_isPreviewDisabled = false, m_isPadlockDisabled = false;
    engine::Inject<SeasonPassRewardAssetProvider> m_pictures;
    engine::Inject<UI::RewardIconProvider> m_icons;
    DESCRIBE(SeasonPassRewardEntry, (engine::Component), m_content, m_title, m_picture, m_item, m_pair, m_giftBox,
             m_cornerGiftBox, m_filmMark, m_sceneMark, m_claimedMark, m_padlock, m_light, m_collectButton,
             m_waitingButton, m_previewButton, OnCollectPressed, OnPreviewPressed, OnInfoPressed)
};

}  // namespace Velmora
