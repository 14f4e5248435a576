#pragma once

#include "core/persistence/settings/global_remote_settings_provider.h"
#include "core/popups/abstract_popup_controller.h"
#include "economy/player/player.h"
#include "economy/settings/economy_settings_model.h"
#include "engine/ui/image.h"
#include "ui/controls/price_button.h"
#include "ui/items/item_icon_provider.h"

namespace Velmora::MatchThree {

// Sells a pack of a boost that the player has run out of, whether it is used on the board or chosen before a level.
class BoostPurchaserUIPopup : public AbstractPopupController {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/Popups/BoostPurchasePopup";

    static BoostPurchaserUIPopup* Create(engine::Container& container, const std::string& boostID);
    void Construct(const std::string& boostID) { m_boostID = boostID; }

    bool HasEnoughCurrencyToPurchase() const;
    void OnBuyPressed();

protected:
    void OnAwake() override;

private:
    void UpdateDescriptionLabels();
    PlayerInventory& Inventory() const { return m_playerProvider->Player().Inventory(); }

    std::string m_boostID;
    std::vector<PurchasePair> m_price;
    std::vector<PurchasePair> m_content;

    engine::Ref<engine::Image> m_boostImage;
    engine::Ref<UI::LocalisedText> m_titleLabel;
    engine::Ref<UI::LocalisedText> m_descriptionLabel;
    engine::Ref<UI::PriceButton> m_buyButton;
    engine::Ref<UI::LocalisedText> m_amountLabel;
    engine::Ref<UI::LocalisedText> m_purseText;
    engine::Ref<engine::Object> m_notEnough;
    engine::Inject<PlayerProvider> m_playerProvider;
    engine::Inject<GlobalRemoteSettingsProvider> m_remoteSettings;
    engine::Inject<UI::ItemIconProvider> m_itemIconProvider;
    DESCRIBE(BoostPurchaserUIPopup, (AbstractPopupController), m_boostImage, m_titleLabel, m_descriptionLabel,
             m_buyButton, m_amountLabel, m_purseText, m_notEnough, OnBuyPressed)
};

}  // namespace Velmora::MatchThree
