/*
 * Reads the shared settings and keeps the text styles for lookup by name. Palette and sorting
 * layers are handed on to their own classes. A missing or broken file is logged and leaves an
 * empty collection.
 */
#include "engine/ui/look.h"

#include "engine/base/log.h"
#include "engine/base/resources.h"
#include "engine/scene/drawable.h"

namespace engine {

namespace {

OrderedMap<std::string, TextStyle> s_textStyles;

template <class T>
T ReadSettings(const char* path) {
    T content{};
    const auto json = Resources::Json(path);
    if (!json) {
        Log::Error("{}: the settings file is missing or broken", path);
        return content;
    }
    JsonReader reader(path);
    // Members that the type doesn't know are reported, so a misspelt setting shows up in the log.
    reader.RefuseUnknownMembers().Read(content, *json).LogProblems();
    return content;
}

}  // namespace

void Look::Load() {
    Color::SetPalette(ReadSettings<OrderedMap<std::string, Color>>("Settings/Palette"));
    SortingLayers::Set(ReadSettings<std::vector<std::string>>("Settings/SortingLayers"));
    s_textStyles = ReadSettings<OrderedMap<std::string, TextStyle>>("Settings/TextStyles");
}

const TextStyle& Look::FindTextStyle(std::string_view name) {
    if (const TextStyle* style = s_textStyles.Find(name)) return *style;
    Log::Error("There is no text style \"{}\" in Settings/TextStyles", name);
    const TextStyle* body = s_textStyles.Find(std::string_view("body"));
    // Storing the replacement under the unknown name makes later lookups succeed without another
    // log entry. The right side is evaluated first, so "body" is copied before the insertion can
    // move the entries.
    return s_textStyles[std::string(name)] = body ? *body : TextStyle{};
}

}  // namespace engine
