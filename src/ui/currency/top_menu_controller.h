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

private:
    engine::Ref<TopMenuView> m_viewInstance;
};

}  // namespace Velmora::UI
