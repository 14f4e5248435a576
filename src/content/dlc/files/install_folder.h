#pragma once

#include <map>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "content/dlc/files/dlc_file.h"

namespace Velmora {

// The folder in which the files of one catalogue lie. It remembers for which address each name was taken, so that a new
// file is never mistaken for an old one of the same name. To be used on a worker.
class InstallFolder {
public:
    explicit InstallFolder(engine::Path path) : m_path(std::move(path)) {}

    const engine::Path& GetPath() const { return m_path; }
    // Gives each of the wanted files a name, the one that it had before where there was one, and deletes what belongs
    // neither to them nor to the present ones.
    std::vector<std::string> Tidy(const std::vector<DLCFileManifest>& wanted,
                                  const std::vector<std::shared_ptr<DLCFile>>& present) const;
    // Of the files that were listed last, by their addresses.
    std::map<std::string, engine::Path> Places() const;

private:
    static constexpr const char* k_sourcesFile = ".sources";
    using Names = std::unordered_map<std::string, std::string>;  // by address

    Names LoadNames() const;
    void SaveNames(const Names& names) const;
    void Delete(const std::string& name) const;

    engine::Path m_path;
};

}  // namespace Velmora
