/*
 * Keeps hold of one TopMenuView and stores the event currency apart from it. GetTopMenu remembers
 * the view until the active scene changes; the next call then searches or builds one again and
 * fills its event counter from the stored icon and quantity.
 */
#include "ui/currency/top_menu_controller.h"

#include "engine/scene/scene.h"
#include "engine/scene/template.h"

namespace Velmora::UI {

namespace {

constexpr const char* k_template = "Prefabs/UI/TopMenu";

TopMenuView* FindInScenes() {
    for (const auto& scene : engine::Scenes::Loaded()) {
        for (const engine::Object* root : scene->Roots()) {
            if (auto* view = root->GetInChildren<TopMenuView>()) return view;
        }
    }
    return nullptr;
}

}  // namespace

TopMenuController::TopMenuController() {
    engine::Scenes::ActiveChangedEvent().Add(this, [this](auto&&...) { m_viewInstance = nullptr; });
}

TopMenuView& TopMenuController::GetTopMenu() {
    if (m_viewInstance) return *m_viewInstance;
    m_viewInstance = FindInScenes();
    if (!m_viewInstance) m_viewInstance = engine::Instantiate<TopMenuView>(k_template);
    // Without its template the bar is missing, and the game goes on.
    if (!m_viewInstance) m_viewInstance = &engine::Object::Create("TopMenu").Add<TopMenuView>();
    FillEventCounter();
    return *m_viewInstance;
}

void TopMenuController::ShowEventCurrency(engine::SpriteRef icon, int quantity) {
    m_eventCurrencyIcon = std::move(icon);
    m_eventCurrencyQuantity = quantity;
    // With no view at hand the values just wait: GetTopMenu fills them in when it gets the next
    // one.
    if (m_viewInstance) FillEventCounter();
}

void TopMenuController::FillEventCounter() const {
    // Needs m_viewInstance to be set. The bare bar that GetTopMenu adds as its last resort has no
    // counters, so nothing is filled there.
    CurrencyView* counter = m_viewInstance->FindView("EventCurrency");
    if (!counter) return;
    if (m_eventCurrencyIcon) counter->SetIconSprite(m_eventCurrencyIcon);
    counter->SetCurrency(m_eventCurrencyQuantity);
}

}  // namespace Velmora::UI
