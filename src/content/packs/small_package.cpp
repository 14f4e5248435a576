/*
 * Lays out the package as a folder of links to the game's files, together with a few generated
 * ones, and zips each pack for download. Make drives it all: it clears the target, links what
 * ships at once, then goes through the packs, turning each into an archive whose name carries its
 * hash. Along the way it gathers the archives' details in lists, which are written out as JSON
 * after the loop. Failures surface as exceptions, and what was made until then stays in the
 * target.
 */
#include "content/packs/small_package.h"

#include <stdexcept>

#include "content/build_info_provider.h"
#include "content/packs/hash_utils.h"
#include "content/packs/pack_utils.h"
#include "content/packs/package_list.h"
#include "content/packs/zip_writer.h"
#include "core/utils/build_info.h"
#include "core/utils/date_time.h"

namespace Velmora::Content {

namespace {

constexpr std::size_t k_lettersOfHash = 8;

void Write(const engine::Path& file, const engine::JsonValue& content) {
    if (!engine::Files::Write(file, engine::FormatJson(content, true)))
        throw std::runtime_error(file.string() + " could not be written");
}

// The name ends with what the bytes add up to, so that a changed pack is another file.
engine::Path WriteArchive(const engine::Path& folder, const std::string& name, const ZipWriter::Entries& entries) {
    // The hash needs the finished bytes, so the archive is written under a plain name first and
    // renamed afterwards.
    const engine::Path archive = folder / (name + ".zip");
    if (!ZipWriter::Write(archive, entries, ZipWriter::Packing::Small))
        throw std::runtime_error(archive.string() + " could not be made");
    const std::string hash = HashUtils::GetMD5HashStringForFileAtPath(archive).substr(0, k_lettersOfHash);
    const engine::Path named = folder / fmt::format("{}_{}.zip", name, hash);
    std::filesystem::rename(archive, named);
    return named;
}

}  // namespace

void SmallPackage::Link(const engine::Path& file, const engine::Path& place) const {
    const engine::Path link = m_target / "data" / place;
    std::filesystem::create_directories(link.parent_path());
    // The canonical path is absolute, so the link works from any folder; a file that doesn't exist
    // makes it throw. A link that is already there makes create_symlink throw as well.
    std::filesystem::create_symlink(std::filesystem::canonical(file), link);
}

// Each version of the game goes with content of its own.
std::string SmallPackage::NameContent() const {
    const engine::Path file = m_game / "resources/BuildData.json";
    const auto text = engine::Files::Read(file);
    if (!text) throw std::runtime_error(file.string() + " can't be read");
    return "packs-" +
           engine::FromJson<BuildManager::BuildData>(engine::ParseJson(*text, file.string())).ApplicationVersion;
}

engine::Path SmallPackage::DescribePictures(const PackPlan::Pack& pack) const {
    PackInfo info;
    info.Name = pack.FullName();
    // The map stays empty. Only this description lies in the folder; Make adds the pictures
    // straight to the archive.
    info.VirtualMap = std::make_unique<VirtualFolderInfo>();
    const engine::Path folder = m_target / "made" / info.Name;
    Write(folder / PackUtils::k_packInfoFileName, engine::ToJson(info));
    return folder;
}

void SmallPackage::Make(const std::string& address) const {
    const PackPlan plan(m_game / "packs.json");
    const engine::Path pictures = m_game / "pictures", resources = m_game / "resources";
    // Links left from an earlier run would make Link throw, and old archives would stay among the
    // new ones.
    for (const char* folder : {"data", "files", "made"}) std::filesystem::remove_all(m_target / folder);
    for (const char* folder : {"fonts", "sounds"}) Link(m_game / folder, folder);
    // Linked one by one, not as a folder like the fonts and sounds: data/resources has to be a
    // real folder, or the files generated below would land in the game's own resources.
    for (const engine::Path& file : engine::Files::ListBelow(resources))
        Link(file, "resources" / file.lexically_relative(resources));
    std::vector<std::string> names;
    for (const engine::Path& file : engine::Files::ListBelow(pictures)) {
        // All names are kept for the packs below, while only the pictures that don't come later
        // are linked into the package.
        names.push_back(file.lexically_relative(pictures).generic_string());
        if (!plan.ComesLater(names.back())) Link(file, "pictures" / engine::Path(names.back()));
    }

    KZRPostBuildInfo build{.ManifestName = NameContent()};
    engine::JsonValue shipped = engine::JsonValue::array(), offered = engine::JsonValue::array();
    for (const PackPlan::Pack& pack : plan.Packs()) {
        const engine::Path folder = plan.HasContent(pack) ? m_game / "packs" / pack.FullName() : DescribePictures(pack);
        ZipWriter::Entries entries;
        for (const engine::Path& file : engine::Files::ListBelow(folder))
            entries.emplace_back(file.lexically_relative(folder).generic_string(), file);
        // The others are in the package.
        for (const std::string& name : names) {
            // Each pack is asked by itself, so one picture can go into several archives.
            if (plan.ComesLater(name) && pack.HasPicture(name))
                entries.emplace_back("Pictures/" + name, pictures / name);
        }
        const engine::Path archive = WriteArchive(m_target / "files", pack.FullName(), entries);
        const std::string file = archive.filename(), link = address + "/" + file;
        // The whole hash this time; the file's name has just its first 8 letters.
        const std::string hash = HashUtils::GetMD5HashStringForFileAtPath(archive);
        const auto size = std::filesystem::file_size(archive);
        // Both lists have the same name, link, hash and size under different keys. They cover each
        // pack, even one that is in the package already: this one goes into the package's
        // manifest, the other into files.json.
        shipped.push_back(
            {{"asset_id", file}, {"source_url", link}, {"checksum", hash}, {"size", size}, {"type", "Zip"}});
        offered.push_back({{"file-name", file}, {"link", link}, {"md5", hash}, {"size", size}});
        if (pack.comesLater) continue;
        Link(archive, engine::Path("resources/PrePackedContent") / file);
        // The stem drops the ending, so NAME_1a2b3c4d.zip is listed as NAME_1a2b3c4d. The pack's
        // name goes to the same index of the second list.
        build.PrePackedZips.push_back(archive.stem());
        build.PrePackedLocalPackNames.push_back(pack.name);
    }
    const engine::Path made = m_target / "data/resources";
    // Has to wait for the loop, which fills the lists in build.
    Write(made / (std::string(KZRBuildInfoProvider::k_postBuildInfoResourcesPath) + ".json"), engine::ToJson(build));
    Write(made / "GameContentManifest/GameContentManifest.json", {{"dlc_manifest_list", shipped},
                                                                  {"version_name", build.ManifestName},
                                                                  {"updated_at", DateTime::UtcNow().ToText()}});
    PackageList::Write(m_target / "data");
    Write(m_target / "files.json", {{"files", offered}});
}

}  // namespace Velmora::Content
