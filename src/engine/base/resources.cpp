/*
 * Keeps one table from resource path to file, filled by AddRoot and searched under a mutex. Text
 * returns what a file holds; Json parses it and, when no kind is given, lays the record over the
 * chain of records it extends. Problems in the data are thrown as DataError on the way and end in
 * Json as a log entry and no value.
 */
#include "engine/base/resources.h"

#include <algorithm>
#include <mutex>
#include <set>

namespace engine {

namespace {

std::mutex s_mutex;
// Resource path, with its kind but without the last ending, to file.
std::unordered_map<std::string, Path> s_files;

// Lays the members of one record over those of another, also inside of them.
void Merge(JsonValue& lower, const JsonValue& upper) {
    // Only objects merge; lists and plain values are replaced whole: {a: {x: 1, y: 2}, b: [1, 2]}
    // under {a: {y: 3}, b: [5]} gives {a: {x: 1, y: 3}, b: [5]}.
    for (const auto& [key, value] : upper.items()) {
        if (value.is_object() && lower.contains(key) && lower[key].is_object()) Merge(lower[key], value);
        else lower[key] = value;
    }
}

// Records may begin with another one: {"extends": "Board/Playback/Moving", ...}
JsonValue WithBase(JsonValue json, const std::string& source, int depth = 0) {
    if (!json.is_object() || !json.contains("extends")) return json;
    const std::string path = json["extends"].is_string() ? json["extends"].get<std::string>() : "";
    const auto text = Resources::Text(path);
    if (!text) throw DataError(fmt::format("{}: extends \"{}\", which is missing", source, path));
    // Depth begins at 0, so 17 records in a row may extend another; an eighteenth is taken for a
    // circle, which would otherwise recurse without end.
    if (depth > 16) throw DataError(source + ": records extend each other in a circle");
    JsonValue result = WithBase(ParseJson(*text, path), path, depth + 1);
    // Otherwise the merged record would still name its base.
    json.erase("extends");
    Merge(result, json);
    return result;
}

std::string Key(std::string_view path, std::string_view kind) {
    return kind.empty() ? std::string(path) : fmt::format("{}.{}", path, kind);
}

}  // namespace

void Resources::AddRoot(const Path& folder) {
    std::lock_guard lock(s_mutex);
    for (const Path& file : Files::ListBelow(folder)) {
        Path key = file.lexically_relative(folder);
        // "UI/Menu.scene.json" is kept as "UI/Menu.scene". Assigning lets a later root replace an
        // earlier one's file.
        s_files[key.replace_extension().generic_string()] = file;
    }
}

void Resources::Forget() {
    std::lock_guard lock(s_mutex);
    s_files.clear();
}

// The pointer is used after the lock is gone: adding to an unordered_map doesn't move its
// elements, but Forget destroys them.
const Path* Resources::Find(std::string_view path, std::string_view kind) {
    std::lock_guard lock(s_mutex);
    const auto found = s_files.find(Key(path, kind));
    return found == s_files.end() ? nullptr : &found->second;
}

std::optional<std::string> Resources::Text(std::string_view path) {
    const Path* file = Find(path, {});
    return file ? Files::Read(*file) : std::nullopt;
}

std::optional<JsonValue> Resources::Json(std::string_view path, std::string_view kind) {
    const Path* file = Find(path, kind);
    const auto text = file ? Files::Read(*file) : std::nullopt;
    if (!text) return std::nullopt;
    const std::string source = Key(path, kind) + file->extension().string();
    try {
        JsonValue json = ParseJson(*text, source);
        // Templates have a way of their own.
        return kind.empty() ? WithBase(std::move(json), source) : std::move(json);
    } catch (const DataError& error) {
        Log::Error("{}", error.what());
        return std::nullopt;
    }
}

std::vector<std::string> Resources::List(std::string_view folder) {
    std::string prefix(folder);
    if (!prefix.empty() && !prefix.ends_with('/')) prefix += '/';
    std::set<std::string> names;
    std::lock_guard lock(s_mutex);
    for (const auto& [key, file] : s_files) {
        if (!key.starts_with(prefix)) continue;
        const auto slash = key.rfind('/');
        // Searching from the last slash spares dots in folder names: "v1.2/Menu.scene" gives
        // "v1.2/Menu". The set folds several kinds of one name together.
        const auto dot = key.find('.', slash == std::string::npos ? 0 : slash);
        names.insert(key.substr(0, dot));
    }
    return {names.begin(), names.end()};
}

}  // namespace engine
