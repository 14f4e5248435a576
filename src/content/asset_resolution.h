#pragma once

#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <unordered_map>

#include "core/utils/raw_data_with_type.h"
#include "core/utils/resource_key.h"
#include "engine/base/ordered_map.h"

namespace Velmora::Content {

// The kinds of things that data names by a resource id.
enum class ResourceType { LocalisationKey, SceneItemsContainer, Sprite, CASSprite, WorldEntityView };
DESCRIBE_ENUM(ResourceType, LocalisationKey, SceneItemsContainer, Sprite, CASSprite, WorldEntityView)

class IAssetResolver {
public:
    virtual ~IAssetResolver() = default;
};
// Makes what the data of one kind of resource stands for.
template <class Value>
class AssetResolver : public IAssetResolver {
public:
    virtual std::optional<Value> TryResolve(const engine::JsonValue& data) = 0;
};

// Finds the resolver for each kind.
template <class Type>
class AssetResolutionService {
public:
    // One for each kind; a second one is a mistake.
    void RegisterAssetResolver(Type type, std::unique_ptr<IAssetResolver> resolver) {
        if (!m_assetResolvers.emplace(type, std::move(resolver)).second)
            throw std::logic_error("the resource type has a resolver already");
    }
    // None for a kind that nobody resolves. Throws std::bad_cast when the kind gives something else than a Value.
    template <class Value>
    std::optional<Value> TryGetResolvedAsset(const RawDataWithType<Type>& resource) const {
        const auto found = m_assetResolvers.find(resource.type);
        if (found == m_assetResolvers.end()) return std::nullopt;
        return dynamic_cast<AssetResolver<Value>&>(*found->second).TryResolve(resource.data);
    }

private:
    std::unordered_map<Type, std::unique_ptr<IAssetResolver>> m_assetResolvers;
};

// Turns the resource ids in the game's data, such as "Harbour.Thumbnail", into pictures, texts and the like.
// Knows how to resolve texts by itself; the engine side registers the rest.
class ResolvedAssetProvider {
public:
    using Property = RawDataWithType<ResourceType>;

    ResolvedAssetProvider();
    AssetResolutionService<ResourceType>& Resolvers() { return m_assetResolutionService; }

    void Clear() { m_properties.clear(); }
    // Throws when the id is there already.
    void AddProperty(const std::string& resourceId, Property property);
    // The text of a view-data file: owners, their properties, and for each its type and data.
    void AddProperties(std::string_view text, const std::string& source);

    // None for an unknown id.
    template <class Value>
    std::optional<Value> TryGetResolvedAsset(std::string_view resourceId) const {
        const Property* property = m_properties.Find(resourceId);
        return property ? m_assetResolutionService.TryGetResolvedAsset<Value>(*property) : std::nullopt;
    }
    template <class Value>
    std::optional<Value> TryGetResolvedAsset(const std::string& ownerId, const std::string& propertyId,
                                             char keySeparator = '.') const {
        return TryGetResolvedAsset<Value>(ResourceKey{ownerId, propertyId, keySeparator}.Value());
    }
    // Callers may pass a resource id or the key of a text itself.
    std::string GetLocalisationKey(const std::string& resourceId) const;

private:
    AssetResolutionService<ResourceType> m_assetResolutionService;
    engine::OrderedMap<std::string, Property> m_properties;
};

}  // namespace Velmora::Content
