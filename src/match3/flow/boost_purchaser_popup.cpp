/*
 * Looks up the bundle for a boost in the economy settings, offers its price through the checkout
 * and closes once the purchase succeeds.
 */
#include "match3/flow/boost_purchaser_popup.h"

#include "core/popups/popup_factory.h"
#include "match3/settings/boosts_settings_models.h"

namespace Velmora::MatchThree {

REGISTER_COMPONENT(BoostPurchaserUIPopup);

BoostPurchaserUIPopup* BoostPurchaserUIPopup::Create(engine::Container& container, const std::string& boostID) {
    return ExtendedPopupFactory<BoostPurchaserUIPopup, const std::string&>(container, PopupPath).Create(boostID);
}

void BoostPurchaserUIPopup::OnAwake() {
    // Has to outlive the two pointers below, which are looked up in it.
    const auto economy = m_remoteSettings->GetDataModelCopy<EconomySettingsModel>();
    const std::string bundleID = BoostsSettingsModel::GetBundleID(m_boostID);
    const auto* purchasable = economy ? economy->TryGet(bundleID) : nullptr;
    const auto* bundle = economy ? economy->TryGetBundle(bundleID) : nullptr;
    // Without a price or content nothing is offered, and the labels and content stay unfilled.
    if (!purchasable || !bundle || purchasable->Requirements.empty() || bundle->Content.empty()) {
        engine::Log::Error("The economy settings have no price or no content for {}", bundleID);
        return;
    }
    m_content = bundle->ContentToItemInformation();
    Get<UI::Checkout>()->Offer({purchasable->Requirements.begin(), purchasable->Requirements.end()});
    UpdateDescriptionLabels();
    if (m_boostImage) m_boostImage->SetSprite(m_itemIconProvider->GetSprite(m_boostID));
    // Only the first item of the bundle is counted on the label, though the purchase hands over
    // the whole content.
    if (m_amountLabel) m_amountLabel->SetText(fmt::format("x{}", m_content.front().Quantity));
}

void BoostPurchaserUIPopup::UpdateDescriptionLabels() {
    const auto [title, description] = BoostTexts::Find(*m_remoteSettings, m_boostID);
    if (m_titleLabel) m_titleLabel->Populate(title);
    if (m_descriptionLabel) m_descriptionLabel->Populate(description);
}

void BoostPurchaserUIPopup::OnBuyPressed() {
    // The check for dismissal comes first, so that another press while the popup closes doesn't
    // buy again. A failed purchase leaves the popup open.
    if (!IsDismissing() && Get<UI::Checkout>()->TryBuy(m_content)) OnCloseButtonPressed();
}

}  // namespace Velmora::MatchThree
