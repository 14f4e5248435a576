/*
 * Fetches the JSON text of a library, parses it, and writes libraries back below the content
 * folder.
 */
#include "autotest/framework/test_library_loader.h"

#include "autotest/hooks/rivet_exceptions.h"
#include "engine/base/resources.h"

namespace Velmora::Rivet {

std::string TestLibraryLoader::TextAt(const std::string& path) {
    if (const auto text = engine::Resources::Text(path)) return *text;
    // A file that can't be read becomes empty text here, and Parse then turns that into an
    // exception with the library's name.
    return engine::Files::Read(path).value_or("");
}

engine::JsonValue TestLibraryLoader::Parse(const TextResource& resource) {
    if (resource.text.find_first_not_of(" \t\r\n") == std::string::npos)
        throw RivetException("Couldn't load tests from " + resource.name);
    return engine::ParseJson(resource.text, resource.name);
}

void TestLibraryLoader::Write(const engine::JsonValue& json, const std::string& path) {
    // The path comes without its ending: "a/b" is written to resources/a/b.json.
    const engine::Path file = engine::Folders::Content() / "resources" / (path + ".json");
    if (!engine::Files::Write(file, engine::FormatJson(json, true)))
        throw RivetException(file.string() + " can't be written");
}

}  // namespace Velmora::Rivet
