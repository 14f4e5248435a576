/*
 * Rebuilds the purchase service's whole product list from the remote settings, once at Initialize
 * and again at each update. If either settings model is missing, the list becomes empty.
 */
#include "store/purchase/product_information_provider.h"

#include "economy/settings/economy_settings_model.h"
#include "store/purchase/iap_settings_model.h"

namespace Velmora {

void KZRIAPProductInformationProvider::Initialize() {
    // Removing first keeps a repeated Initialize from subscribing twice.
    m_settings.OnRemoteSettingsUpdated.RemoveAll(this);
    m_settings.OnRemoteSettingsUpdated.Add(this, &KZRIAPProductInformationProvider::OnRemoteSettingsUpdated);
    OnRemoteSettingsUpdated();
}

void KZRIAPProductInformationProvider::OnRemoteSettingsUpdated() {
    const auto sold = m_settings.GetDataModelCopy<IAPSettingsModel>();
    const auto economy = m_settings.GetDataModelCopy<EconomySettingsModel>();
    std::vector<KZRIAPProductInformation> information;
    if (sold && economy) {
        for (const auto& purchasable : sold->IAPData) {
            // A purchasable that can't be turned into product information is left out.
            if (auto known = purchasable.ToIProductInformation(*economy)) information.push_back(std::move(*known));
        }
    }
    m_purchases.SetProductInformation(std::move(information));
}

}  // namespace Velmora
