#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeindex>
#include <unordered_map>

#include "engine/base/type_info.h"

namespace Velmora::Content {

// Anything that was made from a content file: a texture, a sprite, a template, a text.
using Asset = std::shared_ptr<void>;
template <class T>
Asset ToAsset(const std::shared_ptr<T>& object) {
    return std::const_pointer_cast<std::remove_const_t<T>>(object);
}

// A file of the game's content, on its way to become an asset.
struct AssetFile {
    std::string name;
    std::string bytes;
};

// A file that is wanted as it stands.
struct TextAsset {
    std::string bytes;
};

// Knows how files become assets. The engine side registers one function for each type, so that the content system
// can load everything without knowing how anything is drawn:
//
//     loaders.Register<Sound>([](AssetFile file) { return Sound::Decode(file.bytes); });
//
// A function may also return a second one. Then the first part may run on a worker thread, and only the second,
// which gives the asset, on the main thread:
//
//     loaders.Register<Texture>([](AssetFile file) {
//         return [image = DecodeImage(file.bytes)] { return Texture::Upload(image); };
//     });
class AssetLoaders {
public:
    using Finish = std::function<Asset()>;

    struct Loader {
        std::string kind;  // what stands behind the names of built-in files of this type
        bool isForWorkers = false;
        std::function<Finish(AssetFile)> begin;
    };

    AssetLoaders() {
        Register<TextAsset>(
            [](AssetFile file) { return std::make_shared<TextAsset>(TextAsset{std::move(file.bytes)}); });
    }

    template <class T, class Function>
    void Register(Function function, std::string kind = {}) {
        Loader& loader = m_loaders[typeid(T)];
        loader.kind = std::move(kind);
        using Result = std::invoke_result_t<Function, AssetFile>;
        loader.isForWorkers = !std::is_convertible_v<Result, std::shared_ptr<T>>;
        loader.begin = [function = std::move(function)](AssetFile file) -> Finish {
            if constexpr (std::is_convertible_v<Result, std::shared_ptr<T>>) {
                return [asset = ToAsset<T>(function(std::move(file)))] { return asset; };
            } else {
                return [finish = function(std::move(file))] { return ToAsset<T>(finish()); };
            }
        };
    }

    // None, with an error in the log, when nobody registered the type.
    const Loader* Find(std::type_index type) const;
    // Makes the asset here and now; none, with an error in the log, when the file is damaged.
    static Asset Load(const Loader& loader, AssetFile file);
    static std::optional<AssetFile> ReadBuiltInFile(const std::string& path, const Loader& loader);

private:
    std::unordered_map<std::type_index, Loader> m_loaders;
};

}  // namespace Velmora::Content
