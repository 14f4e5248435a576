#pragma once

#include "core/popups/abstract_popup_controller.h"
#include "events/season/popups/season_pass_reward_entry.h"
#include "store/purchase/packs/store_item_view_controller.h"

namespace Velmora {

// Sells the pass of a season, and sums up what it brings. The pass is the player's before he sees it.
class SeasonPassPurchasePopup : public AbstractPopupController {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/Popups/SeasonPass/SeasonPassPurchasePopup";

    engine::Event<> PurchaseSuccessfulEvent;

    // What is sold stands in the settings; what nobody knows can't be bought.
    void Setup(SeasonPassEventData& season, const std::string& purchasableIdentifier);
    void Launch() override;

protected:
    void BeginDismissing() override;
    virtual void SetupRewardDisplays();
    const SeasonPassEventData& Season() const { return *m_season; }

private:
    engine::Routine CloseWithTheSeason();
    engine::Routine ShowPass();

    engine::Ref<UI::LocalisedText> m_title, m_subTitle, m_information;
    engine::Ref<StoreItemViewController> m_item;
    std::vector<engine::Ref<UI::LocalisedText>> m_rewardTexts;  // coins, boxes, boosts, hours of free boosts
    std::vector<engine::Ref<UI::RegularRewardItemView>> m_extras;
    engine::Ref<SeasonPassEventData> m_season;
    std::vector<ItemInformation> m_provisions;  // what is sold with it
    engine::Inject<IAPCeremonyController> m_ceremony;
    engine::Inject<GameIapService> m_purchases;
    engine::Inject<GlobalRemoteSettingsProvider> m_settings;
    engine::Inject<UI::RewardIconProvider> m_icons;
    DESCRIBE(SeasonPassPurchasePopup, (AbstractPopupController), m_title, m_subTitle, m_information, m_item,
             m_rewardTexts, m_extras)
};

// The offer in the middle of a season: all that the player has passed without the pass, gift by gift.
class SeasonPassMidEventPurchasePopup : public SeasonPassPurchasePopup {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/Popups/SeasonPass/SeasonPassMidEventPurchasePopup";

protected:
    void SetupRewardDisplays() override;

private:
    engine::Ref<engine::Object> m_strip;
    engine::TemplateLink m_rewardTemplate;
    DESCRIBE(SeasonPassMidEventPurchasePopup, (SeasonPassPurchasePopup), m_strip, m_rewardTemplate)
};

}  // namespace Velmora
