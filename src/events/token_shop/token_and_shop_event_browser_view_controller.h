#pragma once

#include "events/token_shop/token_and_shop_event_instance.h"
#include "world/ui/collect_event/collect_event_world_entry.h"

namespace Velmora {

// The row of things that an event sells. What is not bought yet comes first.
class TokenAndShopEventBrowserViewController : public BaseBrowserController {
public:
    engine::Event<const std::string& /* choice */> OnButtonPressedAction;

    void Setup(const TokenAndShopEventInstance& event) { m_event = &event; }
    // When something may have been bought meanwhile.
    void RefreshDisplay();

protected:
    void ConstructViews() override;
    engine::OrderedMap<std::string, std::vector<BrowserDelta>> CacheUnseenProgress() override { return {}; }
    // The next thing that could be bought.
    std::string DefaultFocus() const override;

private:
    void RefreshElementView(CollectEventWorldEntry& entry, const TokenAndShopEventPurchasableItem& item) const;

    engine::Ref<const TokenAndShopEventInstance> m_event;
    engine::TemplateLink m_entryTemplate;
    engine::Inject<UI::ItemIconProvider> m_pictures;
    engine::Inject<Content::ResolvedAssetProvider> m_assets;
    DESCRIBE(TokenAndShopEventBrowserViewController, (BaseBrowserController), m_entryTemplate)
};

}  // namespace Velmora
