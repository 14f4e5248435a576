/*
 * Finds the loader registered for a type and runs it on a file in one go, turning a missing loader
 * or a thrown std::exception into a log entry and null.
 */
#include "content/asset_loaders.h"

#include "core/utils/log_utils.h"
#include "engine/base/resources.h"

namespace Velmora::Content {

const AssetLoaders::Loader* AssetLoaders::Find(std::type_index type) const {
    const auto found = m_loaders.find(type);
    if (found != m_loaders.end()) return &found->second;
    LogUtils::ErrorLog(fmt::format("nobody registered how to load assets of type {}", type.name()));
    return nullptr;
}

Asset AssetLoaders::Load(const Loader& loader, AssetFile file) {
    const std::string name = file.name;
    try {
        // Both parts run here, one after the other on the calling thread, so the catch covers
        // decoding and finishing alike.
        return loader.begin(std::move(file))();
    } catch (const std::exception& exception) {
        LogUtils::ExceptionLog(exception, name);
        return nullptr;
    }
}

std::optional<AssetFile> AssetLoaders::ReadBuiltInFile(const std::string& path, const Loader& loader) {
    auto bytes = engine::Resources::Text(loader.kind.empty() ? path : path + "." + loader.kind);
    return bytes ? std::optional(AssetFile{path, std::move(*bytes)}) : std::nullopt;
}

}  // namespace Velmora::Content
