#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/base/json_mapping.h"

namespace Velmora {

class ItemInstance;

enum class ModuleType { Undefined, Min, Max, ComponentView, Accumulation };
DESCRIBE_ENUM(ModuleType, Undefined, Min, Max, ComponentView, Accumulation)

// One rule that binds an item's quantity. This one binds nothing.
class BaseModule {
public:
    virtual ~BaseModule() = default;
    virtual ModuleType Type() const = 0;
    // Whether it works out the quantity that the game sees; an item has one such module at most.
    virtual bool IsQuantityModifier() const { return false; }
    // Prepares a new instance; true when that changed it.
    virtual bool Initialize(ItemInstance&) const { return false; }
    // Why a change is refused; none when it is not.
    virtual std::optional<std::string> ValidateChange(int /*current*/, int /*change*/) const { return std::nullopt; }
    virtual int GetModifiedQuantity(const ItemInstance& instance) const;
    virtual void OnRawQuantitySet(ItemInstance&, int /*oldRawQuantity*/) const {}
    virtual int EnsureQuantityConstraints(int value) const { return value; }

    virtual void ReadFields(const engine::JsonValue& json, engine::JsonReader& reader) = 0;
    virtual void WriteFields(engine::JsonValue& json) const = 0;
};
using ModulePointer = std::shared_ptr<BaseModule>;

// The item never falls below a number.
class MinValueModule : public BaseModule {
public:
    explicit MinValueModule(int value = std::numeric_limits<int>::min()) : Value(value) {}
    int Value;

    ModuleType Type() const override { return ModuleType::Min; }
    std::optional<std::string> ValidateChange(int current, int change) const override;
    int EnsureQuantityConstraints(int value) const override { return std::max(value, Value); }
    void ReadFields(const engine::JsonValue& json, engine::JsonReader& reader) override;
    void WriteFields(engine::JsonValue& json) const override { json["Value"] = Value; }
};

// The item never goes above a number.
class MaxValueModule : public BaseModule {
public:
    explicit MaxValueModule(int value = std::numeric_limits<int>::max()) : Value(value) {}
    int Value;

    ModuleType Type() const override { return ModuleType::Max; }
    std::optional<std::string> ValidateChange(int current, int change) const override;
    int EnsureQuantityConstraints(int value) const override { return std::min(value, Value); }
    void ReadFields(const engine::JsonValue& json, engine::JsonReader& reader) override;
    void WriteFields(engine::JsonValue& json) const override { json["Value"] = Value; }
};

// Free data for whoever shows the item; kept as it stands.
class ComponentViewModule : public BaseModule {
public:
    explicit ComponentViewModule(engine::JsonValue value = nullptr) : Value(std::move(value)) {}
    engine::JsonValue Value;

    ModuleType Type() const override { return ModuleType::ComponentView; }
    void ReadFields(const engine::JsonValue& json, engine::JsonReader& reader) override;
    void WriteFields(engine::JsonValue& json) const override { json["Value"] = Value; }
};

// The item grows by one unit for each so many minutes, up to its maximum. What has grown is not written down: the
// quantity is worked out from the time at which the growth began, whenever somebody asks.
class AccumulationModule : public BaseModule {
public:
    explicit AccumulationModule(int rate = 0) : Rate(rate) {}
    int Rate;  // minutes for a unit; nothing grows when it is not above 0

    ModuleType Type() const override { return ModuleType::Accumulation; }
    bool IsQuantityModifier() const override { return true; }
    bool Initialize(ItemInstance& instance) const override;
    int GetModifiedQuantity(const ItemInstance& instance) const override;
    // Keeps the progress towards the next unit, unless the item was full.
    void OnRawQuantitySet(ItemInstance& instance, int oldRawQuantity) const override;
    // None while the item is full.
    std::optional<double> SecondsToNextIncrement(const ItemInstance& instance) const;

    void ReadFields(const engine::JsonValue& json, engine::JsonReader& reader) override;
    void WriteFields(engine::JsonValue& json) const override { json["Rate"] = Rate; }

private:
    std::int64_t RateSeconds() const { return std::int64_t{Rate} * 60; }
    int QuantityFor(int rawQuantity, const ItemInstance& instance) const;
};

}  // namespace Velmora

// The class of a module is chosen by its "Type".
template <>
struct engine::JsonConverter<Velmora::ModulePointer> {
    static void Read(Velmora::ModulePointer& value, const JsonValue& json, JsonReader& reader);
    static void Write(const Velmora::ModulePointer& value, JsonValue& json, JsonWriter& writer);
};
