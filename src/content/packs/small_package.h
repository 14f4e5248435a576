#pragma once

#include <string>

#include "content/packs/pack_plan.h"
#include "engine/base/files.h"

namespace Velmora::Content {

// Takes the whole game apart: into a small package, which begins with what the plan of the packs leaves in it, and the
// archives of all packs, from which the players' games fetch the rest.
class SmallPackage {
public:
    // The game's data as it was built, and a folder that gets "data" for the package, "files" for the web server, and
    // "files.json" with the list for the backend.
    SmallPackage(engine::Path game, engine::Path target) : m_game(std::move(game)), m_target(std::move(target)) {}

    // `address` is where the files will be found: "https://example.test/files". Throws when something can't be read or
    // written.
    void Make(const std::string& address) const;

private:
    // What hasn't changed stays where it is.
    void Link(const engine::Path& file, const engine::Path& place) const;
    std::string NameContent() const;
    // A folder that makes a pack of nothing but pictures one that the game knows.
    engine::Path DescribePictures(const PackPlan::Pack& pack) const;

    engine::Path m_game, m_target;
};

}  // namespace Velmora::Content
