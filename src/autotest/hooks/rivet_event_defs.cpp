/*
 * Writes a value of unknown type as JSON when it holds one of a few plain types.
 */
#include "autotest/hooks/rivet_event_defs.h"

// The type must match exactly, so a double isn't taken for a float and leaves only its type name.
void engine::JsonConverter<std::any>::Write(const std::any& value, JsonValue& json, JsonWriter&) {
    if (const auto* text = std::any_cast<std::string>(&value)) json = *text;
    else if (const auto* letters = std::any_cast<const char*>(&value)) json = *letters;
    else if (const auto* whole = std::any_cast<int>(&value)) json = *whole;
    else if (const auto* number = std::any_cast<float>(&value)) json = *number;
    else if (const auto* flag = std::any_cast<bool>(&value)) json = *flag;
    else json = TypeNameOf(value.type());
}
