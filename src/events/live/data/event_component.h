#pragma once

#include <map>
#include <memory>
#include <string>

#include "backend/transport/wire_record.h"
#include "core/persistence/json/naming.h"

namespace Velmora {

// A piece of a live event's data. The catalogue names its kind, and its id among those of its kind:
//
//     {"type": "regatta-view.v1", "rel": "harbour", "data": {"boat-count": 7}}
//
// A new kind is a record that registers itself; an event with a piece of a kind that nobody knows isn't shown.
//
//     struct RegattaView : EventComponent {
//         static constexpr const char* k_typeAndVersion = "regatta-view.v1";
//         struct DataModel : EventComponentData {
//             int boatCount = 0;
//             DESCRIBE(DataModel, (), boatCount)
//         } data;
//         DESCRIBE(RegattaView, (EventComponent), data)
//     };
//     REGISTER_EVENT_COMPONENT(RegattaView);       // in a .cpp
struct EventComponent {
    static constexpr WireRules k_wire{.required = "*"};

    EventComponent() = default;
    EventComponent(const EventComponent&) = default;
    EventComponent& operator=(const EventComponent&) = default;
    virtual ~EventComponent() = default;

    std::string type, rel;
    DESCRIBE(EventComponent, (), type, rel)
};

// How such data is written: "boat-count" for boatCount, and nothing may be missing.
struct EventComponentData {
    static constexpr WireRules k_wire{.required = "*"};
    using Naming = HyphenatedNamingStrategy;
};

// All kinds of event data that the game can read.
class ComponentFactory {
public:
    using Component = std::shared_ptr<const EventComponent>;

    // The first of two kinds with one name stays.
    template <class T>
    static bool Register() {
        return Register(T::k_typeAndVersion, [](const engine::JsonValue& json, engine::JsonReader& reader) {
            auto component = std::make_shared<T>();
            reader.Read(*component, json);
            return Component(std::move(component));
        });
    }
    static bool IsRegistered(const std::string& typeAndVersion);
    // None when the kind is unknown or the data breaks its rules; the log then says why.
    static Component CreateComponent(const std::string& eventId, const engine::JsonValue& json);

private:
    using Read = Component (*)(const engine::JsonValue& json, engine::JsonReader& reader);
    static bool Register(const std::string& typeAndVersion, Read read);
    static std::map<std::string, Read>& Kinds();
};

#define REGISTER_EVENT_COMPONENT(Class) \
    [[maybe_unused]] static const bool k_eventComponent_##Class = ::Velmora::ComponentFactory::Register<Class>()

}  // namespace Velmora
