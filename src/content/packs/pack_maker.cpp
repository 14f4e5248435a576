#include "content/packs/pack_maker.h"

#include <set>

#include <zip.h>

#include "content/packs/content_utils.h"
#include "content/packs/pack_utils.h"
#include "content/virtual_utils.h"
#include "core/utils/log_utils.h"

namespace Velmora::Content {

namespace {

// A folder or a link that can't be followed would quietly leave its files out.
bool IsReadable(const engine::Path& folder) {
    std::error_code error;
    for (std::filesystem::recursive_directory_iterator entry(folder, error), end; !error && entry != end;
         entry.increment(error)) {
        if (entry->is_directory(error) || entry->is_regular_file(error)) continue;
        LogUtils::ErrorLog(fmt::format("{} is no file that can be read", entry->path().string()));
        return false;
    }
    if (error) LogUtils::ErrorLog(fmt::format("{} can't be read: {}", folder.string(), error.message()));
    return !error;
}

bool WriteIfChanged(const engine::Path& file, const std::string& content) {
    return engine::Files::Read(file) == content || engine::Files::Write(file, content);
}

// Always gives the same bytes for the same files, so that players download only what has changed.
bool WriteBundle(const engine::Path& file, const engine::Path& source, const std::vector<std::string>& names) {
    std::filesystem::create_directories(file.parent_path());
    const engine::Path aside = file.string() + ".new";
    zip* archive = zip_open(aside.c_str(), ZIP_CREATE | ZIP_TRUNCATE, nullptr);
    if (!archive) return false;
    for (const auto& name : names) {
        zip_source_t* content = zip_source_file(archive, (source / name).c_str(), 0, -1);
        if (!content) {
            zip_discard(archive);
            return false;
        }
        const zip_int64_t index = zip_file_add(archive, name.c_str(), content, ZIP_FL_ENC_UTF_8);
        if (index < 0) {
            zip_source_free(content);
            zip_discard(archive);
            return false;
        }
        // Pictures and sounds are packed already.
        zip_set_file_compression(archive, static_cast<zip_uint64_t>(index), ZIP_CM_STORE, 0);
        zip_file_set_mtime(archive, static_cast<zip_uint64_t>(index), 0, 0);
    }
    if (zip_close(archive) != 0) {
        zip_discard(archive);
        return false;
    }
    const auto bundle = engine::Files::Read(aside);
    const bool isWritten = bundle && WriteIfChanged(file, *bundle);
    std::filesystem::remove(aside);
    return isWritten;
}

}  // namespace

bool PackMaker::Make() const {
    if (!IsReadable(m_source)) return false;
    const std::vector<engine::Path> sources = engine::Files::ListBelow(m_source);
    if (sources.empty()) {
        LogUtils::ErrorLog(fmt::format("{} holds no files; the pack stays as it is", m_source.string()));
        return false;
    }
    if (std::filesystem::exists(m_target) && !std::filesystem::is_empty(m_target) &&
        !std::filesystem::exists(m_target / PackUtils::k_packInfoFileName)) {
        LogUtils::ErrorLog(fmt::format("{} holds other files than a pack's; they stay", m_target.string()));
        return false;
    }
    PackInfo info;
    info.Name = m_packName;
    info.VirtualMap = std::make_unique<VirtualFolderInfo>();
    engine::OrderedMap<std::string, std::vector<std::string>> bundles;
    std::set<engine::Path> made{m_target / PackUtils::k_packInfoFileName};
    bool isWhole = true;
    const auto check = [&](const engine::Path& file, bool isWritten) {
        made.insert(file);
        if (!isWritten) LogUtils::ErrorLog(fmt::format("{} could not be made", file.string()));
        isWhole &= isWritten;
    };

    for (const auto& file : sources) {
        const std::string path = file.lexically_relative(m_source).generic_string();
        VirtualResourceInfo resource;
        resource.Name = file.filename().string();
        resource.FileSystemPath = path;
        resource.Pack = m_packName;
        if (VirtualUtils::CanLoadExtensionAsTextAsset(resource.Extension())) {
            const engine::Path target = m_target / PackUtils::GetDataFileRelativePathInPack(path);
            const auto text = engine::Files::Read(file);
            check(target, text && WriteIfChanged(target, *text));
        } else {
            const std::string bundle = fmt::format("{}_{}", m_packName, path.substr(0, path.find('/')));
            bundles[bundle].push_back(path);
            resource.Type = VirtualResourceType::AssetBundleResource;
            resource.AssetBundle = {bundle};
        }
        VirtualFolderInfo* folder = info.VirtualMap.get();
        for (const auto& part : file.lexically_relative(m_source).parent_path())
            folder = &folder->AddSubFolder(part.string());
        folder->AddResource(std::move(resource));
    }
    for (const auto& [bundle, names] : bundles) {
        info.AssetBundles[bundle] = {.UnobfuscatedName = bundle,
                                     .RetentionMode = AssetBundleUtils::k_defaultAssetBundleRetentionMode};
        const engine::Path target = m_target / PackUtils::GetAssetBundleFileRelativePathInPack(bundle);
        check(target, WriteBundle(target, m_source, names));
    }
    const engine::Path description = m_target / PackUtils::k_packInfoFileName;
    check(description, WriteIfChanged(description, engine::FormatJson(engine::ToJson(info), true)));

    // Files whose sources are gone; after a failure nobody knows which.
    if (!isWhole) return false;
    for (const auto& file : engine::Files::ListBelow(m_target)) {
        if (!made.contains(file)) std::filesystem::remove(file);
    }
    return isWhole;
}

}  // namespace Velmora::Content
