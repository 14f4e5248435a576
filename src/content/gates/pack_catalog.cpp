/*
 * Keeps a map of packs that Populate fills over several frames and that everything else looks
 * things up in. Populate first filters the entries, then finds out which packs each batch means,
 * and only then declares the catalogue ready. SetInstalled notes where a pack lies and mounts or
 * unmounts it along with the others of its batches. The whitelist and the batches have to be set
 * before Populate, which is where they are used.
 */
#include "content/gates/pack_catalog.h"

#include <algorithm>

#include "core/utils/log_utils.h"
#include "core/utils/yield_alarm_clock.h"

namespace Velmora::Content {

using namespace std::chrono_literals;

namespace {

constexpr auto k_timeInFrame = 2ms;

// Designations have to match in any case. Permutations count only for one pack, so a request
// without '@' finds all the catalogue's permutations of what it names.
bool Fits(const PackNameParts& pack, const ContentRequest& request, bool isForOnePack) {
    return pack.Designations.CompatibleWith(request.Designations) &&
           (!isForOnePack || pack.Permutations.CompatibleWith(request.Permutations));
}

}  // namespace

void PackCatalog::SetVirtualWhitelist(const std::vector<std::string>& requests) {
    m_whitelist.clear();
    for (const std::string& request : requests) {
        // The '@' is only a mark and is cut off before parsing. Requests that can't be parsed are
        // left out without a word.
        const bool isLocal = !request.starts_with('@');
        auto parts = PackUtils::GetPermutationsAndDesignationsFromPackName(request.substr(isLocal ? 0 : 1),
                                                                           {.localOnly = isLocal, .filter = true});
        if (parts) m_whitelist.push_back({std::move(parts->Permutations), std::move(parts->Designations)});
    }
}

bool PackCatalog::IsForThisDevice(const PackNameParts& parts) const {
    // The whitelist is compared by permutation too, so an entry lets in the variant it names and
    // not its siblings.
    return m_client.ActivePermutations.CompatibleWith(parts.Permutations) ||
           std::ranges::any_of(m_whitelist, [&](const ContentRequest& request) { return Fits(parts, request, true); });
}

// Takes the entries by value: the coroutine outlives the caller's statement, and a reference could
// dangle after the first wait.
engine::Task<> PackCatalog::Populate(std::vector<Entry> entries) {
    if (m_isReady) co_return;
    YieldAlarmClock clock(k_timeInFrame);
    for (Entry& entry : entries) {
        auto parts = PackUtils::GetPermutationsAndDesignationsFromPackName(entry.name, {});
        if (!parts) LogUtils::ErrorLog(fmt::format("{} is no name of a pack", entry.name));
        else if (IsForThisDevice(*parts)) m_packs[entry.name] = {std::move(entry.address), std::move(*parts)};
        // Checked after each entry, so a long list is spread over frames instead of holding one
        // up.
        if (!clock.ShouldYield()) continue;
        co_await engine::NextFrame();
        clock.Resume();
    }
    // Has to follow the loop above, since a filter finds only packs that are in the map by then.
    for (const VirtualPackBatch& batch : m_batches) {
        std::vector<std::string> names;
        for (const std::string& filter : batch.Filters)
            std::ranges::copy(GetPackNamesForPackRequest(filter), std::back_inserter(names));
        // The size is the index that this batch is about to get, so it must be read before the
        // push below.
        for (const std::string& name : names) m_packs[name].batches.push_back(m_batchPacks.size());
        m_batchPacks.push_back(std::move(names));
    }
    // Set before the event, so that listeners can call TryResolve at once.
    m_isReady = true;
    OnCatalogReady();
}

void PackCatalog::SetInstalled(const std::string& name, const engine::Path& folder) {
    Pack* pack = m_packs.Find(name);
    if (!pack) return;
    // A newer version lies elsewhere.
    if (pack->isMounted && pack->folder != folder) {
        // The old folder is known only from this field, so the pack has to be unmounted before the
        // field is overwritten. An empty new folder comes through here as well.
        m_packManager.RemovePackWithPath(pack->folder, true);
        pack->isMounted = false;
    }
    pack->folder = folder;
    MountOrUnmount(*pack);
    // This pack may have completed a batch or broken one, which changes what the others in it are
    // allowed.
    for (const std::size_t batch : pack->batches) {
        for (const std::string& other : m_batchPacks[batch]) MountOrUnmount(m_packs[other]);
    }
}

bool PackCatalog::HasCompany(const Pack& pack) const {
    // Asks for the folder and not for isMounted: otherwise the packs of a batch would wait for
    // each other forever. With batches {A, B} and {A, C}, A is content with either B or C.
    const auto isInstalled = [this](const std::string& name) { return !m_packs.Find(name)->folder.empty(); };
    return pack.batches.empty() || std::ranges::any_of(pack.batches, [&](std::size_t batch) {
               return std::ranges::all_of(m_batchPacks[batch], isInstalled);
           });
}

void PackCatalog::MountOrUnmount(Pack& pack) {
    const bool isWanted = !pack.folder.empty() && HasCompany(pack);
    if (isWanted == pack.isMounted) return;
    // A mount that fails leaves isMounted false. IsPackBroken reports it from then on, and the
    // next call tries again.
    if (isWanted) pack.isMounted = m_packManager.AddPackWithPath(pack.folder);
    else pack.isMounted = !m_packManager.RemovePackWithPath(pack.folder, true);
}

bool PackCatalog::IsPackAvailable(std::string_view name) const {
    const Pack* pack = m_packs.Find(name);
    return pack && pack->isMounted;
}

bool PackCatalog::IsPackBroken(std::string_view name) const {
    const Pack* pack = m_packs.Find(name);
    // A pack that still waits for the rest of its batch isn't broken; one that has its company and
    // still isn't mounted is.
    return pack && !pack->folder.empty() && !pack->isMounted && HasCompany(*pack);
}

const std::string* PackCatalog::GetAddress(std::string_view name) const {
    const Pack* pack = m_packs.Find(name);
    return pack ? &pack->address : nullptr;
}

std::vector<std::string> PackCatalog::GetAllPackNames() const {
    std::vector<std::string> names;
    for (const auto& [name, pack] : m_packs) names.push_back(name);
    return names;
}

std::vector<std::string> PackCatalog::GetPackNamesForPackRequest(const std::string& request) const {
    std::vector<std::string> names;
    const auto parsed = RequestUtils::ParseContentRequest(request);
    // A request that can't be parsed finds nothing, the same as one that no pack fits.
    if (!parsed) return names;
    for (const auto& [name, pack] : m_packs) {
        if (Fits(pack.parts, *parsed, request.starts_with('@'))) names.push_back(name);
    }
    return names;
}

std::optional<ContentDependency> PackCatalog::TryResolve(const VirtualContentDependency& needs) const {
    // No value means "ask again later", while a dependency without packs means that nothing fits.
    if (!m_isReady) return std::nullopt;
    ContentDependency dependency{needs.Name(), {}};
    for (const PackDependency& request : needs.Requests()) {
        for (const std::string& name : GetPackNamesForPackRequest(request.Name())) {
            // If one request gives a pack priority 1 and another gives it 3, it stays a single
            // entry, in its first place, with 3.
            const auto known = std::ranges::find(dependency.Packs, name, &PackDependency::Name);
            if (known == dependency.Packs.end()) dependency.Packs.emplace_back(name, request.Priority());
            else known->SetPriority(std::max(known->Priority(), request.Priority()));
        }
    }
    return dependency;
}

}  // namespace Velmora::Content
