#pragma once

#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <typeindex>

#include "content/asset_loaders.h"
#include "engine/base/files.h"

struct zip;

namespace Velmora::Content {

// An opened archive of assets: a zip file whose entries are named as the packs' descriptions name them.
// Any thread may read from it. An asset is made once as long as somebody has it.
class AssetBundle {
public:
    // None when the file is no readable archive.
    static std::shared_ptr<AssetBundle> LoadFromFile(const engine::Path& path);
    ~AssetBundle();

    std::optional<AssetFile> Read(const std::string& name);

    Asset FindMade(const std::string& name, std::type_index type) const;
    void RememberMade(const std::string& name, std::type_index type, const Asset& asset);

private:
    explicit AssetBundle(zip* archive) : m_archive(archive) {}

    zip* m_archive;
    std::mutex m_mutex;
    std::map<std::pair<std::string, std::type_index>, std::weak_ptr<void>> m_made;
};

}  // namespace Velmora::Content
