/*
 * Reads the index of a folder when one of its names is first asked for, and hands out shared
 * sprites from then on. A name splits at its last slash into folder and picture. FindFolder keeps
 * what it got until Clear, even an empty folder after a failed read. ReleaseUnused goes by the
 * reference counts of the sprites, so the library must hold exactly one reference to each.
 */
#include "engine/graphics/picture_library.h"

#include <algorithm>
#include <unordered_map>
#include <unordered_set>

#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/graphics/picture_folders.h"
#include "engine/graphics/picture_index.h"
#include "engine/graphics/picture_memory.h"

namespace engine {

namespace {

struct Page {
    std::shared_ptr<Texture> texture;
    bool wasUnused = false;  // when somebody last made room
};

struct Folder {
    std::vector<Page> pages;
    OrderedMap<std::string, SpriteRef> sprites;
};

struct Library {
    std::unordered_map<std::string, Folder> folders;
    // By full name, so that asking again neither logs again nor makes another sprite.
    std::unordered_map<std::string, SpriteRef> missing;
    SpriteRef placeholder;
};

// Made at the first call, so the order in which static objects are built doesn't matter.
Library& TheLibrary() {
    static Library library;
    return library;
}

SpriteRef MakeSprite(const std::string& name, const PictureIndex::Picture& picture,
                     const std::shared_ptr<Texture>& page) {
    const Vec2 whole = page->Size();
    const Rect& place = picture.place;
    auto sprite = std::make_shared<Sprite>();
    sprite->name = name;
    sprite->texture = page;
    // The index counts from the top and uv from the bottom, so y is turned over. On a page 100
    // high, a place at 10 with a height of 30 gets 1 - 40 / 100 = 0.6.
    sprite->uv = {place.x / whole.x, 1 - (place.y + place.height) / whole.y, place.width / whole.x,
                  place.height / whole.y};
    const Rect& visible = picture.visible;
    // Turned over in the same way, but in fractions of the place and not of the page.
    sprite->visible = {visible.x / place.width, 1 - (visible.y + visible.height) / place.height,
                       visible.width / place.width, visible.height / place.height};
    sprite->size = picture.size;
    sprite->pivot = picture.pivot;
    if (picture.border.size() == 4)
        sprite->border = {picture.border[0], picture.border[1], picture.border[2], picture.border[3]};
    return sprite;
}

// A file that can't be read gives an empty folder in silence, one that can't be understood gives
// it with a log entry. Its pictures then count as missing.
Folder ReadFolder(const std::string& name) {
    Folder folder;
    const Path path = PictureFolders::Shipped() / (name + ".json");
    const auto text = Files::Read(path);
    if (!text) return folder;
    PictureIndex index;
    try {
        JsonReader(path.string()).Read(index, ParseJson(*text, path.string())).ThrowProblems();
    } catch (const std::exception& exception) {
        Log::Exception("reading a picture folder", exception);
        return folder;
    }
    for (const PictureIndex::Page& page : index.pages) {
        folder.pages.push_back(
            {Texture::FromFile(path.parent_path() / page.file, page.width, page.height, page.cheaperVersions)});
    }
    for (const auto& [picture, record] : index.pictures) {
        // The page number comes from a file and is used to index the pages below, so a picture
        // with a wrong one is left out.
        if (record.page < 0 || record.page >= static_cast<int>(folder.pages.size())) continue;
        folder.sprites[picture] =
            MakeSprite(name + "/" + picture, record, folder.pages[static_cast<std::size_t>(record.page)].texture);
    }
    return folder;
}

Folder& FindFolder(const std::string& name) {
    auto& folders = TheLibrary().folders;
    const auto known = folders.find(name);
    // An unordered_map keeps its elements in place when others are added, so the pointers that
    // FindSprite returns hold until Clear.
    return known != folders.end() ? known->second : folders.emplace(name, ReadFolder(name)).first->second;
}

const SpriteRef* FindSprite(std::string_view name) {
    const std::size_t slash = name.rfind('/');
    if (slash == std::string_view::npos) return nullptr;
    return FindFolder(std::string(name.substr(0, slash))).sprites.Find(name.substr(slash + 1));
}

}  // namespace

SpriteRef PictureLibrary::Find(std::string_view name) {
    if (const SpriteRef* sprite = FindSprite(name)) return *sprite;
    // Makes an empty entry for a new name, which is filled below.
    SpriteRef& missing = TheLibrary().missing[std::string(name)];
    if (!missing) {
        Log::Error("There is no picture \"{}\" below {}", name, PictureFolders::Shipped().string());
        auto stripes = std::make_shared<Sprite>(*Placeholder());
        stripes->name = name;
        missing = stripes;
    }
    return missing;
}

bool PictureLibrary::Exists(std::string_view name) { return FindSprite(name) != nullptr; }

std::vector<std::string> PictureLibrary::List(std::string_view folder) {
    std::vector<std::string> names;
    // The names include the folder, as in "ui/panel", and can be passed to Find as they are.
    for (const auto& [name, sprite] : FindFolder(std::string(folder)).sprites) names.push_back(sprite->name);
    return names;
}

SpriteRef PictureLibrary::Placeholder() {
    SpriteRef& placeholder = TheLibrary().placeholder;
    if (!placeholder)
        placeholder = Sprite::FromTexture(Texture::FromBitmap(Texture::PlaceholderBitmap(), "placeholder"));
    return placeholder;
}

void PictureLibrary::ReleaseUnused() {
    for (auto& [name, folder] : TheLibrary().folders) {
        std::unordered_set<const Texture*> used;
        for (const auto& [picture, sprite] : folder.sprites) {
            // One reference is the library's own; a second means that somebody holds the sprite. A
            // single held sprite keeps the whole page.
            if (sprite.use_count() > 1) used.insert(sprite->texture.get());
        }
        for (Page& page : folder.pages) {
            const bool isUnused = !used.contains(page.texture.get());
            // The exchange stands first so that the mark is renewed in either case. The first call
            // that finds a page unused only marks it, the next one in a row releases it, and use
            // in between takes the mark away.
            if (std::exchange(page.wasUnused, isUnused) && isUnused) page.texture->Release();
        }
    }
}

PictureMemory PictureMemory::Measure(bool haveCheaperVersions) {
    PictureMemory memory;
    for (const auto& [name, folder] : TheLibrary().folders) {
        for (const auto& [texture, wasUnused] : folder.pages) {
            if (!texture->IsLoaded() || (texture->CheapestDetail() > 0) != haveCheaperVersions) continue;
            ++memory.textures;
            memory.bytes += texture->Bytes();
            // Four bytes for each pixel, multiplied in 64 bits from the start so that large pages
            // don't overflow an int.
            memory.bytesAtBest += std::int64_t{4} * texture->Width() * texture->Height();
        }
    }
    return memory;
}

// Sprites held elsewhere live on through their own references. Folders are read again when next
// asked for.
void PictureLibrary::Clear() { TheLibrary() = {}; }

void JsonConverter<SpriteRef>::Read(SpriteRef& value, const JsonValue& json, JsonReader& reader) {
    if (json.is_null()) {
        value.reset();
    } else if (!json.is_string()) {
        reader.Expected("the name of a picture, such as \"ui/panel\"", json);
    } else {
        const std::string& name = json.get_ref<const std::string&>();
        value = name.empty() ? nullptr : PictureLibrary::Find(name);
    }
}

void JsonConverter<SpriteRef>::Write(const SpriteRef& value, JsonValue& json, JsonWriter&) {
    // No sprite becomes an empty text, which Read turns back into none.
    json = value ? value->name : std::string();
}

}  // namespace engine
