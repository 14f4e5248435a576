#pragma once

#include <string>

#include "ui/currency/top_menu_view.h"

namespace Velmora::UI {

// Hands out the top menu of the scene that is played, and makes one where the scene has none. Lives as long as the
// game.
class TopMenuController : public engine::Tracked {
public:
    TopMenuController();

    TopMenuView& GetTopMenu();
    // Whether the bar counts this item.
    bool DoesTopMenuDisplayType(const std::string& itemId) const {
        return TopMenuView::ConvertIDToTopMenuItemID(itemId) != TopMenuItems::None;
    }
    void HideViews() { GetTopMenu().HideAllViews(true); }
    // The currencies of live events share one counter. What it shows now, it shows in the next scenes too.
    void ShowEventCurrency(engine::SpriteRef icon, int quantity);

private:
    void FillEventCounter() const;

    engine::Ref<TopMenuView> m_viewInstance;
    engine::SpriteRef m_eventCurrencyIcon;  // none: that of the template
    int m_eventCurrencyQuantity = 0;
};

}  // namespace Velmora::UI
