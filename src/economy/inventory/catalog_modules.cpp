/*
 * Carries out the rules that a catalog item can have: limits that refuse a change, free data for
 * display, and growth over time. Growth stores nothing but a start time in the instance, and the
 * visible quantity is the raw one plus the whole units since then, capped at the maximum. The
 * converter at the end picks a module's class and then lets the new object read its own fields.
 */
#include "economy/inventory/catalog_modules.h"

#include <algorithm>

#include "economy/inventory/item_states.h"
#include "engine/base/frame_time.h"

namespace Velmora {

namespace {

std::int64_t NowSeconds() {
    return std::chrono::duration_cast<std::chrono::seconds>(engine::Time::UtcNow().time_since_epoch()).count();
}

// How long the item has been growing. A clock that was set back behind the start counts as no time.
std::int64_t ElapsedSeconds(const ItemInstance& instance) {
    const auto* meta = instance.AccumulationMeta();
    if (!meta || meta->TimerStartTimestamp == 0) return 0;
    return std::max<std::int64_t>(0, NowSeconds() - static_cast<std::int64_t>(meta->TimerStartTimestamp));
}

}  // namespace

int BaseModule::GetModifiedQuantity(const ItemInstance& instance) const { return instance.quantity; }

std::optional<std::string> MinValueModule::ValidateChange(int current, int change) const {
    // The sum is made in 64 bits, so it cannot overflow. With a Value of 0, having 3 and taking 5
    // gives -2 and is refused.
    if (std::int64_t{current} + change >= Value) return std::nullopt;
    // Widened before it is negated, because the lowest int has no positive counterpart.
    return fmt::format("Player has {} of this item and taking {} would make it fall behind minimum allowed value of {}",
                       current, -std::int64_t{change}, Value);
}
void MinValueModule::ReadFields(const engine::JsonValue& json, engine::JsonReader& reader) {
    if (json.contains("Value")) reader.Read(Value, json["Value"]);
}

std::optional<std::string> MaxValueModule::ValidateChange(int current, int change) const {
    // The limit itself is allowed: with a Value of 5, 3 and 2 more pass, while 3 and 3 more are
    // refused.
    if (std::int64_t{current} + change <= Value) return std::nullopt;
    return fmt::format("Player has {} of this item and adding {} would exceed maximum allowed value of {}", current,
                       change, Value);
}
void MaxValueModule::ReadFields(const engine::JsonValue& json, engine::JsonReader& reader) {
    if (json.contains("Value")) reader.Read(Value, json["Value"]);
}

void ComponentViewModule::ReadFields(const engine::JsonValue& json, engine::JsonReader&) {
    if (json.contains("Value")) Value = json["Value"];
}

void AccumulationModule::ReadFields(const engine::JsonValue& json, engine::JsonReader& reader) {
    if (json.contains("Rate")) reader.Read(Rate, json["Rate"]);
}

bool AccumulationModule::Initialize(ItemInstance& instance) const {
    const auto now = static_cast<std::uint64_t>(NowSeconds());
    // The start time lives in the meta data, so an entry must exist before it is reached through
    // the pointer below.
    if (instance.modulesMeta.empty()) instance.modulesMeta.emplace_back();
    std::uint64_t& start = instance.AccumulationMeta()->TimerStartTimestamp;
    // A start that lies ahead was written before the clock was set back; waiting for it would stop all growth.
    if (start != 0 && start <= now) return false;
    start = now;
    return true;
}

int AccumulationModule::QuantityFor(int rawQuantity, const ItemInstance& instance) const {
    // Also keeps a Rate of 0 from becoming a division by zero below.
    if (Rate <= 0) return rawQuantity;
    // With a Rate of 30, 100 minutes are 6000 seconds, and 6000 / 1800 gives 3 whole units; a raw
    // quantity of 2 becomes 5.
    const std::int64_t grown = rawQuantity + ElapsedSeconds(instance) / RateSeconds();
    const int max = instance.Definition() ? instance.Definition()->MaxValue().value_or(std::numeric_limits<int>::max())
                                          : std::numeric_limits<int>::max();
    // Capped while still in 64 bits, so that the cast to int cannot overflow.
    return static_cast<int>(std::min<std::int64_t>(grown, max));
}

int AccumulationModule::GetModifiedQuantity(const ItemInstance& instance) const {
    return QuantityFor(instance.quantity, instance);
}

void AccumulationModule::OnRawQuantitySet(ItemInstance& instance, int oldRawQuantity) const {
    // If Initialize has just set the start to now, there is no earlier progress to carry over.
    if (Rate <= 0 || Initialize(instance)) return;
    const int before = QuantityFor(oldRawQuantity, instance);
    if (before == instance.quantity) return;
    // While an item is full its time runs on without growth, so the remainder says nothing about
    // the next unit.
    const bool wasFull = instance.Definition() && instance.Definition()->MaxValue() == before;
    // Whole units stand in the new quantity already.
    const std::int64_t kept = wasFull ? 0 : ElapsedSeconds(instance) % RateSeconds();
    // Sets the start back by the part of a unit already waited for. At a Rate of 30, 100 minutes
    // leave 600 seconds, so the next unit is due in 1200.
    instance.AccumulationMeta()->TimerStartTimestamp = static_cast<std::uint64_t>(NowSeconds() - kept);
}

std::optional<double> AccumulationModule::SecondsToNextIncrement(const ItemInstance& instance) const {
    if (Rate <= 0) return std::nullopt;
    const bool isFull = instance.Definition() && instance.Definition()->MaxValue() == instance.Quantity();
    if (isFull) return std::nullopt;
    // The result lies between 1 and a full interval: when a unit has just been completed the
    // remainder is 0 and the whole interval is returned.
    return static_cast<double>(RateSeconds() - ElapsedSeconds(instance) % RateSeconds());
}

}  // namespace Velmora

namespace engine {

void JsonConverter<Velmora::ModulePointer>::Read(Velmora::ModulePointer& value, const JsonValue& json,
                                                 JsonReader& reader) {
    using namespace Velmora;
    // Stays Undefined when there is no Type to read, which leads to the default case.
    auto type = ModuleType::Undefined;
    if (json.is_object() && json.contains("Type")) reader.Read(type, json["Type"]);
    switch (type) {
        case ModuleType::Min: value = std::make_shared<MinValueModule>(); break;
        case ModuleType::Max: value = std::make_shared<MaxValueModule>(); break;
        case ModuleType::ComponentView: value = std::make_shared<ComponentViewModule>(); break;
        case ModuleType::Accumulation: value = std::make_shared<AccumulationModule>(); break;
        default:
            // The pointer gets an object even here, so it is not left null after the error is
            // reported. The fields are not read.
            value = std::make_shared<ComponentViewModule>();
            return reader.Expected("a module with the Type Min, Max, ComponentView or Accumulation", json);
    }
    value->ReadFields(json, reader);
}

// The type is written by its enum name, the form in which Read looks for it. The pointer must not
// be null.
void JsonConverter<Velmora::ModulePointer>::Write(const Velmora::ModulePointer& value, JsonValue& json, JsonWriter&) {
    json["Type"] = std::string(EnumName(value->Type()));
    value->WriteFields(json);
}

}  // namespace engine
