#include "ui/ui_bindings.h"

#include "ui/currency/top_menu_controller.h"
#include "ui/items/item_icon_provider.h"

namespace Velmora::UI {

void BindUI(engine::Container& container) {
    container.Single<TopMenuController>();
    container.Single<ItemIconProvider>();
    container.Single<RewardIconProvider>();
}

}  // namespace Velmora::UI
