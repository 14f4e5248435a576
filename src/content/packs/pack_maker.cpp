/*
 * Builds a pack folder from a source folder. Make first refuses sources it can't read in full and
 * targets that aren't packs, then copies texts, collects the other files by bundle and enters both
 * in the virtual tree. The archives follow, then the description, and last the removal of
 * leftovers. Each written path is recorded in one set, which that removal depends on.
 */
#include "content/packs/pack_maker.h"

#include <set>

#include "content/packs/content_utils.h"
#include "content/packs/pack_utils.h"
#include "content/packs/zip_writer.h"
#include "content/virtual_utils.h"
#include "core/utils/log_utils.h"

namespace Velmora::Content {

namespace {

// A folder or a link that can't be followed would quietly leave its files out.
bool IsReadable(const engine::Path& folder) {
    std::error_code error;
    // With the error code, a folder that can't be opened ends the loop instead of throwing, and
    // the check behind the loop reports it.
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
    // A missing file never equals the content, not even an empty one, so it gets written.
    return engine::Files::Read(file) == content || engine::Files::Write(file, content);
}

}  // namespace

bool PackMaker::Make() const {
    if (!IsReadable(m_source)) return false;
    const std::vector<engine::Path> sources = engine::Files::ListBelow(m_source);
    if (sources.empty()) {
        LogUtils::ErrorLog(fmt::format("{} holds no files; the pack stays as it is", m_source.string()));
        return false;
    }
    // The last step deletes files this run did not make. Without this check, a mistyped target
    // would lose its contents.
    if (std::filesystem::exists(m_target) && !std::filesystem::is_empty(m_target) &&
        !std::filesystem::exists(m_target / PackUtils::k_packInfoFileName)) {
        LogUtils::ErrorLog(fmt::format("{} holds other files than a pack's; they stay", m_target.string()));
        return false;
    }
    PackInfo info;
    info.Name = m_packName;
    info.VirtualMap = std::make_unique<VirtualFolderInfo>();
    engine::OrderedMap<std::string, ZipWriter::Entries> bundles;
    std::set<engine::Path> made{m_target / PackUtils::k_packInfoFileName};
    bool isWhole = true;
    // Records the file even when writing failed and lets the run go on, so that the log names
    // every failure; isWhole never returns to true.
    const auto check = [&](const engine::Path& file, bool isWritten) {
        made.insert(file);
        if (!isWritten) LogUtils::ErrorLog(fmt::format("{} could not be made", file.string()));
        isWhole &= isWritten;
    };

    for (const auto& file : sources) {
        // Generic form has forward slashes on every platform, which the search for '/' below and
        // the stored paths count on.
        const std::string path = file.lexically_relative(m_source).generic_string();
        if (m_takes && !m_takes(path)) continue;
        VirtualResourceInfo resource;
        resource.Name = file.filename().string();
        resource.FileSystemPath = path;
        resource.Pack = m_packName;
        if (VirtualUtils::CanLoadExtensionAsTextAsset(resource.Extension())) {
            const engine::Path target = m_target / PackUtils::GetDataFileRelativePathInPack(path);
            const auto text = engine::Files::Read(file);
            check(target, text && WriteIfChanged(target, *text));
        } else {
            // In a pack "Base", "Music/Intro/a.wav" goes into "Base_Music". A file at the top has
            // no slash, so its whole name is taken and it gets a bundle of its own.
            const std::string bundle = fmt::format("{}_{}", m_packName, path.substr(0, path.find('/')));
            bundles[bundle].emplace_back(path, file);
            resource.Type = VirtualResourceType::AssetBundleResource;
            resource.AssetBundle = {bundle};
        }
        VirtualFolderInfo* folder = info.VirtualMap.get();
        // Files at the top have an empty parent path and stay in the root.
        for (const auto& part : file.lexically_relative(m_source).parent_path())
            folder = &folder->AddSubFolder(part.string());
        folder->AddResource(std::move(resource));
    }
    for (const auto& [bundle, files] : bundles) {
        info.AssetBundles[bundle] = {.UnobfuscatedName = bundle,
                                     .RetentionMode = AssetBundleUtils::k_defaultAssetBundleRetentionMode};
        const engine::Path target = m_target / PackUtils::GetAssetBundleFileRelativePathInPack(bundle);
        // Pictures and sounds are packed already.
        check(target, ZipWriter::Write(target, files, ZipWriter::Packing::None));
    }
    const engine::Path description = m_target / PackUtils::k_packInfoFileName;
    // Comes after the loop above because that is what enters the bundles in the description.
    check(description, WriteIfChanged(description, engine::FormatJson(engine::ToJson(info), true)));

    // Files whose sources are gone; after a failure nobody knows which.
    if (!isWhole) return false;
    for (const auto& file : engine::Files::ListBelow(m_target)) {
        // Paths are compared as written, so both sides must be built from the same m_target. If
        // the filter took no file at all, only the description remains.
        if (!made.contains(file)) std::filesystem::remove(file);
    }
    return isWhole;
}

}  // namespace Velmora::Content
