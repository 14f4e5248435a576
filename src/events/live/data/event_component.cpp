/*
 * Turns the JSON pieces of an event into typed components. Kinds register a reading function under
 * their type and version, and CreateComponent looks that function up by the piece's "type". Any
 * failure is logged and gives null.
 */
#include "events/live/data/event_component.h"

#include "events/live/event_log.h"

namespace Velmora {

// A static inside the function exists from its first use, so kinds can register during the
// start-up of other .cpp files, in whatever order that runs.
std::map<std::string, ComponentFactory::Read>& ComponentFactory::Kinds() {
    static std::map<std::string, Read> kinds;
    return kinds;
}

bool ComponentFactory::Register(const std::string& typeAndVersion, Read read) {
    const bool isNew = Kinds().emplace(typeAndVersion, read).second;
    if (!isNew)
        EventLog().ErrorFormat("[EventService] Component with type/version '{}' is already registered", typeAndVersion);
    return isNew;
}

bool ComponentFactory::IsRegistered(const std::string& typeAndVersion) { return Kinds().contains(typeAndVersion); }

ComponentFactory::Component ComponentFactory::CreateComponent(const std::string& eventId,
                                                              const engine::JsonValue& json) {
    const auto refuse = [&](const std::string& why) -> Component {
        EventLog().ErrorFormat("[EventService] Impossible to create a component for event '{}': {}. Component data: {}",
                               eventId, why, json.dump());
        return nullptr;
    };
    // Anything but an object counts as having no type.
    const auto type = json.is_object() ? json.find("type") : json.end();
    if (type == json.end() || !type->is_string()) return refuse("it has no \"type\"");
    const auto kind = Kinds().find(type->get_ref<const std::string&>());
    if (kind == Kinds().end()) return refuse("its kind is unknown");
    engine::JsonReader reader("component");
    Component component = kind->second(json, reader);
    // The log names only the first problem.
    if (reader.HasProblems()) return refuse(reader.Problems().front());
    // A piece with "rel": "" can be read without a problem, yet others couldn't refer to it, so it
    // is refused here.
    return component->rel.empty() ? refuse("its \"rel\" is empty") : component;
}

}  // namespace Velmora
