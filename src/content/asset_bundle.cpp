/*
 * Reads whole entries out of a zip archive and remembers, by name and type, the assets made from
 * them. The memory holds weak pointers, so it keeps no asset alive.
 */
#include "content/asset_bundle.h"

#include <zip.h>

namespace Velmora::Content {

namespace {

// Damaged archives may claim any size; nothing the game loads is larger.
constexpr zip_uint64_t k_largestAsset = zip_uint64_t{1} << 30;

}  // namespace

// The constructor is private, so make_shared can't be used here.
std::shared_ptr<AssetBundle> AssetBundle::LoadFromFile(const engine::Path& path) {
    zip* archive = zip_open(path.c_str(), ZIP_RDONLY, nullptr);
    return archive ? std::shared_ptr<AssetBundle>(new AssetBundle(archive)) : nullptr;
}

// Closes the archive without writing anything back.
AssetBundle::~AssetBundle() { zip_discard(m_archive); }

std::optional<AssetFile> AssetBundle::Read(const std::string& name) {
    const std::lock_guard lock(m_mutex);
    zip_stat_t entry;
    if (zip_stat(m_archive, name.c_str(), 0, &entry) != 0 || !(entry.valid & ZIP_STAT_SIZE) ||
        entry.size > k_largestAsset) {
        return std::nullopt;
    }
    // Declared after the lock, so the entry is closed while the archive is still locked.
    const std::unique_ptr<zip_file_t, int (*)(zip_file_t*)> file(zip_fopen_index(m_archive, entry.index, 0),
                                                                 zip_fclose);
    if (!file) return std::nullopt;
    std::string bytes(entry.size, '\0');
    // The last byte read also checks the sum of them all.
    zip_int64_t read = 0;
    for (std::size_t filled = 0; filled < bytes.size(); filled += static_cast<std::size_t>(read)) {
        read = zip_fread(file.get(), bytes.data() + filled, bytes.size() - filled);
        if (read <= 0) return std::nullopt;
    }
    char beyond;
    // An entry must end where its stated size does; more data or an error rejects it. For an empty
    // entry this is the only read.
    if (zip_fread(file.get(), &beyond, 1) != 0) return std::nullopt;
    return AssetFile{name, std::move(bytes)};
}

// Takes no lock, and neither does RememberMade, so calls to these two must not overlap between
// threads.
Asset AssetBundle::FindMade(const std::string& name, std::type_index type) const {
    const auto found = m_made.find({name, type});
    return found == m_made.end() ? nullptr : found->second.lock();
}

void AssetBundle::RememberMade(const std::string& name, std::type_index type, const Asset& asset) {
    m_made[{name, type}] = asset;
}

}  // namespace Velmora::Content
