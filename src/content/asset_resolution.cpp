#include "content/asset_resolution.h"

#include "core/utils/log_utils.h"

namespace Velmora::Content {

namespace {

// The key of the text in the language that all others are translated from.
class LocalisationKeyResolver : public AssetResolver<std::string> {
public:
    std::optional<std::string> TryResolve(const engine::JsonValue& data) override {
        const engine::JsonValue json =
            data.is_string() ? engine::ParseJson(data.get<std::string>(), "localisation key") : data;
        if (!json.is_object() || !json.contains("en") || !json["en"].is_string()) return std::nullopt;
        return json["en"].get<std::string>();
    }
};

class SceneItemsContainerResolver : public AssetResolver<std::string> {
public:
    std::optional<std::string> TryResolve(const engine::JsonValue& data) override {
        const bool isGiven = data.is_string() && !data.get_ref<const std::string&>().empty();
        return isGiven ? std::optional(data.get<std::string>()) : std::nullopt;
    }
};

}  // namespace

ResolvedAssetProvider::ResolvedAssetProvider() {
    m_assetResolutionService.RegisterAssetResolver(ResourceType::LocalisationKey,
                                                   std::make_unique<LocalisationKeyResolver>());
    m_assetResolutionService.RegisterAssetResolver(ResourceType::SceneItemsContainer,
                                                   std::make_unique<SceneItemsContainerResolver>());
}

void ResolvedAssetProvider::AddProperty(const std::string& resourceId, Property property) {
    if (!m_properties.emplace(resourceId, std::move(property)).second)
        throw std::logic_error("there are two resources " + resourceId);
}

void ResolvedAssetProvider::AddProperties(std::string_view text, const std::string& source) {
    using Owners = engine::OrderedMap<std::string, engine::OrderedMap<std::string, Property>>;
    Owners owners;
    engine::JsonReader(source).Read(owners, engine::ParseJson(text, source)).LogProblems();
    for (auto& [ownerId, properties] : owners) {
        for (auto& [propertyId, property] : properties)
            AddProperty(ResourceKey{ownerId, propertyId, '.'}.Value(), std::move(property));
    }
}

}  // namespace Velmora::Content
