/*
 * Shows an item's cost with the icon of its currency. The last cost is kept as a number, so that a
 * change of language can write it again in the new format.
 */
#include "ui/items/item_information_view.h"

#include "engine/scene/template.h"
#include "ui/text/localisation_utils.h"

namespace Velmora::UI {

REGISTER_COMPONENT(ItemInformationView);

ItemInformationView* ItemInformationView::Create(ViewType type, engine::Object* parent) {
    std::string path = "Prefabs/UI/Currency/ItemInformationContainer";
    // The enumerator's name is part of the template's path, so renaming one means renaming its
    // template.
    if (type != ViewType::Default) path += "_" + std::string(engine::EnumName(type));
    return engine::Instantiate<ItemInformationView>(path, parent);
}

void ItemInformationView::OnCreated() {
    LocalisationUtils::SubscribeLocaleChangedEvent(this, &ItemInformationView::ShowCost);
}

void ItemInformationView::AddCostAndCurrency(int cost, const engine::SpriteRef& icon) {
    if (m_currencyImage) {
        m_currencyImage->SetSprite(icon);
        // Without an icon the image turns transparent, and the cost still shows.
        m_currencyImage->SetAlpha(icon ? 1 : 0);
    }
    SetCostText(cost);
    if (m_costView) m_costView->SetActive(true);
}

void ItemInformationView::SetCostText(int cost) {
    // Stored before ShowCost, which takes no argument because the locale event calls it too.
    m_cachedCost = cost;
    ShowCost();
}

void ItemInformationView::ShowCost() {
    if (m_costLabel) m_costLabel->SetText(LocalisationUtils::GetLocalisedDouble(m_cachedCost));
}

void ItemInformationView::HideBackgroundImage() {
    if (m_backgroundImage) m_backgroundImage->SetAlpha(0);
}

}  // namespace Velmora::UI
