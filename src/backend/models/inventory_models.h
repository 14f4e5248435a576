/*
 * Describes the JSON of the player's inventory: the items with their version, the version alone,
 * and the definitions that give each item its start and limits. Items and definitions are both
 * identified by itemId, which is item-id in the JSON.
 */
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "backend/transport/responses.h"
#include "backend/transport/wire_record.h"

namespace Velmora {

struct InventoryModel {
    static constexpr std::string_view k_contentType = "application/vnd.velmora.inventory.v1+json";
    using Naming = HyphenatedNamingStrategy;

    struct Item {
        // An item without a timer is written without the key rather than with a null.
        static constexpr WireRules k_wire{.omittedWhenNone = "*"};
        using Naming = HyphenatedNamingStrategy;

        std::string itemId;
        int quantity = 0;
        // None means no timer; 0 would be a start time.
        std::optional<std::uint64_t> accumulationTimerStart;
        DESCRIBE(Item, (), itemId, quantity, accumulationTimerStart)
    };
    int version = 0;
    std::vector<Item> items;
    DESCRIBE(InventoryModel, (), version, items)
};

// Lets versions be compared without carrying the items.
struct InventoryVersionModel {
    static constexpr std::string_view k_contentType = "application/vnd.velmora.inventory.version.v1+json";
    using Naming = HyphenatedNamingStrategy;

    int version = 0;
    DESCRIBE(InventoryVersionModel, (), version)
};

struct InventoryDefinitionModel {
    static constexpr std::string_view k_contentType = "application/vnd.velmora.inventory.definitions.v1+json";
    using Naming = HyphenatedNamingStrategy;

    struct AccumulationDefinition {
        using Naming = HyphenatedNamingStrategy;

        int rate = 0;
        DESCRIBE(AccumulationDefinition, (), rate)
    };
    struct Definition {
        static constexpr WireRules k_wire{.omittedWhenNone = "*"};
        using Naming = HyphenatedNamingStrategy;

        int initial = 0;
        std::string itemId;
        // None means that no limit is given, which differs from a limit of 0. Check before
        // clamping a quantity.
        std::optional<int> minValue, maxValue;
        std::string name;
        bool purchaseProtection = false;
        engine::JsonValue componentView;
        // None for an item that has no accumulation rate.
        std::optional<AccumulationDefinition> accumulation;
        DESCRIBE(Definition, (), initial, itemId, minValue, maxValue, name, purchaseProtection, componentView,
                 accumulation)
    };
    std::vector<Definition> items;
    DESCRIBE(InventoryDefinitionModel, (), items)
};

}  // namespace Velmora
