/*
 * Teaches the content system to build textures, sprites and templates from files, and to find
 * sprites by the names in data. Pictures are loaded in two steps: the loader decodes the bytes and
 * returns a function, which makes the texture when it is called. The resolvers work the other way
 * round, from a JSON string to a sprite, and answer nullopt for what they can't find.
 */
#include "content/view/engine_assets.h"

#include "engine/graphics/picture_library.h"
#include "engine/scene/template.h"

namespace Velmora::Content {

namespace {

// Decoding is for the workers; only the finished picture comes to the main thread. Damaged files give no picture.
template <class Make>
auto DecodeWith(Make make) {
    // The bitmap is decoded while the inner function is being created, so calling that function
    // has only the texture left to make.
    return [make](AssetFile file) {
        return [make, image = engine::Bitmap::FromBytes(file.bytes), name = std::move(file.name)] {
            return image ? make(engine::Texture::FromBitmap(*image, name)) : nullptr;
        };
    };
}

// A sprite of the content is a picture file, or a text that names one of the game's own pictures.
std::function<engine::SpriteRef()> DecodeSprite(AssetFile file) {
    // The quote has to be the very first byte. A file with the JSON text "star" gives the built-in
    // picture star; anything else goes to the picture decoder.
    if (file.bytes.starts_with('"')) {
        const auto name = engine::ParseJson(file.bytes, file.name).get<std::string>();
        // The name is parsed right away, but looked up only in the second step.
        return [name] { return engine::PictureLibrary::Find(name); };
    }
    return DecodeWith([](std::shared_ptr<engine::Texture> texture) {
        return engine::Sprite::FromTexture(std::move(texture));
    })(std::move(file));
}

class EngineSpriteResolver : public AssetResolver<engine::SpriteRef> {
public:
    std::optional<engine::SpriteRef> TryResolve(const engine::JsonValue& data) override {
        // Asking first makes an unknown name nullopt, whatever Find would return for it.
        if (!data.is_string() || !engine::PictureLibrary::Exists(data.get_ref<const std::string&>()))
            return std::nullopt;
        return engine::PictureLibrary::Find(data.get_ref<const std::string&>());
    }
};

class EngineCASSpriteResolver : public AssetResolver<engine::SpriteRef> {
public:
    explicit EngineCASSpriteResolver(ContentAbstractionSystem* cas) : m_cas(cas) {}
    std::optional<engine::SpriteRef> TryResolve(const engine::JsonValue& data) override {
        if (!m_cas || !data.is_string()) return std::nullopt;
        auto sprite = m_cas->LoadAsset<const engine::Sprite>(data.get_ref<const std::string&>());
        // A sprite that couldn't be loaded becomes nullopt, not an optional that holds null.
        return sprite ? std::optional(std::move(sprite)) : std::nullopt;
    }

private:
    // Not owned: the content system has to outlive the resolver. Without one, nothing is resolved.
    ContentAbstractionSystem* m_cas;
};

}  // namespace

void RegisterEngineAssets(AssetLoaders& loaders) {
    loaders.Register<engine::Texture>(DecodeWith([](std::shared_ptr<engine::Texture> texture) { return texture; }));
    loaders.Register<const engine::Sprite>(DecodeSprite);
    // Returns the finished template itself, with no second step as for pictures.
    loaders.Register<const engine::Template>(
        [](AssetFile file) -> std::shared_ptr<const engine::Template> {
            return engine::Template::FromJson(engine::ParseJson(file.bytes, file.name), file.name);
        },
        "template");
}

void RegisterSpriteResolvers(ResolvedAssetProvider& provider, ContentAbstractionSystem* cas) {
    provider.Resolvers().RegisterAssetResolver(ResourceType::Sprite, std::make_unique<EngineSpriteResolver>());
    provider.Resolvers().RegisterAssetResolver(ResourceType::CASSprite, std::make_unique<EngineCASSpriteResolver>(cas));
}

}  // namespace Velmora::Content
