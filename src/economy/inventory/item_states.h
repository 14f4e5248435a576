#pragma once

#include <memory>
#include <string>
#include <vector>

#include "economy/inventory/catalog_modules.h"
#include "engine/base/describe.h"
#include "engine/base/ordered_map.h"

namespace Velmora {

// An item of the game and the rules that bind it.
class ItemDefinition {
public:
    ItemDefinition() = default;
    // Throws std::invalid_argument when several modules work out the quantity.
    ItemDefinition(std::string id, int initialAllocation, std::vector<ModulePointer> modules);

    std::string ID;
    int InitialAllocation = 0;  // what a player gets who does not have the item yet
    std::vector<ModulePointer> Modules;

    template <class Module>
    const Module* GetModule() const {
        for (const auto& module : Modules) {
            if (const auto* found = dynamic_cast<const Module*>(module.get())) return found;
        }
        return nullptr;
    }
    std::optional<int> MinValue() const;
    std::optional<int> MaxValue() const;
    const AccumulationModule* Accumulation() const { return GetModule<AccumulationModule>(); }

    bool InitializeItem(ItemInstance& instance) const;
    // Why the change is refused; empty when it is not.
    std::vector<std::string> ValidateAmountChange(int current, int change) const;
    void EnsureQuantityConstraints(ItemInstance& instance) const;
    int GetModifiedQuantity(const ItemInstance& instance) const;
    void OnRawQuantitySet(ItemInstance& instance, int oldRawQuantity) const;

    void AfterRead() { CheckModules(); }
    DESCRIBE(ItemDefinition, (), ID, InitialAllocation, Modules)

private:
    void CheckModules() const;
};
using ItemDefinitionPointer = std::shared_ptr<ItemDefinition>;

// Which items there are.
struct CatalogState {
    std::vector<ItemDefinitionPointer> DefinitionList;

    // The first of this id, or none.
    ItemDefinitionPointer Find(std::string_view id) const;
    void AfterRead() const;
    DESCRIBE(CatalogState, (), DefinitionList)
};

enum class ModuleMetaDataType { Undefined, Accumulation };
DESCRIBE_ENUM(ModuleMetaDataType, Undefined, Accumulation)

// What a module has to remember about one player's item: since when it has been growing, in seconds since 1970.
struct AccumulationMetaData {
    ModuleMetaDataType Type = ModuleMetaDataType::Accumulation;
    std::uint64_t TimerStartTimestamp = 0;  // 0 when it has not begun

    void AfterRead() const;
    DESCRIBE(AccumulationMetaData, (), Type, TimerStartTimestamp)
};

// One item that the player has. Its quantity follows the rules of its definition, which whoever owns the item gives it.
class ItemInstance {
public:
    ItemInstance() = default;
    explicit ItemInstance(std::string definitionId, int rawQuantity = 0)
        : quantity(rawQuantity), DefinitionID(std::move(definitionId)) {}

    int quantity = 0;  // as stored, without what has grown since
    std::vector<AccumulationMetaData> modulesMeta;
    std::string DefinitionID;

    const ItemDefinition* Definition() const { return m_definition.get(); }
    void SetDefinition(ItemDefinitionPointer definition) { m_definition = std::move(definition); }

    int Quantity() const { return m_definition ? m_definition->GetModifiedQuantity(*this) : quantity; }
    void SetQuantity(int value);

    AccumulationMetaData* AccumulationMeta() { return modulesMeta.empty() ? nullptr : &modulesMeta.front(); }
    const AccumulationMetaData* AccumulationMeta() const {
        return modulesMeta.empty() ? nullptr : &modulesMeta.front();
    }
    // Takes over what the source remembers; where both remember something, fullOverride lets the source win.
    void MergeMetaData(const ItemInstance& source, bool fullOverride);

    DESCRIBE(ItemInstance, (), quantity, modulesMeta, DefinitionID)

private:
    ItemDefinitionPointer m_definition;
};

// Changes that were made here and that the backend has not confirmed yet.
struct InventoryTransaction {
    using Table = engine::OrderedMap<std::string, int>;
    Table giveTable;
    Table takeTable;
    DESCRIBE(InventoryTransaction, (), giveTable, takeTable)
};

// What the player has.
struct InventoryState {
    std::vector<ItemInstance> ItemList;
    std::vector<InventoryTransaction> Transactions;

    ItemInstance* Find(std::string_view definitionId);
    ItemInstance& Add(ItemInstance instance, const CatalogState& catalog);
    // Whether the player has just what everybody begins with.
    bool IsAsNew() const;
    // Lets every item follow this catalog's rules.
    void UseCatalog(const CatalogState& catalog);
    // Without a backend nothing is ever confirmed. Since only the sum of the changes counts, a long list is drawn
    // together into one entry.
    void AddTransaction(InventoryTransaction transaction);
    DESCRIBE(InventoryState, (), ItemList, Transactions)
};

}  // namespace Velmora
