/*
 * Builds one entry for each thing the event sells and passes a press on as the choice's ID. Setup
 * has to come before the entries are built, as they are read from the event. A refresh updates the
 * entries in place and scrolls to the next thing to buy; only building them anew changes their
 * order.
 */
#include "events/token_shop/token_and_shop_event_browser_view_controller.h"

namespace Velmora {

REGISTER_COMPONENT(TokenAndShopEventBrowserViewController);

void TokenAndShopEventBrowserViewController::ConstructViews() {
    ClearEntries();
    std::vector<TokenAndShopEventPurchasableItem> items = m_event->PurchasableItems;
    // The partition returns the bought ones, which now stand at the end, and these are then
    // reversed. With A, B, C, D on sale and A and C bought, the row is B, D, C, A.
    const auto bought =
        std::ranges::stable_partition(items, [this](const auto& item) { return !m_event->IsPurchased(item); });
    std::ranges::reverse(bought);
    for (const TokenAndShopEventPurchasableItem& item : items) {
        auto* entry = m_entryTemplate.Instantiate(m_contentRoot).Get<CollectEventWorldEntry>();
        if (!entry) continue;
        entry->SetID(item.ChoiceID);
        AddEntry(item.ChoiceID, *entry);
        RefreshElementView(*entry, item);
        entry->OnButtonPressedAction.Add(this, [this](const std::string& choiceID) {
            const auto* pressed = m_event->FindItem(choiceID);
            // Asked again at the press, since the thing may have been bought after its entry was
            // built.
            if (IsInteractive() && pressed && !m_event->IsPurchased(*pressed)) OnButtonPressedAction.Raise(choiceID);
        });
    }
}

void TokenAndShopEventBrowserViewController::RefreshDisplay() {
    for (const TokenAndShopEventPurchasableItem& item : m_event->PurchasableItems) {
        const Entry* entry = Entries().Find(item.ChoiceID);
        if (entry && *entry) RefreshElementView(static_cast<CollectEventWorldEntry&>(**entry), item);
    }
    // No ID means that everything is bought, and the row stays where it is.
    if (const std::string next = DefaultFocus(); !next.empty()) StartRoutine(ScrollTo(next));
}

std::string TokenAndShopEventBrowserViewController::DefaultFocus() const {
    const auto* next = m_event->TryGetFirstUnPurchased();
    return next ? next->ChoiceID : std::string();
}

void TokenAndShopEventBrowserViewController::RefreshElementView(CollectEventWorldEntry& entry,
                                                                const TokenAndShopEventPurchasableItem& item) const {
    entry.RefreshVisuals(m_assets->TryGetResolvedAsset<std::string>(item.ChoiceID, "label").value_or(""),
                         m_pictures->GetSprite(item.ChoiceID), m_event->TokenID, item.Cost, m_event->IsPurchased(item),
                         m_event->Tokens() >= item.Cost);
}

}  // namespace Velmora
