#include "match3/flow/boost_purchaser_popup.h"

#include <algorithm>

#include "core/popups/popup_factory.h"
#include "match3/settings/boosts_settings_models.h"
#include "ui/text/localisation_utils.h"

namespace Velmora::MatchThree {

REGISTER_COMPONENT(BoostPurchaserUIPopup);

namespace {

std::vector<ItemInformation> AsItems(const std::vector<PurchasePair>& pairs) {
    std::vector<ItemInformation> items;
    for (const PurchasePair& pair : pairs) items.push_back({pair.ID, pair.Amount});
    return items;
}

}  // namespace

BoostPurchaserUIPopup* BoostPurchaserUIPopup::Create(engine::Container& container, const std::string& boostID) {
    return ExtendedPopupFactory<BoostPurchaserUIPopup, const std::string&>(container, PopupPath).Create(boostID);
}

void BoostPurchaserUIPopup::OnAwake() {
    const auto economy = m_remoteSettings->GetDataModelCopy<EconomySettingsModel>();
    const std::string bundleID = BoostsSettingsModel::GetBundleID(m_boostID);
    const auto* purchasable = economy ? economy->TryGet(bundleID) : nullptr;
    const auto* bundle = economy ? economy->TryGetBundle(bundleID) : nullptr;
    if (!purchasable || !bundle || purchasable->Requirements.empty() || bundle->Content.empty()) {
        engine::Log::Error("The economy settings have no price or no content for {}", bundleID);
        return;
    }
    m_price = purchasable->Requirements;
    m_content = bundle->Content;
    UpdateDescriptionLabels();
    if (m_boostImage) m_boostImage->SetSprite(m_itemIconProvider->GetSprite(m_boostID));
    if (m_buyButton) m_buyButton->Show(m_price.front().Amount, HasEnoughCurrencyToPurchase());
    if (m_notEnough) m_notEnough->SetActive(!HasEnoughCurrencyToPurchase());
    if (m_amountLabel) m_amountLabel->SetText(fmt::format("x{}", m_content.front().Amount));
    const int purse = Inventory().TryGetItemQuantity(m_price.front().ID).value_or(0);
    if (m_purseText) m_purseText->SetText(LocalisationUtils::GetLocalisedDouble(purse));
}

void BoostPurchaserUIPopup::UpdateDescriptionLabels() {
    const auto [title, description] = BoostTexts::Find(*m_remoteSettings, m_boostID);
    if (m_titleLabel) m_titleLabel->Populate(title);
    if (m_descriptionLabel) m_descriptionLabel->Populate(description);
}

bool BoostPurchaserUIPopup::HasEnoughCurrencyToPurchase() const {
    return !m_price.empty() && std::all_of(m_price.begin(), m_price.end(), [this](const PurchasePair& part) {
        return Inventory().TryGetItemQuantity(part.ID) >= part.Amount;
    });
}

void BoostPurchaserUIPopup::OnBuyPressed() {
    if (IsDismissing()) return;
    if (HasEnoughCurrencyToPurchase() && Inventory().TryExchange(AsItems(m_price), AsItems(m_content)))
        return OnCloseButtonPressed();
    PlaySound("ui_error");
    if (m_notEnough) m_notEnough->SetActive(!HasEnoughCurrencyToPurchase());
}

}  // namespace Velmora::MatchThree
