/*
 * Applies the rules of the catalog to the items a player has. An ItemInstance holds the raw
 * quantity and asks its definition for the effective one; the definition passes each question on
 * to its modules, which can work out, refuse, limit or react to a quantity. The link to the
 * definition is set at run time by UseCatalog() or Add(), and an item without one simply shows its
 * raw quantity. The inventory also keeps the list of transactions and folds it when it grows too
 * long.
 */
#include "economy/inventory/item_states.h"

#include <algorithm>
#include <stdexcept>

namespace Velmora {

namespace {

// The list may hold 50 entries; the 51st causes all of them to be folded into one.
constexpr std::size_t k_mostTransactions = 50;

}  // namespace

ItemDefinition::ItemDefinition(std::string id, int initialAllocation, std::vector<ModulePointer> modules)
    : ID(std::move(id)), InitialAllocation(initialAllocation), Modules(std::move(modules)) {
    CheckModules();
}

// Runs after construction and after reading, because GetModifiedQuantity() asks only the first
// modifier and would silently pass over a second.
void ItemDefinition::CheckModules() const {
    const auto modifiers =
        std::count_if(Modules.begin(), Modules.end(), [](const auto& module) { return module->IsQuantityModifier(); });
    if (modifiers > 1)
        throw std::invalid_argument("More than 1 QuantityModifier modules simultaneously is not supported");
}

std::optional<int> ItemDefinition::MinValue() const {
    const auto* module = GetModule<MinValueModule>();
    return module ? std::optional(module->Value) : std::nullopt;
}
std::optional<int> ItemDefinition::MaxValue() const {
    const auto* module = GetModule<MaxValueModule>();
    return module ? std::optional(module->Value) : std::nullopt;
}

bool ItemDefinition::InitializeItem(ItemInstance& instance) const {
    bool isChanged = false;
    // The |= doesn't short-circuit, so every module is initialised even after one has reported a
    // change.
    for (const auto& module : Modules) isChanged |= module->Initialize(instance);
    return isChanged;
}

std::vector<std::string> ItemDefinition::ValidateAmountChange(int current, int change) const {
    std::vector<std::string> errors;
    // Collects the refusals of all modules instead of stopping at the first.
    for (const auto& module : Modules) {
        if (const auto refusal = module->ValidateChange(current, change)) {
            errors.push_back(fmt::format("Error changing {} amount: {}", ID, *refusal));
        }
    }
    return errors;
}

void ItemDefinition::EnsureQuantityConstraints(ItemInstance& instance) const {
    for (const auto& module : Modules) {
        // The quantity is read anew for each module, so a later one judges what an earlier one has
        // left. Without a difference nothing is set, and the modules' OnRawQuantitySet() is not
        // triggered.
        const int quantity = instance.Quantity(), allowed = module->EnsureQuantityConstraints(quantity);
        if (allowed != quantity) instance.SetQuantity(allowed);
    }
}

int ItemDefinition::GetModifiedQuantity(const ItemInstance& instance) const {
    for (const auto& module : Modules) {
        if (module->IsQuantityModifier()) return module->GetModifiedQuantity(instance);
    }
    // This must be the raw field: Quantity() would call this method again without end.
    return instance.quantity;
}

void ItemDefinition::OnRawQuantitySet(ItemInstance& instance, int oldRawQuantity) const {
    for (const auto& module : Modules) module->OnRawQuantitySet(instance, oldRawQuantity);
}

ItemDefinitionPointer CatalogState::Find(std::string_view id) const {
    for (const auto& definition : DefinitionList) {
        if (definition->ID == id) return definition;
    }
    return nullptr;
}

void CatalogState::AfterRead() const {
    // Find() dereferences each entry without a check and relies on this.
    if (std::find(DefinitionList.begin(), DefinitionList.end(), nullptr) != DefinitionList.end())
        throw engine::DataError("the list of items has an entry that is null");
}

void AccumulationMetaData::AfterRead() const {
    if (Type != ModuleMetaDataType::Accumulation)
        throw engine::DataError("an item remembers something of an unknown type");
}

void ItemInstance::SetQuantity(int value) {
    // The new value is stored first, so modules see it in the instance and get the old one as an
    // argument.
    const int old = std::exchange(quantity, value);
    if (m_definition) m_definition->OnRawQuantitySet(*this, old);
}

void ItemInstance::MergeMetaData(const ItemInstance& source, bool fullOverride) {
    // There is one kind so far, so one side's entry stands for both.
    if (modulesMeta.empty() || (fullOverride && !source.modulesMeta.empty())) modulesMeta = source.modulesMeta;
}

ItemInstance* InventoryState::Find(std::string_view definitionId) {
    const auto found = std::find_if(ItemList.begin(), ItemList.end(),
                                    [&](const auto& item) { return item.DefinitionID == definitionId; });
    return found == ItemList.end() ? nullptr : &*found;
}

ItemInstance& InventoryState::Add(ItemInstance instance, const CatalogState& catalog) {
    // Doesn't look for an item of the same id: a second one would stay hidden behind the first in
    // Find(). Adding may also move the list, which invalidates pointers to its items.
    instance.SetDefinition(catalog.Find(instance.DefinitionID));
    return ItemList.emplace_back(std::move(instance));
}

bool InventoryState::IsAsNew() const {
    return std::ranges::all_of(ItemList, [](const ItemInstance& item) {
        // Compares the raw quantity, so growth doesn't count. Items without a definition are
        // passed over, and an empty list counts as new.
        return !item.Definition() || item.quantity == item.Definition()->InitialAllocation;
    });
}

void InventoryState::UseCatalog(const CatalogState& catalog) {
    for (auto& item : ItemList) item.SetDefinition(catalog.Find(item.DefinitionID));
}

void InventoryState::AddTransaction(InventoryTransaction transaction) {
    Transactions.push_back(std::move(transaction));
    if (Transactions.size() <= k_mostTransactions) return;
    engine::OrderedMap<std::string, std::int64_t> changes;
    // The names are bound by position: swapping the two fields in InventoryTransaction would turn
    // gives into takes here.
    for (const auto& [giveTable, takeTable] : std::exchange(Transactions, {})) {
        for (const auto& [itemId, amount] : giveTable) changes[itemId] += amount;
        for (const auto& [itemId, amount] : takeTable) changes[itemId] -= amount;
    }
    InventoryTransaction sum;
    for (const auto& [itemId, change] : changes) {
        // Giving 5 and taking 8 sums to -3 and becomes a take of 3. Sums are kept in 64 bits and
        // cut to the largest int only here.
        const auto amount = static_cast<int>(std::min<std::int64_t>(std::abs(change), std::numeric_limits<int>::max()));
        (change < 0 ? sum.takeTable : sum.giveTable)[itemId] = amount;
    }
    Transactions.push_back(std::move(sum));
}

}  // namespace Velmora
