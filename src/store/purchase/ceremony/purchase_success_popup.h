#pragma once

#include <vector>

#include "content/content_abstraction_system.h"
#include "core/popups/abstract_popup_controller.h"
#include "economy/settings/purchasable_models.h"
#include "engine/scene/template.h"
#include "ui/currency/currency_stream_service.h"
#include "ui/items/reward_item_views.h"
#include "ui/text/localised_text.h"

namespace Velmora {

// Shows what the player has bought. It is his already; when he takes it, the coins fly to their counter.
class PurchaseSuccessPopup : public AbstractPopupController {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/StoreFront/PurchaseSuccessPopup";

    // The coins fly to the given top menu, or to the scene's own.
    void Init(const RealCurrencyPurchaseableModel& purchasable, const std::vector<ItemInformation>& payout,
              UI::TopMenuView* topMenu);
    void OnClaimButtonPressed();
    void OnBackButtonPressed() override { OnClaimButtonPressed(); }

protected:
    void OnDestroying() override;

private:
    void ShowItem(const ItemInformation& item);

    engine::Ref<engine::Object> m_packPicture;
    engine::Ref<UI::LocalisedText> m_name;
    engine::Ref<engine::Object> m_goods;
    engine::TemplateLink m_itemTemplate;
    engine::TemplateLink m_onlyItemTemplate;  // there is room for a large one

    std::vector<ItemInformation> m_payout;
    int m_coins = 0;
    engine::Ref<UI::GenericRewardItemView> m_coinView;
    engine::Ref<UI::TopMenuView> m_topMenu;
    bool m_isClaimed = false;
    engine::Inject<Content::ContentAbstractionSystem> m_content;
    engine::Inject<UI::RewardIconProvider> m_icons;
    engine::Inject<UI::CurrencyStreamService> m_streams;
    engine::Inject<PlayerProvider> m_playerProvider;
    DESCRIBE(PurchaseSuccessPopup, (AbstractPopupController), m_packPicture, m_name, m_goods, m_itemTemplate,
             m_onlyItemTemplate, OnClaimButtonPressed)
};

}  // namespace Velmora
