/*
 * Keeps a list of added folders behind one mutex, and looks there for a shipped file that isn't at
 * its own place. The folders are searched in the order they were added, and the first that has the
 * file wins.
 */
#include "engine/graphics/picture_folders.h"

#include <atomic>
#include <mutex>
#include <vector>

#include "engine/graphics/sprite.h"

namespace engine {

namespace {

std::mutex s_mutex;
std::vector<Path> s_added;
// Remove leaves it alone, so a higher value than before means that folders were added. Being
// atomic, it is read without the lock.
std::atomic<int> s_additions = 0;

}  // namespace

void PictureFolders::Add(const Path& folder) {
    const std::lock_guard lock(s_mutex);
    s_added.push_back(folder);
    ++s_additions;
}

int PictureFolders::CountAdded() { return s_additions; }

void PictureFolders::Remove(const Path& folder) {
    const std::lock_guard lock(s_mutex);
    std::erase(s_added, folder);
}

Path PictureFolders::Find(const Path& shippedFile) {
    const std::lock_guard lock(s_mutex);
    std::error_code error;
    if (s_added.empty() || std::filesystem::exists(shippedFile, error)) return shippedFile;
    // Below a shipped folder "pictures", the file "pictures/ui/a.picture" becomes "ui/a.picture".
    const Path place = shippedFile.lexically_relative(Shipped());
    for (const Path& folder : s_added) {
        if (std::filesystem::exists(folder / place, error)) return folder / place;
    }
    return shippedFile;
}

bool PictureFolders::HasCome(const Sprite& sprite) {
    const Path folder = Path(sprite.name).parent_path();
    if (!sprite.texture || folder.empty()) return true;
    std::error_code error;
    return std::filesystem::exists(Find(Shipped() / folder / (sprite.texture->Name() + ".picture")), error);
}

}  // namespace engine
