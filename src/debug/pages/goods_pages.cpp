/*
 * Lets a tester raise and lower what the player owns, from inventory items and event currencies to
 * vault coins, lives and energy. A row consists of a name, its step sizes, a lambda that reads the
 * amount and one that takes the chosen step. That step carries a sign, so a handler either
 * branches on it or adds it and stops at zero. The amounts are read from their owners at each
 * call, and the pages keep no copy of them.
 */
#include "core/persistence/clock/server_synced_time_service.h"
#include "debug/framework/debug_menu_items.h"
#include "economy/player/player.h"
#include "economy/player/unlimited_inventory_items_processor.h"
#include "economy/resources/cumulative_resource_controller.h"
#include "events/event_currency_service.h"
#include "events/vault/vault_event_controller.h"

namespace Velmora {

namespace {

// Everything that can lie in the player's inventory, as much of it as the tester likes.
class CurrencyPage : public DebugPage {
public:
    CurrencyPage(PlayerProvider& player, const ItemManagerProvider& items, UnlimitedInventoryItemsProcessor& unlimited,
                 const ServerSyncedTimeService& time)
        : m_inventory(player.Player().Inventory()), m_items(items), m_unlimited(unlimited), m_time(time) {}

    void Populate(DebugMenuItems& items) override {
        const ItemManager* manager = m_items.ItemManager();
        if (!manager) return items.AddText("The player's goods aren't there before the game has started.");
        for (const auto& item : manager->GetCatalogState()->DefinitionList) {
            const std::string& id = item->ID;
            // For an unlimited item the quantity is a number of seconds and not of pieces, hence
            // the steps of a minute, an hour and a day.
            const bool isTime = m_unlimited.ItemIsUnlimited(id);
            items.BeginRow();
            items.AddMultiStepItem(
                id, isTime ? std::vector{60, 3600, 86400} : std::vector{1, 10, 100, 10000},
                [this, id, isTime] { return isTime ? TimeLeft(id) : std::to_string(Quantity(id)); },
                [this, id](int step) { ChangeCurrencyValue(id, step); });
        }
    }

private:
    // An item without a quantity reads as 0, so the callers need no case for it.
    int Quantity(const std::string& id) const { return m_inventory.TryGetItemQuantity(id).value_or(0); }

    std::string TimeLeft(const std::string& id) const {
        // The quantity is turned into an end date, and the server's present is taken off it. An
        // end in the past gives a negative span, which max lifts to zero. The fraction is then cut
        // off, so 59.9 seconds show as 59.
        const TimeSpan left = m_unlimited.GetDateFromSecondsWithOffset(Quantity(id)) - m_time.UtcNow();
        return FormatTimeSpan(std::chrono::floor<std::chrono::seconds>(std::max(left, TimeSpan::zero())));
    }

    // Taking away is capped at what is there. With 30 in stock a step of -100 removes 30, and with
    // none it removes 0.
    void ChangeCurrencyValue(const std::string& id, int step) {
        if (step > 0) m_inventory.AddItemToInventory(id, step, true);
        else m_inventory.SubtractItemFromInventory(id, std::min(Quantity(id), -step), true);
    }

    // Fetched once, in the constructor, so the page stays with this inventory for as long as it
    // exists.
    PlayerInventory& m_inventory;
    const ItemManagerProvider& m_items;
    UnlimitedInventoryItemsProcessor& m_unlimited;
    const ServerSyncedTimeService& m_time;
};
REGISTER_DEBUG_PAGE(CurrencyPage);

// What live events count for the player, such as shells.
class EventCurrencyPage : public DebugPage {
public:
    explicit EventCurrencyPage(EventCurrencyService& currencies) : m_currencies(currencies) {}

    void Populate(DebugMenuItems& items) override {
        for (const EventCurrencyData& currency : m_currencies.GetAllEventCurrencies()) {
            // Both lambdas below take a copy of the handler, because this one ends with its pass
            // through the loop.
            const EventCurrencyHandler tokens = m_currencies.GetEventCurrencyHandler(currency.ID);
            items.BeginRow();
            // A currency without a display name goes by its ID. The new amount stops at zero, so 4
            // with a step of -10 becomes 0 and not -6.
            items.AddMultiStepItem(
                currency.DisplayName.empty() ? currency.ID : currency.DisplayName, {1, 10, 100},
                [tokens] { return tokens.Quantity(); },
                [tokens](int step) { tokens.SetQuantity(std::max(0, tokens.Quantity() + step)); });
        }
    }

private:
    EventCurrencyService& m_currencies;
};
REGISTER_DEBUG_PAGE(EventCurrencyPage);

// What lies in the vaults that are on. Testers may put in more than fits.
class VaultPage : public DebugPage {
public:
    explicit VaultPage(const VaultEventController& vaults) : m_vaults(vaults) {}

    void Populate(DebugMenuItems& items) override {
        for (const std::string& key : m_vaults.GetActive()) {
            items.BeginRow();
            items.AddMultiStepItem(
                key, {10, 100, 1000}, [this, key] { return CoinsIn(key); },
                [this, key](int step) {
                    // CoinsIn returns a reference into the save data, so this assignment writes
                    // there directly. NoteCoins has to come afterwards, when the new amount is in
                    // place.
                    CoinsIn(key) = std::max(0, CoinsIn(key) + step);
                    m_vaults.NoteCoins();
                });
        }
    }

private:
    // The display takes this way too, so merely showing a row may create the save data of a vault
    // that had none yet.
    int& CoinsIn(const std::string& key) const {
        return m_vaults.Tiers().GetOrCreateVaultSaveData(m_vaults.GetVaultID(key)).CurrentCoins;
    }

    const VaultEventController& m_vaults;
};
REGISTER_DEBUG_PAGE(VaultPage);

// Hearts and energy by their own rules: up to the maximum, beyond it, and without end.
class LivesPage : public DebugPage {
public:
    LivesPage(PlayerLivesController& lives, EnergyController& energy) : m_lives(lives), m_energy(energy) {}

    void Populate(DebugMenuItems& items) override {
        AddResource(items, "Lives", {1, 2}, m_lives);
        AddResource(items, "Energy", {1, 10}, m_energy);
    }

private:
    // Serves both resources through their common base. The lambdas refer to the controller itself
    // and not to the page, so the controller has to outlive the rows.
    static void AddResource(DebugMenuItems& items, const std::string& name, std::vector<int> steps,
                            CumulativeResourceController& resource) {
        items.BeginRow();
        items.AddMultiStepItem(
            name, std::move(steps),
            [&resource] {
                const int quantity = resource.TryGetItemQuantityForResource().value_or(0);
                return fmt::format("{}{}", quantity, resource.IsInfinite() ? " (infinite)" : "");
            },
            [&resource](int step) {
                // The deduction takes a positive amount, so the sign is turned and a step of -2
                // deducts 2. Both calls are attempts whose result is ignored, so the number may
                // stay where it was.
                if (step > 0) resource.TryAwardResources(step);
                else resource.TryDeductResources(-step);
            });
        items.AddButton("One beyond the limit", [&resource] { resource.AwardExtraResource(); });
        items.AddButton("Infinite for a while", [&resource] { resource.TriggerUnlimitedResources(); });
    }

    PlayerLivesController& m_lives;
    EnergyController& m_energy;
};
REGISTER_DEBUG_PAGE(LivesPage);

}  // namespace

}  // namespace Velmora
