/*
 * Ties the life of a cached object to a set of tokens: the first reference fixes its type and
 * item, later ones just add a token, and giving back the last token erases the entry.
 */
#include "content/cached_resource_provider.h"

#include <random>

namespace Velmora::Content {

namespace {

// A random GUID: nobody may guess another's token by counting.
std::string NewToken() {
    static std::mt19937_64 s_generator{std::random_device{}()};
    const std::uint64_t high = s_generator(), low = s_generator();
    // The fixed 4 and the 0x8000 bit give the version and variant of a random UUID, so the fourth
    // group runs from 8000 to bfff.
    return fmt::format("{:08x}-{:04x}-4{:03x}-{:04x}-{:012x}", high >> 32, high >> 16 & 0xFFFF, high & 0xFFF,
                       (low >> 48 & 0x3FFF) | 0x8000, low & 0xFFFF'FFFF'FFFF);
}

}  // namespace

std::string CachedResourceProvider::AddReference(const std::string& identifier, std::type_index type, Asset item) {
    CachedReference* cached = m_map.Find(identifier);
    if (!cached) {
        cached = &m_map[identifier];
        cached->type = type;
        cached->item = std::move(item);
    }
    return *cached->references.insert(NewToken()).first;
}

void CachedResourceProvider::DiscardObject(const std::string& identifier, const std::string& token) {
    CachedReference* cached = m_map.Find(identifier);
    // An unknown or already returned token erases nothing, so it can't end an entry.
    if (cached && cached->references.erase(token) > 0 && cached->references.empty()) m_map.erase(identifier);
}

int CachedResourceProvider::GetReferencesCount(const std::string& identifier) const {
    const CachedReference* cached = m_map.Find(identifier);
    return cached ? static_cast<int>(cached->references.size()) : 0;
}

}  // namespace Velmora::Content
