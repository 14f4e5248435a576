#pragma once

#include "engine/base/files.h"

namespace engine {

struct Sprite;

// Where the files of pictures lie: most ship with the game, others come while it is played. Callable from any thread.
class PictureFolders {
public:
    static Path Shipped() { return Folders::Content() / "pictures"; }
    static void Add(const Path& folder);
    static void Remove(const Path& folder);
    // How many have been added so far. Once there are more, what could not be found may have come.
    static int CountAdded();

    // The file itself, or the one of its name in a folder that was added.
    static Path Find(const Path& shippedFile);
    // Whether the picture's file is on this device. One that was made otherwise needs none.
    static bool HasCome(const Sprite& sprite);
};

}  // namespace engine
