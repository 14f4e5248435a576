/*
 * Carries out the calls that data ties to a control, and reads and writes them as JSON. Run splits
 * each entry into component and method, picks an object to start from and climbs its parents until
 * a component answers. The calls run in the order of the data, and one that finds nobody is logged
 * without stopping the rest.
 */
#include "engine/ui/wired_calls.h"

#include "engine/base/log.h"
#include "engine/scene/object.h"

namespace engine {

namespace {

bool IsNamed(const Component& component, std::string_view name) {
    // An entry without a component name fits any component, so the method alone decides.
    if (name.empty()) return true;
    const TypeInfo& type = component.Type().info();
    return type.ShortName() == name || type.Name() == name;
}

// A component with the right name but without the method is passed over, and the search goes on
// upwards.
Component* FindReceiver(Object* from, std::string_view componentName, std::string_view method) {
    for (Object* part = from; part; part = part->Parent()) {
        for (Component* component : part->Components()) {
            if (!component->Type().info || !IsNamed(*component, componentName)) continue;
            if (component->Type().info().FindMethod(method)) return component;
        }
    }
    return nullptr;
}

}  // namespace

void WiredCalls::Run(Object& control, const JsonValue& value) const {
    // A call may destroy the control, and this list with it.
    const std::vector<WiredCall> calls = m_calls;
    const Ref<Object> from = &control;
    for (const WiredCall& wired : calls) {
        // Once a call has destroyed the control, the remaining ones are dropped.
        if (!from) return;
        const std::string_view call = wired.call;
        // Splits at the last dot, so "A.B.OnClick" means the method OnClick of "A.B". Both views
        // point into the local copy of the list, so they outlive changes to the control.
        const auto dot = call.rfind('.');
        const std::string_view component = dot == std::string_view::npos ? std::string_view{} : call.substr(0, dot);
        const std::string_view method = dot == std::string_view::npos ? call : call.substr(dot + 1);
        Object* start = wired.on.empty() ? from.Get() : from->FindNearest(wired.on);
        if (Component* receiver = FindReceiver(start, component, method)) {
            // A null argument counts as none given, so the control's value is passed.
            receiver->Call(method, wired.argument.is_null() ? value : wired.argument);
        } else {
            const std::string where = wired.on.empty() ? "" : " on " + wired.on;
            Log::Error("{}: nobody is there to answer to \"{}\"{}", from->Path(), call, where);
        }
    }
}

// Replaces the old list. Null leaves it empty, a single entry needs no array, and an entry without
// a call is reported and left out.
void JsonConverter<WiredCalls>::Read(WiredCalls& value, const JsonValue& json, JsonReader& reader) {
    value.m_calls.clear();
    const auto readOne = [&](const JsonValue& entry) {
        WiredCalls::WiredCall call;
        if (entry.is_string()) call.call = entry.get<std::string>();
        else reader.Read(call, entry);
        if (call.call.empty()) return reader.Expected("a call such as \"QuitPopup.OnQuit\"", entry);
        value.m_calls.push_back(std::move(call));
    };
    if (json.is_null()) return;
    if (!json.is_array()) return readOne(json);
    for (std::size_t i = 0; i < json.size(); ++i) {
        const JsonReader::Step step(reader, i);
        readOne(json[i]);
    }
}

void JsonConverter<WiredCalls>::Write(const WiredCalls& value, JsonValue& json, JsonWriter& writer) {
    json = writer.Write(value.m_calls);
}

}  // namespace engine
