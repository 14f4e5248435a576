/*
 * Chooses which files the game goes on with, out of three lists: the one that ships with it, the
 * one last in use, and the newest from the backend. The shipped list sets the measure: LearnNeeds
 * turns its packs into requests that another list must answer to be of use. Choose then looks at
 * what is installed, takes the core packs from a list with which the game can start, and the
 * others from the latest list. Packs still to come are added and marked isForLater. Read has to
 * come first, and Learn puts a newer list in place for the next Choose.
 */
#include "content/dlc/files/known_lists.h"

#include <algorithm>
#include <cctype>

#include "content/dlc/files/dlc_file_zip.h"
#include "content/dlc/files/dlc_log.h"
#include "content/dlc/files/install_folder.h"
#include "engine/base/resources.h"

namespace Velmora {

using Content::ContentRequest;
using Content::PackUtils;
using Content::RequestUtils;
using Source = GameContentManifest::Source;

namespace {

constexpr const char* k_shippedList = "GameContentManifest/GameContentManifest";
constexpr std::string_view k_events = "EVENTS_";

GameContentManifest ReadShipped() {
    GameContentManifest list;
    const auto text = engine::Resources::Text(k_shippedList);
    if (!text) return list;
    // If the text can't be parsed, the list stays as it was created, and its source isn't set to
    // one of the shipped kinds.
    try {
        list = Json::Deserialize<GameContentManifest>(*text, k_shippedList);
        const bool isMock = list.version_name == GameContentManifest::k_mockManifestVersion;
        list.source = isMock ? Source::EmbeddedMock : Source::Embedded;
    } catch (const engine::DataError& error) {
        DlcLog().ErrorFormat("[DLCService] The files that ship with the game are not known: {}", error.what());
    }
    return list;
}

template <class List>
GameContentManifest ReadStored() {
    GameContentManifest list = ManifestCache::TryLoadFromDisk<List>().value_or(List());
    // Set even when the disk held nothing; such a list has no files, so IsWhole refuses it.
    list.source = Source::RemoteCached;
    return list;
}

std::optional<Content::PackNameParts> PartsOf(const DLCFileManifest& file) {
    const auto pack = PackUtils::GetPackNameOfFile(file.asset_id);
    return pack ? PackUtils::GetPermutationsAndDesignationsFromPackName(*pack, {.logErrors = false}) : std::nullopt;
}

// "MATCH_LEVELS_1TO100" asks for each of its levels, since other lists may divide them otherwise.
std::vector<ContentRequest> RequestsFor(const std::string& pack) {
    // In "MATCH_LEVELS_1TO3" the last part starts at 13 and reads "1TO3", which gives
    // "MATCH_LEVELS_#1", "MATCH_LEVELS_#2" and "MATCH_LEVELS_#3". Without an underscore the part
    // starts at 0, and a name that ends in one has no digit to look at.
    const std::size_t last = pack.rfind('_') + 1;
    const bool isNumber = last < pack.size() && std::isdigit(static_cast<unsigned char>(pack[last]));
    const auto range = isNumber ? Content::DesignationUtils::TryParseRange(pack.substr(last)) : std::nullopt;
    std::vector<std::string> names;
    if (!range) names.push_back(pack);
    else
        for (int i = range->Min; i <= range->Max; ++i) names.push_back(fmt::format("{}#{}", pack.substr(0, last), i));
    std::vector<ContentRequest> requests;
    for (const std::string& name : names) {
        // Names that can't be parsed are left out. A need that ends up without requests counts as
        // met, and makes no pack core.
        if (auto request = RequestUtils::ParseContentRequest(name)) requests.push_back(std::move(*request));
    }
    return requests;
}

bool Answers(const Content::PackNameParts& pack, const ContentRequest& request) {
    return pack.Designations.CompatibleWith(request.Designations);
}

// Compared by address, so the same pack under a new address counts as another file.
bool Names(const GameContentManifest& list, const DLCFileManifest& file) {
    return std::ranges::find(list.dlc_manifest_list, file.source_url, &DLCFileManifest::source_url) !=
           list.dlc_manifest_list.end();
}

}  // namespace

bool KnownLists::DoesAnyShip() { return engine::Resources::Text(k_shippedList).has_value(); }

KnownLists KnownLists::Read(std::string version) {
    KnownLists lists;
    lists.m_version = std::move(version);
    lists.m_shipped = ReadShipped();
    // It stands in for every other.
    if (lists.m_shipped.source == Source::EmbeddedMock) return lists;
    // Must be there before LearnNeeds, which asks IsInPackage for each shipped file.
    lists.m_archives = engine::Resources::List("PrePackedContent");
    lists.LearnNeeds();
    lists.m_inUse = ReadStored<GameContentManifest>();
    lists.m_newest = ReadStored<NewestContentManifest>();
    return lists;
}

void KnownLists::Learn(GameContentManifest newest) {
    m_newest = std::move(newest);
    ManifestCache::Save(NewestContentManifest{m_newest});
}

void KnownLists::LearnNeeds() {
    for (const DLCFileManifest& file : m_shipped.dlc_manifest_list) {
        const auto pack = PartsOf(file);
        const std::string name = pack ? pack->Designations.FullName() : std::string();
        const bool isCore = IsInPackage(file);
        // Event packs count only if they lie in the package, so a list without the others can
        // still be whole. All other packs that ship in the list are needed.
        if (!name.empty() && (isCore || !name.starts_with(k_events))) m_needs.push_back({RequestsFor(name), isCore});
    }
}

bool KnownLists::IsInPackage(const DLCFileManifest& file) const {
    const std::string name = engine::Path(file.asset_id).stem();
    // A binary search finds names only while m_archives is sorted.
    return std::ranges::binary_search(m_archives, DLCFile::k_builtInResourcesFolder + name);
}

// Judged by what a pack answers and not by its name, as another list may divide the same levels
// otherwise. One answered request of a core need is enough.
bool KnownLists::IsCore(const DLCFileManifest& file) const {
    const auto pack = PartsOf(file);
    return pack && std::ranges::any_of(m_needs, [&pack](const Need& need) {
               return need.isCore &&
                      std::ranges::any_of(need.requests, [&](const auto& request) { return Answers(*pack, request); });
           });
}

bool KnownLists::IsWhole(const GameContentManifest& list) const {
    std::vector<Content::PackNameParts> packs;
    for (const DLCFileManifest& file : list.dlc_manifest_list) {
        if (auto pack = PartsOf(file)) packs.push_back(std::move(*pack));
    }
    const auto isAnswered = [&packs](const ContentRequest& request) {
        return std::ranges::any_of(packs, [&request](const auto& pack) { return Answers(pack, request); });
    };
    // Each single request must be answered: if 1 to 100 are needed and a list has only 1 to 50, it
    // fails at 51. The test for an empty list is needed because without needs all_of would be
    // true.
    return !list.dlc_manifest_list.empty() && std::ranges::all_of(m_needs, [&](const Need& need) {
        return std::ranges::all_of(need.requests, isAnswered);
    });
}

bool KnownLists::IsOfUse(const GameContentManifest& list) const {
    // With the same date as the shipped list it is of no use, and the shipped one stays. The cheap
    // comparisons come before the look at all packs.
    return list.version_name == m_version && list.updated_at > m_shipped.updated_at && IsWhole(list);
}

void KnownLists::LookWhatIsInstalled() {
    const auto places = InstallFolder(engine::Folders::Persistent() / "DLC").Places();
    // Both lists are looked through, since a pack of the list in use may have to serve until its
    // successor is here.
    for (const GameContentManifest* list : {&m_newest, &m_inUse}) {
        for (const DLCFileManifest& file : list->dlc_manifest_list) {
            const auto place = places.find(file.source_url);
            if (place != places.end() && DLCFileZip::IsWholePack(place->second)) m_installed.insert(file.source_url);
        }
    }
}

const GameContentManifest& KnownLists::FindStartable() const {
    const auto hasCore = [this](const GameContentManifest& list) {
        return std::ranges::all_of(list.dlc_manifest_list,
                                   [this](const auto& file) { return !IsCore(file) || IsReady(file); });
    };
    // The newest comes first, but a list whose core packs aren't all ready is passed over. The
    // shipped one is the last resort and isn't tested.
    for (const GameContentManifest* list : {&m_newest, &m_inUse}) {
        if (IsOfUse(*list) && hasCore(*list)) return *list;
    }
    return m_shipped;
}

const DLCFileManifest* KnownLists::FindOlder(const DLCFileManifest& file) const {
    const auto pack = PackUtils::GetPackNameOfFile(file.asset_id);
    const auto older = std::ranges::find_if(m_inUse.dlc_manifest_list, [&](const DLCFileManifest& other) {
        // Without the test of pack, two files that both have no pack name would compare as equal.
        // The result points into m_inUse and is valid only while that list stays unchanged.
        return pack && other.source_url != file.source_url && PackUtils::GetPackNameOfFile(other.asset_id) == pack &&
               m_installed.contains(other.source_url);
    });
    return older == m_inUse.dlc_manifest_list.end() ? nullptr : &*older;
}

GameContentManifest KnownLists::Choose() {
    if (m_shipped.source == Source::EmbeddedMock) return m_shipped;
    LookWhatIsInstalled();
    const GameContentManifest& base = FindStartable();
    // The latest may be newer than the base, namely when its core packs are still missing.
    const GameContentManifest& latest = IsOfUse(m_newest) ? m_newest : base;
    // A copy of the base, so the choice carries the base's version and date even where most files
    // come from the latest list.
    GameContentManifest chosen = base;
    std::erase_if(chosen.dlc_manifest_list, [this](const auto& file) { return !IsCore(file); });
    Files expected;
    for (const DLCFileManifest& file : latest.dlc_manifest_list) {
        const bool isCore = IsCore(file);
        // Say the latest list has pack P under a new address. If that isn't ready but an older P
        // is installed, the older goes into the choice and the new one waits. If there is no older
        // one, the new one goes in directly.
        const DLCFileManifest* older = isCore || IsReady(file) ? nullptr : FindOlder(file);
        if (older) chosen.dlc_manifest_list.push_back(*older);
        // A core file that the base names is in the choice already and is skipped. One that only
        // the latest names must wait, or core packs of two lists would be mixed.
        const bool isForLater = older || (isCore && !Names(base, file));
        if (isForLater) expected.push_back(file);
        else if (!isCore) chosen.dlc_manifest_list.push_back(file);
    }
    // Stored before the expected files are added, so the list on disk names only what is used now;
    // an unchanged one isn't written again.
    if (Json::Serialize(chosen) != Json::Serialize(m_inUse)) ManifestCache::Save(chosen);
    for (DLCFileManifest& file : expected) {
        file.isForLater = true;
        chosen.dlc_manifest_list.push_back(std::move(file));
    }
    return chosen;
}

}  // namespace Velmora
