#pragma once

#include <optional>
#include <string>

#include "engine/base/json_mapping.h"
#include "engine/base/log.h"

namespace Velmora {

// The files that describe the story's world, wherever they lie. The game takes them from its content packs
// (see world_bindings.cpp); tests bring their own. Main thread only.
class IWorldContent {
public:
    virtual ~IWorldContent() = default;
    // None when there is no such file.
    virtual std::optional<std::string> LoadAllText(const std::string& path) = 0;
    virtual std::optional<std::string> LoadAllBytes(const std::string& path) = 0;
    virtual bool Exists(const std::string& path) = 0;

    // A record that people write by hand; none when there is no such file. What doesn't fit, or is no word that the
    // record knows, is named in the log with its place, and the rest stands.
    template <class Record>
    std::optional<Record> LoadRecord(const std::string& path) {
        const auto text = LoadAllText(path);
        if (!text) return std::nullopt;
        Record record{};
        try {
            engine::JsonReader(path).RefuseUnknownMembers().Read(record, engine::ParseJson(*text, path)).LogProblems();
        } catch (const engine::DataError& error) { engine::Log::Error("{}", error.what()); }
        return record;
    }
};

}  // namespace Velmora
