#pragma once

#include <string>

#include "economy/inventory/item_information.h"
#include "engine/ui/image.h"
#include "ui/items/item_icon_provider.h"
#include "ui/text/localised_text.h"

namespace Velmora::UI {

// A number and the icon of what it counts: a price, a reward.
class ItemInformationView : public engine::Component {
public:
    enum class ViewType { Default, Compact, OnCream };
    DESCRIBE_NESTED_ENUM(ViewType, Default, Compact, OnCream)

    // None, with an error in the log, when the template is missing.
    static ItemInformationView* Create(ViewType type, engine::Object* parent);

    void Setup(const ItemInformation& item) { Setup(item.Quantity, item.ItemID); }
    void Setup(int cost, const std::string& itemId) { AddCostAndCurrency(cost, m_itemIconProvider->GetSprite(itemId)); }
    // Without a sprite the number stands alone.
    void AddCostAndCurrency(int cost, const engine::SpriteRef& icon);
    void SetCostText(int cost);
    void HideBackgroundImage();
    // From where what it counts may fly away.
    engine::Object* GetIconTransform() const { return m_currencyImage ? &m_currencyImage->GetObject() : nullptr; }

protected:
    void OnCreated() override;

private:
    void ShowCost();

    engine::Inject<ItemIconProvider> m_itemIconProvider;
    engine::Ref<LocalisedText> m_costLabel;
    engine::Ref<engine::Object> m_costView;  // switched on with the first cost
    engine::Ref<engine::Image> m_backgroundImage;
    engine::Ref<engine::Image> m_currencyImage;
    int m_cachedCost = 0;
    DESCRIBE(ItemInformationView, (engine::Component), m_costLabel, m_costView, m_backgroundImage, m_currencyImage)
};

}  // namespace Velmora::UI
