/*
 * Writes a list of a package's files with their sizes, and later compares the files on disk with
 * it. Both sides share one line format, the size, a space and the path relative to the package, so
 * a change to one needs the other.
 */
#include "content/packs/package_list.h"

#include <algorithm>
#include <sstream>

#include "engine/base/json_value.h"

namespace Velmora::Content {

namespace {

bool IsWhole(const engine::Path& file, std::uintmax_t size) {
    std::error_code error;
    if (std::filesystem::file_size(file, error) == size && !error) return true;
    // An edited text has another size, so a JSON file still passes as long as it can be read and
    // parsed.
    if (file.extension() != ".json") return false;
    const auto text = engine::Files::Read(file);
    try {
        if (text) static_cast<void>(engine::ParseJson(*text, file.string()));
        return text.has_value();
    } catch (const engine::DataError&) { return false; }
}

}  // namespace

void PackageList::Write(const engine::Path& package) {
    std::vector<std::string> lines;
    // What is edited by hand is linked.
    constexpr auto k_rules = std::filesystem::directory_options::follow_directory_symlink;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(package, k_rules)) {
        const std::string name = entry.path().lexically_relative(package).generic_string();
        // The list leaves itself out, for its size would change with its own text.
        if (entry.is_regular_file() && name != k_file) lines.push_back(fmt::format("{} {}\n", entry.file_size(), name));
    }
    std::ranges::sort(lines);
    std::string text;
    for (const std::string& line : lines) text += line;
    // An unchanged list isn't written again, which leaves its file time alone.
    if (engine::Files::Read(package / k_file) != text) engine::Files::Write(package / k_file, text);
}

std::vector<std::string> PackageList::FindDamaged(const engine::Path& package) {
    const auto list = engine::Files::Read(package / k_file);
    if (!list) return {k_file};
    std::vector<std::string> damaged;
    std::istringstream lines(*list);
    std::uintmax_t size = 0;
    // getline takes the rest of the line, so names with spaces stay whole.
    for (std::string name; lines >> size && std::getline(lines >> std::ws, name);) {
        if (!IsWhole(package / name, size)) damaged.push_back(name);
    }
    return damaged;
}

}  // namespace Velmora::Content
