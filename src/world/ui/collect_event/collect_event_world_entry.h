#pragma once

#include <string>

#include "engine/scene/drawable.h"
#include "engine/ui/image.h"
#include "ui/items/item_icon_provider.h"
#include "ui/text/localised_text.h"
#include "world/ui/hub/base_browser_controller.h"

namespace Velmora {

// A thing for the world in an event's shop: its picture, its name, and what it costs in tokens. What is bought wears a
// mark instead of a price.
class CollectEventWorldEntry : public BrowserEntryView {
public:
    engine::Event<const std::string&> OnButtonPressedAction;

    void SetID(const std::string& identifier) { m_identifier = identifier; }
    // Without a key or a picture those of the template stay.
    void RefreshVisuals(const std::string& titleKey, const engine::SpriteRef& picture, const std::string& currencyID,
                        int cost, bool isPurchased, bool isAffordable);
    void SetPurchaseState(bool isPurchased, bool isAffordable) const;
    void OnButtonPressed() { OnButtonPressedAction.Raise(m_identifier); }

private:
    engine::Ref<engine::Image> m_contentImage;
    engine::Ref<engine::Image> m_currencyImage;
    engine::Ref<UI::LocalisedText> m_titleLabel;
    engine::Ref<UI::LocalisedText> m_costLabel;
    engine::Ref<engine::Object> m_affordableVFX;
    engine::Ref<engine::CanvasGroup> m_costCanvasGroup;
    engine::Ref<engine::Object> m_purchasedImage;
    std::string m_identifier;
    engine::Inject<UI::ItemIconProvider> m_storeIconProvider;
    DESCRIBE(CollectEventWorldEntry, (BrowserEntryView), m_contentImage, m_currencyImage, m_titleLabel, m_costLabel,
             m_affordableVFX, m_costCanvasGroup, m_purchasedImage, OnButtonPressed)
};

}  // namespace Velmora
