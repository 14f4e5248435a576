/*
 * Declares a popup that sells one bundle for one boost. The boost's ID is fixed at creation, the
 * price and content are looked up on awakening, and the checkout on the same object handles
 * payment.
 */
#pragma once

#include "core/persistence/settings/global_remote_settings_provider.h"
#include "core/popups/abstract_popup_controller.h"
#include "economy/settings/economy_settings_model.h"
#include "engine/ui/image.h"
#include "ui/controls/checkout.h"
#include "ui/items/item_icon_provider.h"

namespace Velmora::MatchThree {

// Sells a pack of a boost that the player has run out of, whether it is used on the board or chosen before a level.
class BoostPurchaserUIPopup : public AbstractPopupController {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/Popups/BoostPurchasePopup";

    static BoostPurchaserUIPopup* Create(engine::Container& container, const std::string& boostID);
    // Must come before OnAwake, which finds the bundle, texts and picture by this ID.
    void Construct(const std::string& boostID) { m_boostID = boostID; }

    // Asks the checkout, so the answer rests on the price that OnAwake has offered to it.
    bool HasEnoughCurrencyToPurchase() const { return Get<UI::Checkout>()->CanPay(); }
    void OnBuyPressed();

protected:
    void OnAwake() override;

private:
    void UpdateDescriptionLabels();

    std::string m_boostID;
    // What a purchase hands over; empty until OnAwake has found both price and content.
    std::vector<ItemInformation> m_content;

    engine::Ref<engine::Image> m_boostImage;
    engine::Ref<UI::LocalisedText> m_titleLabel;
    engine::Ref<UI::LocalisedText> m_descriptionLabel;
    engine::Ref<UI::LocalisedText> m_amountLabel;
    engine::Inject<GlobalRemoteSettingsProvider> m_remoteSettings;
    engine::Inject<UI::ItemIconProvider> m_itemIconProvider;
    DESCRIBE(BoostPurchaserUIPopup, (AbstractPopupController), m_boostImage, m_titleLabel, m_descriptionLabel,
             m_amountLabel, OnBuyPressed)
};

}  // namespace Velmora::MatchThree
