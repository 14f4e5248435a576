/*
 * Keeps a list of the picture files that were drawn during a start, and asks for their textures
 * early in the next one. Expect reads the old list and begins a new watch, Note collects files
 * while the watch is on, and EndSoon sets the moment at which Update hands the list to a worker
 * for writing. Forget ends the watch without writing. All of them share the single Watch.
 */
#include "engine/app/start_pictures.h"

#include <unordered_set>

#include "engine/base/frame_time.h"
#include "engine/base/json_mapping.h"
#include "engine/base/worker_pool.h"
#include "engine/graphics/picture_folders.h"
#include "engine/graphics/picture_library.h"

namespace engine {

namespace {

constexpr double k_secondsAfterStart = 2;

struct Watch {
    bool isOn = false;
    double end = 0;                   // 0: not known yet
    std::vector<SpriteRef> expected;  // held, or the next scene would make room for its own
    std::unordered_set<const Texture*> seen;
    std::vector<std::string> files;
};

Watch& TheWatch() {
    static Watch watch;
    return watch;
}

Path ListFile() { return Folders::Cache() / "StartPictures.json"; }

std::vector<std::string> LastStart() {
    const auto text = Files::Read(ListFile());
    if (!text) return {};
    try {
        return FromJson<std::vector<std::string>>(ParseJson(*text, ListFile().string()), ListFile().string());
    } catch (const DataError&) {
        return {};  // this start makes it anew
    }
}

// "world/sun.picture" holds one picture of the folder "world", and "icons.picture" many of "icons".
void ExpectFile(const Path& file) {
    // For "world/sun.picture" the page is "sun" and the folder "world"; for "icons.picture" both
    // are "icons".
    const std::string page = file.stem().string();
    const std::string folder = file.has_parent_path() ? file.parent_path().string() : page;
    for (const std::string& name : PictureLibrary::List(folder)) {
        const SpriteRef sprite = PictureLibrary::Find(name);
        if (sprite->texture->Name() != page) continue;
        sprite->texture->Expect();
        // One sprite is enough, because holding it also holds the texture of the whole page.
        return TheWatch().expected.push_back(sprite);
    }
}

}  // namespace

void StartPictures::Expect() {
    TheWatch() = {.isOn = true};
    for (const std::string& file : LastStart()) ExpectFile(file);
}

void StartPictures::Note(const Texture& texture, const Path& file) {
    Watch& watch = TheWatch();
    // insert tells whether the texture is new, so each is listed once however often it is drawn.
    // The path is stored relative to the shipped folder, which is the form that ExpectFile takes
    // apart.
    if (watch.isOn && watch.seen.insert(&texture).second)
        watch.files.push_back(file.lexically_relative(PictureFolders::Shipped()).string());
}

void StartPictures::EndSoon() { TheWatch().end = Time::RealNow() + k_secondsAfterStart; }

void StartPictures::Update() {
    Watch& watch = TheWatch();
    if (!watch.isOn || watch.end == 0 || Time::RealNow() < watch.end) return;
    WorkerPool::Run(
        [file = ListFile(), files = std::move(watch.files)] { Files::Write(file, FormatJson(ToJson(files), true)); });
    // The fresh Watch switches Note off and lets go of the expected sprites.
    watch = {};
}

void StartPictures::Forget() { TheWatch() = {}; }

}  // namespace engine
