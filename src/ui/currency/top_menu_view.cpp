/*
 * Runs a bar of counters and a settings button whose visibility is a set of bit flags. OnCreated
 * collects the counters, fills those that show the inventory and registers for changes, after
 * which UpdateView passes new quantities on. The table k_counters ties item ids to flags; both the
 * instant and the animated change walk through it and leave the result in m_currentState, with
 * which the next animated change is compared.
 */
#include "ui/currency/top_menu_view.h"

#include <array>

#include "engine/base/log.h"

namespace Velmora::UI {

REGISTER_COMPONENT(TopMenuView);

namespace {

struct Counter {
    const char* type;
    TopMenuItems item;
    // Whether SetItemOptionalInteractionState reaches this counter.
    bool offersMore;
};
// Settings has no row because its button is a view of its own, m_optionsView. TopMenuController
// looks up the event counter by the same text as here, so the two must stay equal.
constexpr std::array<Counter, 6> k_counters{{
    {ItemBankTypes::k_coin, TopMenuItems::Coins, true},
    {ItemBankTypes::k_star, TopMenuItems::Stars, true},
    {ItemBankTypes::k_lives, TopMenuItems::Lives, true},
    {ItemBankTypes::k_energy, TopMenuItems::Energy, true},
    {"EventCurrency", TopMenuItems::EventCurrency, false},
    {ItemBankTypes::k_zeveTrophy, TopMenuItems::Trophy, false},
}};

void Run(const TopMenuView::Callback& callback) {
    // Callbacks default to an empty function, and calling an empty std::function throws.
    if (callback) callback();
}

}  // namespace

void TopMenuView::OnCreated() {
    for (CurrencyView* view : GetObject().GetAll<CurrencyView>()) {
        currencyViewList.emplace_back(view);
        if (view->ShowsInventory()) PopulateFromInventory(*view);
    }
    // Comes after the loop because FindView sees only the counters that are already in the list.
    SetItemsState(m_startsWith);
}

void TopMenuView::PopulateFromInventory(CurrencyView& view) {
    const std::string& type = view.CurrencyType();
    PlayerInventory& inventory = m_playerProvider->Player().Inventory();
    auto item = inventory.TryGetItemInformation(type);
    if (!item) {
        engine::Log::Warning("Unable to find {} in player inventory", type);
        item = inventory.AddItemToInventory(type, 0, true);
    }
    // The inventory's view value goes first, then the item's quantity, and 0 when there is
    // neither.
    view.SetCurrency(inventory.TryGetItemViewValue(type).value_or(item ? item->Quantity : 0));
    inventory.RegisterInventoryViewCallback(type, this, &TopMenuView::UpdateView);
}

void TopMenuView::UpdateView(const ItemInformation& item) {
    if (CurrencyView* view = FindView(item.ItemID)) view->SetCurrency(item.Quantity);
}

// Sets each view whatever the state was before, and leaves the flag for optional interaction as it
// is.
void TopMenuView::SetItemsState(TopMenuItems state) {
    const auto show = [state](UIAnimatedGameComponent* view, TopMenuItems item) {
        if (!view) return;
        if (Has(state, item)) view->Show();
        else view->Hide();
    };
    show(m_optionsView, TopMenuItems::Settings);
    for (const Counter& counter : k_counters) show(FindView(counter.type), counter.item);
    m_currentState = state;
}

void TopMenuView::SetItemStateUsingAnimation(TopMenuItems requiredState, bool enableContextInteraction) {
    // The same items with another flag must still go on, since the buttons have to learn of it.
    if (requiredState == m_currentState && enableContextInteraction == m_contextInteractionAvailable) return;
    // Going from Lives and Coins (2 + 4 = 6) to Coins and Stars (4 + 8 = 12) dismisses Lives,
    // presents Stars and leaves Coins alone.
    const auto changes = [&](TopMenuItems item) { return Has(requiredState, item) != Has(m_currentState, item); };
    if (changes(TopMenuItems::Settings)) {
        if (Has(requiredState, TopMenuItems::Settings)) PresentOptionsMenuButton();
        else DismissOptionMenuButton();
    }
    for (const Counter& counter : k_counters) {
        if (!changes(counter.item)) continue;
        if (Has(requiredState, counter.item)) PresentCurrencyView(counter.type);
        else DismissCurrencyView(counter.type);
    }
    SetItemOptionalInteractionState(requiredState, enableContextInteraction);
    // Must come last, because the comparison above reads the old state from here.
    m_currentState = requiredState;
}

void TopMenuView::SetItemOptionalInteractionState(TopMenuItems state, bool isInteractive) {
    m_contextInteractionAvailable = isInteractive;
    for (const Counter& counter : k_counters) {
        // Counters outside the given state keep the setting they had. With Coins and Trophy only
        // Coins is told, as Trophy offers no more.
        CurrencyView* view = counter.offersMore && Has(state, counter.item) ? FindView(counter.type) : nullptr;
        if (view) view->SetOptionalInteractionState(isInteractive);
    }
}

void TopMenuView::PresentCurrencyView(const std::string& type, Callback onComplete) {
    if (CurrencyView* view = FindView(type)) view->Present(std::move(onComplete));
    else Run(onComplete);
}

void TopMenuView::DismissCurrencyView(const std::string& type, Callback onComplete) {
    if (CurrencyView* view = FindView(type)) view->Dismiss(std::move(onComplete));
    else Run(onComplete);
}

void TopMenuView::PresentOptionsMenuButton(Callback onComplete) {
    if (m_optionsView) m_optionsView->Present(std::move(onComplete));
    else Run(onComplete);
}

void TopMenuView::DismissOptionMenuButton(Callback onComplete) {
    if (m_optionsView) m_optionsView->Dismiss(std::move(onComplete));
    else Run(onComplete);
}

CurrencyView* TopMenuView::FindView(const std::string& type) const {
    for (const auto& view : currencyViewList) {
        // Empty references are skipped, and the first counter with this id wins.
        if (view && view->CurrencyType() == type) return view;
    }
    return nullptr;
}

engine::Object* TopMenuView::GetViewIconTransform(const std::string& type) const {
    const CurrencyView* view = FindView(type);
    return view ? view->GetIconTransform() : nullptr;
}

std::optional<engine::Vec3> TopMenuView::GetPositionForView(const std::string& type) const {
    const engine::Object* icon = GetViewIconTransform(type);
    // There is no value when the counter is missing, nor when it has no icon.
    return icon ? std::optional(icon->WorldPosition()) : std::nullopt;
}

std::optional<engine::Vec2> TopMenuView::GetGlobalScaleForView(const std::string& type) const {
    const engine::Object* icon = GetViewIconTransform(type);
    return icon ? std::optional(icon->WorldScale()) : std::nullopt;
}

TopMenuItems TopMenuView::ConvertIDToTopMenuItemID(const std::string& type) {
    const auto counter = std::ranges::find_if(k_counters, [&](const Counter& known) { return type == known.type; });
    return counter == k_counters.end() ? TopMenuItems::None : counter->item;
}

}  // namespace Velmora::UI
