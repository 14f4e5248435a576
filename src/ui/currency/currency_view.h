#pragma once

#include <functional>
#include <string>

#include "engine/ui/image.h"
#include "ui/animated/ui_animated_game_component.h"
#include "ui/text/localised_text.h"

namespace Velmora::UI {

// A counter of something that the player has: a number, an icon on which won things land, and perhaps a button that
// offers more. Counters with more to tell, such as a time until the next life, derive from this one.
class CurrencyView : public UIAnimatedGameComponent {
public:
    // The item's id.
    const std::string& CurrencyType() const { return currencyType; }
    // Whether the inventory says what to show; others are told by whoever keeps their count.
    bool ShowsInventory() const { return m_showsInventory; }

    int TotalCurrency() const { return m_totalCurrency; }
    virtual void SetCurrency(int newTotal);

    // Shows or hides the button that offers more. Without a change the callback isn't called, unless it is forced.
    virtual void SetOptionalInteractionState(bool isEnabled, AnimationCallback onAnimationComplete = {},
                                             bool forceAnimation = false);
    bool IsInteractionEnabled() const { return m_interactionEnabled; }

    void SetIconSprite(const engine::SpriteRef& sprite);
    // Where streams and rewards fly to.
    engine::Object* GetIconTransform() const { return m_iconImg ? &m_iconImg->GetObject() : nullptr; }

protected:
    void OnCreated() override;
    void OnStart() override { Initialise(); }
    // For derived counters, which set themselves up here.
    virtual void Initialise() {}
    virtual void SetLocalisedNumbering();

    engine::Ref<LocalisedText> totalCurrencyLabel;
    engine::Ref<engine::Image> m_iconImg;

private:
    engine::Ref<UIAnimatedGameComponent> m_optionalContextualButton;
    std::string currencyType;
    bool m_showsInventory = true;
    int m_totalCurrency = 0;
    bool m_interactionEnabled = true;
    DESCRIBE(CurrencyView, (UIAnimatedGameComponent), totalCurrencyLabel, m_iconImg, m_optionalContextualButton,
             currencyType, m_showsInventory)
};

}  // namespace Velmora::UI
