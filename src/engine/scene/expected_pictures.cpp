/*
 * Finds the pictures that a template or scene names in its data and asks for them ahead of their
 * use. Collector walks the JSON and the templates it extends, and gathers the names in a set, so
 * each is asked for once. ExpectPicturesOf does the reading and walking on a worker, then passes
 * the names to ExpectPictures; callers that hold the returned sprites can poll AreRead.
 */
#include "engine/scene/expected_pictures.h"

#include <algorithm>
#include <cctype>

#include "engine/base/resources.h"
#include "engine/base/task.h"
#include "engine/graphics/picture_library.h"

namespace engine {

namespace {

class Collector {
public:
    void Add(const JsonValue& json) {
        if (json.is_string()) return AddName(json.get_ref<const std::string&>());
        if (!json.is_structured()) return;  // a number would list itself for ever
        for (const auto& [key, value] : json.items()) {
            // Only a string under "extends" is followed as a template; any other value is searched
            // like the rest.
            if (key == "extends" && value.is_string()) AddBase(value.get_ref<const std::string&>());
            else Add(value);
        }
    }
    std::set<std::string> names;

private:
    void AddName(const std::string& text) {
        // Templates and other resources begin with a capital.
        const bool isPicture = text.find('/') != std::string::npos && std::islower(static_cast<unsigned char>(text[0]));
        if (isPicture) names.insert(text);
    }
    void AddBase(const std::string& path) {
        // Noting the path before reading it ends circles: if A extends B and B extends A, the
        // second visit to either stops here.
        if (!m_bases.insert(path).second) return;
        if (const auto base = Resources::Json(path, "template")) Add(*base);
    }
    std::set<std::string> m_bases;
};

Task<> ReadPicturesOf(std::string path) {
    const auto reading = OnWorker([path] {
        auto json = Resources::Json(path, "template");
        // The path may name either kind, so a scene is tried when there is no template.
        if (!json) json = Resources::Json(path, "scene");
        return json ? PictureNamesIn(*json) : std::set<std::string>{};
    });
    ExpectPictures(co_await reading);
}

}  // namespace

std::set<std::string> PictureNamesIn(const JsonValue& json) {
    Collector collector;
    collector.Add(json);
    // A member isn't moved out by a plain return; without std::move the set would be copied.
    return std::move(collector.names);
}

void ExpectPicture(const SpriteRef& sprite) {
    sprite->texture->SetDetail(0);
    sprite->texture->Expect();
}

std::vector<SpriteRef> ExpectPictures(const std::set<std::string>& names) {
    std::vector<SpriteRef> pictures;
    for (const std::string& name : names) {
        if (!PictureLibrary::Exists(name)) continue;
        pictures.push_back(PictureLibrary::Find(name));
        ExpectPicture(pictures.back());
    }
    return pictures;
}

bool AreRead(const std::vector<SpriteRef>& pictures) {
    // An empty list counts as read.
    return std::ranges::none_of(pictures, [](const SpriteRef& sprite) { return sprite->texture->IsBeingRead(); });
}

// The path is copied into a string, because the task can outlive the view's characters. Nobody
// waits for the result.
void ExpectPicturesOf(std::string_view path) { ReadPicturesOf(std::string(path)).Forget(); }

}  // namespace engine
