#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "content/content_needs.h"
#include "content/packs/client_permutation_set_manager.h"
#include "content/packs/content_pack_manager.h"
#include "content/packs/request_utils.h"
#include "engine/base/event.h"
#include "engine/base/task.h"

namespace Velmora::Content {

// Knows every pack that this device may have, finds those that a request means, and brings each into the game as soon
// as it is installed.
class PackCatalog {
public:
    // How a pack is called, and by which address the downloads know its file.
    struct Entry {
        std::string name, address;
    };

    PackCatalog(ContentPackManager& packManager, const ClientPermutationSetManager& client)
        : m_packManager(packManager), m_client(client) {}

    engine::Event<> OnCatalogReady;
    // Nobody can tell what a request means before.
    bool Ready() const { return m_isReady; }

    // Requests for packs that this device takes though they are made for others.
    void SetVirtualWhitelist(const std::vector<std::string>& requests);
    // To be set before the packs are known.
    void SetVirtualPackBatches(std::vector<VirtualPackBatch> batches) { m_batches = std::move(batches); }

    // Happens once in each run. Packs for other devices are passed over.
    engine::Task<> Populate(std::vector<Entry> entries);
    // The pack lies in this folder now, or nowhere when it is empty.
    void SetInstalled(const std::string& name, const engine::Path& folder);

    bool DoesPackExist(std::string_view name) const { return m_packs.contains(name); }
    // The game can use it.
    bool IsPackAvailable(std::string_view name) const;
    // It is installed, and yet the game can't use it.
    bool IsPackBroken(std::string_view name) const;
    // None for a pack that nobody lists.
    const std::string* GetAddress(std::string_view name) const;
    std::vector<std::string> GetAllPackNames() const;
    std::vector<std::string> GetPackNamesForPackRequest(const std::string& request) const;
    // Each pack once, with the highest priority that a request gives it. None before the catalogue is ready.
    std::optional<ContentDependency> TryResolve(const VirtualContentDependency& needs) const;

private:
    struct Pack {
        std::string address;
        PackNameParts parts;
        engine::Path folder;  // empty while it isn't installed
        bool isMounted = false;
        std::vector<std::size_t> batches;
    };

    bool IsForThisDevice(const PackNameParts& parts) const;
    // All of one of its batches are there; packs without a batch need nobody.
    bool HasCompany(const Pack& pack) const;
    void MountOrUnmount(Pack& pack);

    ContentPackManager& m_packManager;
    const ClientPermutationSetManager& m_client;
    std::vector<ContentRequest> m_whitelist;
    std::vector<VirtualPackBatch> m_batches;
    std::vector<std::vector<std::string>> m_batchPacks;  // the names that each batch means
    engine::OrderedMap<std::string, Pack> m_packs;
    bool m_isReady = false;
};

}  // namespace Velmora::Content
