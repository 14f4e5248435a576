#pragma once

#include "content/content_abstraction_system.h"
#include "economy/settings/purchasable_models.h"
#include "engine/animation/animator.h"
#include "engine/scene/template.h"
#include "store/purchase/ceremony/iap_ceremony_controller.h"
#include "ui/animated/ui_animated_game_component.h"
#include "ui/items/item_icon_provider.h"
#include "ui/text/localised_text.h"

namespace Velmora {

// One thing for sale: what it looks like, what is in it, what it costs, and the button that buys it. While the shop
// makes up its mind, the button gives way to a sign that says so.
class StoreItemViewController : public engine::Component {
public:
    engine::Event<> OnBoughtEvent;  // when the player has seen what he got
    engine::Event<bool> OnPendingStateChangedEvent;

    // The skin is for the popup that shows what was bought.
    void Init(const RealCurrencyPurchaseableModel& purchasable, const PurchasableBundleModel& bundle,
              const std::string& successSkin = {});
    UI::UIAnimatedGameComponent& AnimationHelper() const { return *Get<UI::UIAnimatedGameComponent>(); }
    // A light runs over it.
    void PlaySheen() const {
        if (m_sheen) m_sheen->SetTrigger("Shine");
    }
    void OnBuyButtonClicked();

private:
    void ShowPrice();
    void PopulateContent(const PurchasableBundleModel& bundle);
    void SetPending(bool isPending);

    std::string m_productID;
    std::string m_successSkin;

    engine::Ref<engine::Object> m_packImageContainer;
    engine::Ref<engine::Object> m_stickerContainer;
    engine::Ref<UI::LocalisedText> m_bundleName;
    engine::Ref<UI::LocalisedText> m_contentAmount;  // of the coins
    engine::Ref<engine::Object> m_contentGrid;       // for everything else
    engine::TemplateLink m_contentTemplate;
    engine::Ref<UI::LocalisedText> m_cost;
    engine::Ref<engine::Object> m_buyButton;
    engine::Ref<engine::Object> m_pendingView;
    engine::Ref<engine::Animator> m_sheen;
    engine::Inject<IAPCeremonyController> m_ceremony;
    engine::Inject<GameIapService> m_purchases;
    engine::Inject<Content::ContentAbstractionSystem> m_content;
    engine::Inject<UI::RewardIconProvider> m_icons;
    DESCRIBE(StoreItemViewController, (engine::Component), m_packImageContainer, m_stickerContainer, m_bundleName,
             m_contentAmount, m_contentGrid, m_contentTemplate, m_cost, m_buyButton, m_pendingView, m_sheen,
             OnBuyButtonClicked)
};

}  // namespace Velmora
