#pragma once

#include <string>
#include <vector>

#include "engine/base/json_mapping.h"

namespace engine {

class Object;

// What a control does when it is used, as designers write it into templates:
//
//     "onClick": "QuitPopup.OnQuit"                           // component and method
//     "onClick": "OnClose"                                    // the method of whoever has it
//     "onClick": {"call": "Tabs.Select", "argument": 2}       // with a value of one's own
//     "onChange": ["Options.SetMusic", {"call": "OnShow", "on": "Panel"}]
//
// The call goes to the nearest part that has such a component, from the control upwards, or to the part named by "on".
// A method that takes an argument gets the control's own value, unless the data gives another.
class WiredCalls {
public:
    bool IsEmpty() const { return m_calls.empty(); }
    void Run(Object& control, const JsonValue& value = nullptr) const;

private:
    friend struct JsonConverter<WiredCalls>;
    struct WiredCall {
        std::string call;
        std::string on;
        JsonValue argument;
        DESCRIBE(WiredCall, (), call, on, argument)
    };
    std::vector<WiredCall> m_calls;
};

template <>
struct JsonConverter<WiredCalls> {
    static void Read(WiredCalls& value, const JsonValue& json, JsonReader& reader);
    static void Write(const WiredCalls& value, JsonValue& json, JsonWriter& writer);
};

}  // namespace engine
