#pragma once

#include <functional>
#include <memory>
#include <set>
#include <string>
#include <typeindex>

#include "content/content_abstraction_system.h"
#include "core/persistence/json/json.h"
#include "core/utils/log_utils.h"

namespace Velmora::Content {

// Keeps large loaded things, such as the world's model, as long as somebody needs them. Each user gets a token and
// gives it back; the last one ends the entry.
class CachedResourceProvider {
public:
    // Registers a user. A thing that is cached already stays; the given one is dropped.
    template <class T>
    std::string CacheObject(const std::string& identifier, std::shared_ptr<T> object) {
        return AddReference(identifier, typeid(T), ToAsset(object));
    }
    void DiscardObject(const std::string& identifier, const std::string& token);
    int GetReferencesCount(const std::string& identifier) const;
    bool IsCached(const std::string& identifier) const { return m_map.contains(identifier); }

    // None when it is not cached, or cached as none. Throws std::bad_cast when it is something else than a T.
    template <class T>
    std::shared_ptr<T> TryGetObject(const std::string& identifier) const {
        const CachedReference* cached = m_map.Find(identifier);
        if (!cached) return nullptr;
        if (cached->type != typeid(T)) throw std::bad_cast();
        return std::static_pointer_cast<T>(cached->item);
    }

    template <class T>
    struct Loaded {
        std::shared_ptr<T> object;
        std::string token;
    };
    // The cached thing, or what `load` makes; either way there is one more user.
    template <class T>
    Loaded<T> Load(const std::string& identifier, const std::function<std::shared_ptr<T>()>& load) {
        auto object = IsCached(identifier) ? TryGetObject<T>(identifier) : load();
        return {object, CacheObject(identifier, object)};
    }

private:
    struct CachedReference {
        std::type_index type = typeid(void);
        Asset item;
        std::set<std::string> references;
    };
    std::string AddReference(const std::string& identifier, std::type_index type, Asset item);

    engine::OrderedMap<std::string, CachedReference> m_map;
};

// Loads records from the game's content into the cache, under their paths.
struct CacheUtils {
    template <class T>
    static CachedResourceProvider::Loaded<T> LoadJSONFromCAS(CachedResourceProvider& cache,
                                                             ContentAbstractionSystem& cas, const std::string& path) {
        return cache.Load<T>(path, [&]() -> std::shared_ptr<T> {
            const auto text = cas.LoadAllText(path);
            if (!text) return nullptr;
            try {
                return std::make_shared<T>(Json::Deserialize<T>(*text, path));
            } catch (const engine::DataError& error) {
                LogUtils::ErrorLog(error.what());
                return nullptr;
            }
        });
    }
    // Without a new user, and with an empty token, when it is cached.
    template <class T>
    static CachedResourceProvider::Loaded<T> GetOrLoadJSONFromCAS(CachedResourceProvider& cache,
                                                                  ContentAbstractionSystem& cas,
                                                                  const std::string& path) {
        if (cache.IsCached(path)) return {cache.TryGetObject<T>(path), {}};
        return LoadJSONFromCAS<T>(cache, cas, path);
    }
};

}  // namespace Velmora::Content
