#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/base/files.h"
#include "engine/base/json_mapping.h"
#include "engine/base/log.h"

namespace engine {

// The game's built-in files, found by their path without the ending: "Prefabs/UI/TopMenu", "Database/mtf_en".
// Only the last ending is dropped. What a file is shows in front of it: NAME.template.json, NAME.scene.json,
// NAME.clip.json, NAME.animator.json, and plain NAME.json or NAME.txt for texts and records.
class Resources {
public:
    // The whole text, or none when there is no such resource.
    static std::optional<std::string> Text(std::string_view path);
    // A JSON resource of a kind such as "template"; none when missing, an error in the log when broken.
    static std::optional<JsonValue> Json(std::string_view path, std::string_view kind = {});
    // All resources below a folder, as paths without endings, in order of their names.
    static std::vector<std::string> List(std::string_view folder);

    // A record that designers fill, such as the settings of a scene; read once and shared. Never null:
    // a missing or broken file is logged, and the record's own values hold.
    template <class T>
    static std::shared_ptr<const T> Record(const std::string& path) {
        auto& known = Known<T>();
        if (const auto found = known.find(path); found != known.end()) {
            if (auto record = found->second.lock()) return record;
        }
        auto record = std::make_shared<T>();
        if (const auto json = Json(path)) {
            JsonReader reader(path);
            reader.RefuseUnknownMembers().ReplaceLists().Read(*record, *json).LogProblems();
        } else {
            Log::Error("{}: the settings file is missing", path);
        }
        known[path] = record;
        return record;
    }

    // Another folder to look in, before those added earlier.
    static void AddRoot(const Path& folder);
    static void Forget();

private:
    template <class T>
    static std::unordered_map<std::string, std::weak_ptr<T>>& Known() {
        static std::unordered_map<std::string, std::weak_ptr<T>> known;
        return known;
    }
    static const Path* Find(std::string_view path, std::string_view kind);
};

}  // namespace engine
