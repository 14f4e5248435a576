/*
 * Keeps the folder of one catalogue in step with its lists. The file .sources holds the name that
 * each address was given, and is all that is remembered between calls. Tidy drops the names of
 * addresses no longer in use together with their files, names the new ones, saves the result, and
 * at last sweeps away what nobody knows. Places reads the same names back as paths.
 */
#include "content/dlc/files/install_folder.h"

#include <algorithm>
#include <array>
#include <cctype>
#include <unordered_set>

#include <unistd.h>
#include <boost/algorithm/string/case_conv.hpp>

#include "content/dlc/files/dlc_file_downloader.h"
#include "content/dlc/files/dlc_log.h"
#include "content/packs/hash_utils.h"

namespace Velmora {

namespace {

constexpr std::array k_manifestFiles{"GameContentManifest.json", "NewestContentManifest.json",
                                     "OTAContentManifest.json", "EventsContentManifest.json"};

constexpr std::string_view k_zipEnding = ".zip";

bool IsManifest(const std::string& name) { return std::ranges::find(k_manifestFiles, name) != k_manifestFiles.end(); }

// A name is joined to the folder's path and may later be deleted, so it must stay one direct
// child: no slash, and no leading dot, which also rules out "..". Names with a dot in front and
// those of the manifests belong to the folder itself.
bool IsPlainName(const std::string& name) {
    const auto isPlain = [](char c) {
        return std::isalnum(static_cast<unsigned char>(c)) || c == '_' || c == '-' || c == '.';
    };
    return !name.empty() && name[0] != '.' && !IsManifest(name) && std::ranges::all_of(name, isPlain);
}

// All that a file may lie under: an archive is unpacked into the folder of its name.
std::unordered_set<std::string> PlacesOf(const std::string& name) {
    // "a.zip" gives "a.zip" and "a", while "a.json" gives only itself.
    if (!name.ends_with(k_zipEnding)) return {name};
    return {name, name.substr(0, name.size() - k_zipEnding.size())};
}

// The last part of the address where that is a plain name that nobody has yet; otherwise the address's sum.
std::string TakeName(const DLCFileManifest& entry, std::unordered_set<std::string>& taken) {
    const auto withEnding = [&entry](std::string name) {
        const bool needsEnding = entry.type == DLCFileManifest::Type::Zip && !name.ends_with(k_zipEnding);
        return needsEnding ? name.append(k_zipEnding) : name;
    };
    const std::string& address = entry.source_url;
    // Without a slash rfind gives npos, and adding 1 wraps to 0, so the whole address is taken.
    std::string name = withEnding(address.substr(address.rfind('/') + 1));
    const auto isTaken = [&taken](const std::string& place) { return taken.contains(place); };
    // Both places must be free: once "levels.zip" is given, a file named "levels" would land in
    // its unpacked folder, and gets the sum instead. The same address always leads to the same
    // sum.
    if (!IsPlainName(name) || std::ranges::any_of(PlacesOf(name), isTaken))
        name = withEnding(boost::algorithm::to_lower_copy(Content::HashUtils::GetMD5HashStringForBytes(address)));
    taken.merge(PlacesOf(name));
    return name;
}

}  // namespace

std::vector<std::string> InstallFolder::Tidy(const std::vector<DLCFileManifest>& wanted,
                                             const std::vector<std::shared_ptr<DLCFile>>& present) const {
    // The addresses decide which names live on; known holds what the sweep at the end must spare,
    // including the temporary files of present downloads.
    std::unordered_set<std::string> addresses, known;
    for (const DLCFileManifest& entry : wanted) addresses.insert(entry.source_url);
    for (const auto& file : present) {
        addresses.insert(file->Id());
        known.insert(DLCFileDownloader::TemporaryPath(*file).filename());
    }
    Names names = LoadNames();
    // This runs before new names are given. Names in use are then already taken, and a name that
    // becomes free has lost its old files before another address can get it.
    for (auto entry = names.begin(); entry != names.end();) {
        const bool isInUse = addresses.contains(entry->first);
        if (isInUse) known.merge(PlacesOf(entry->second));
        else
            for (const std::string& place : PlacesOf(entry->second)) Delete(place);
        entry = isInUse ? std::next(entry) : names.erase(entry);
    }
    std::vector<std::string> given;
    for (const DLCFileManifest& entry : wanted) {
        // An address that is new has an empty name here, as LoadNames lets no empty one through.
        // An address listed twice gets the same name twice, so the result matches the wanted files
        // one to one.
        std::string& name = names[entry.source_url];
        if (name.empty()) name = TakeName(entry, known);
        given.push_back(name);
    }
    SaveNames(names);

    std::error_code error;
    std::vector<std::string> unknown;
    const std::string own = fmt::format(".new-{}-", ::getpid());  // others were left by a kill
    for (const auto& entry : std::filesystem::directory_iterator(m_path, error)) {
        std::string name = entry.path().filename();
        // Only files count as the folder's own; a directory with a leading dot is swept like
        // others.
        const bool isOwn = !entry.is_directory(error) && (name[0] == '.' || IsManifest(name));
        const bool isBeingWritten = name.find(own) != std::string::npos;
        if (!isOwn && !isBeingWritten && !known.contains(name)) unknown.push_back(std::move(name));
    }
    // Deleted after the walk, since it is unspecified whether an iterator notices changes made to
    // its directory meanwhile.
    for (const std::string& name : unknown) Delete(name);
    return given;
}

std::map<std::string, engine::Path> InstallFolder::Places() const {
    std::map<std::string, engine::Path> places;
    for (const auto& [address, name] : LoadNames()) places[address] = m_path / name;
    return places;
}

// Takes a folder with all it holds. A name that isn't there is no error, so callers may pass both
// places of an archive; a failure is logged and the rest goes on.
void InstallFolder::Delete(const std::string& name) const {
    std::error_code error;
    std::filesystem::remove_all(m_path / name, error);
    if (error) DlcLog().ErrorFormat("[DLCService] {} can't be deleted: {}", (m_path / name).string(), error.message());
}

InstallFolder::Names InstallFolder::LoadNames() const {
    const auto text = engine::Files::Read(m_path / k_sourcesFile);
    Names names;
    try {
        if (text) names = Json::Deserialize<Names>(*text, (m_path / k_sourcesFile).string());
    } catch (const engine::DataError& error) {
        DlcLog().Error(error.what());
        names.clear();
    }
    // These names come from disk and end up in Delete, so one that would lead out of the folder is
    // dropped.
    std::erase_if(names, [](const auto& entry) { return !IsPlainName(entry.second); });
    return names;
}

void InstallFolder::SaveNames(const Names& names) const {
    const engine::Path file = m_path / k_sourcesFile;
    // Sorted, because the order of an unordered map may differ for equal names and would cause
    // needless writing.
    const std::string text = Json::Serialize(std::map<std::string, std::string>(names.begin(), names.end()));
    const auto stored = engine::Files::Read(file);
    // Written only on a change; without a stored file, an empty set of names creates none.
    if (stored ? *stored != text : !names.empty()) engine::Files::Write(file, text);
}

}  // namespace Velmora
