#pragma once

#include <optional>
#include <string>

#include "autotest/framework/test_libraries.h"
#include "engine/base/files.h"

namespace Velmora::Rivet {

// Reads and writes the libraries of tests and suites.
class TestLibraryLoader {
public:
    // A library's text, and what it is called in messages.
    struct TextResource {
        std::string name;
        std::string text;
    };

    // Throws when there is no text, or when it makes no sense.
    template <class Library>
    static Library LoadLibraryFromJSON(const TextResource* resource) {
        if (!resource) throw std::invalid_argument("the text resource of a test library is null");
        return Read<Library>(*resource);
    }
    // From the game's resources, else from a file.
    template <class Library>
    static Library LoadLibraryFromJSON(const std::string& path) {
        return Read<Library>({path, TextAt(path)});
    }

    // Into the game's resources, for who makes tests. Throws when it can't be written.
    template <class Library>
    static void SaveLibraryToJSON(const Library& library, const std::string& path) {
        Write(engine::JsonWriter().NameEnumerations().Write(library), path);
    }

private:
    template <class Library>
    static Library Read(const TextResource& resource) {
        const engine::JsonValue json = Parse(resource);
        Library library;
        engine::JsonReader(resource.name).RefuseUnknownMembers().Read(library, json).ThrowProblems();
        return library;
    }
    static std::string TextAt(const std::string& path);
    static engine::JsonValue Parse(const TextResource& resource);
    static void Write(const engine::JsonValue& json, const std::string& path);
};

}  // namespace Velmora::Rivet
