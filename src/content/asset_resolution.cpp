/*
 * Keeps typed JSON properties under ids made of owner and property, and turns them into values on
 * request. AddProperties parses a whole text and stores its entries through AddProperty; nothing
 * is resolved until a lookup hands the stored type and data to the resolver registered for that
 * type. The constructor registers the two resolvers that give strings.
 */
#include "content/asset_resolution.h"

#include "core/utils/log_utils.h"

namespace Velmora::Content {

namespace {

// The key of the text in the language that all others are translated from.
class LocalisationKeyResolver : public AssetResolver<std::string> {
public:
    std::optional<std::string> TryResolve(const engine::JsonValue& data) override {
        // Files write the record as it is, or as a text; a text that is no record is the key itself.
        const bool isRecord = data.is_string() && data.get_ref<const std::string&>().starts_with('{');
        if (data.is_string() && !isRecord) return data.get<std::string>();
        const engine::JsonValue json = isRecord ? engine::ParseJson(data.get<std::string>(), "localisation key") : data;
        // Checked from left to right, so "en" is looked up only in an object that has it. The text
        // {"en":"Play"} gives Play, while a plain Play has already returned above.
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
    // On a duplicate the first property stays. The exception also leaves AddProperties, and what
    // that call added before remains.
    if (!m_properties.emplace(resourceId, std::move(property)).second)
        throw std::logic_error("there are two resources " + resourceId);
}

void ResolvedAssetProvider::AddProperties(std::string_view text, const std::string& source) {
    using Owners = engine::OrderedMap<std::string, engine::OrderedMap<std::string, engine::JsonValue>>;
    Owners owners;
    engine::JsonReader(source).Read(owners, engine::ParseJson(text, source)).LogProblems();
    for (auto& [ownerId, properties] : owners) {
        for (auto& [propertyId, json] : properties) {
            // Owner Harbour and property Thumbnail give Harbour.Thumbnail; lookups by owner and
            // property must use the same separator, which is their default.
            const std::string id = ResourceKey{ownerId, propertyId, '.'}.Value();
            Property property;
            // A reader for each property, so that a problem in one leaves out that one and not its
            // neighbours.
            engine::JsonReader reader(fmt::format("{}: {}", source, id));
            reader.Read(property, json).LogProblems();
            // Of an unknown kind it would be taken for a text.
            if (!reader.HasProblems()) AddProperty(id, std::move(property));
        }
    }
}

std::string ResolvedAssetProvider::GetLocalisationKey(const std::string& resourceId) const {
    const Property* property = m_properties.Find(resourceId);
    // The type matters too: a SceneItemsContainer also resolves to a string, which would otherwise
    // be returned as a key.
    if (!property || property->type != ResourceType::LocalisationKey) return resourceId;
    try {
        return m_assetResolutionService.TryGetResolvedAsset<std::string>(*property).value_or(resourceId);
    } catch (const engine::DataError& error) {
        LogUtils::ErrorLog(fmt::format("{}: {}", resourceId, error.what()));
        return resourceId;
    }
}

}  // namespace Velmora::Content
