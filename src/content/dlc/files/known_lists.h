#pragma once

#include <set>
#include <string>
#include <vector>

#include "content/dlc/files/dlc_manifest.h"
#include "content/packs/request_utils.h"

namespace Velmora {

// The lists of the game's own files that a start may follow, and the answer to which of them this device can start with
// now: the newest one whose core packs are all here. Core packs are those that ship with the game, so that its own list
// can always be followed; they change over together, since the levels of one version don't fit the list of another.
// What comes later may be older than the rest until its successor is here. For workers.
class KnownLists {
public:
    // A game whose package holds everything has none.
    static bool DoesAnyShip();
    // What this device knows, for this version of the content.
    static KnownLists Read(std::string version);

    const GameContentManifest& Shipped() const { return m_shipped; }
    // The backend has sent it just now.
    void Learn(GameContentManifest newest);

    // Names a successor for every pack that ships with the game or comes later. Only events may be over.
    bool IsWhole(const GameContentManifest& list) const;
    // Also made for this version, and later than the one that ships.
    bool IsOfUse(const GameContentManifest& list) const;

    // The files to go on with, and those that the device should have before it changes over. Remembers the former.
    GameContentManifest Choose();

private:
    // A pack that ships with the game, as something to ask other lists for.
    struct Need {
        std::vector<Content::ContentRequest> requests;
        bool isCore = false;  // its archive is in the package
    };
    using Files = std::vector<DLCFileManifest>;

    void LearnNeeds();
    bool IsInPackage(const DLCFileManifest& file) const;
    bool IsCore(const DLCFileManifest& file) const;
    bool IsReady(const DLCFileManifest& file) const {
        return m_installed.contains(file.source_url) || IsInPackage(file);
    }
    void LookWhatIsInstalled();
    const GameContentManifest& FindStartable() const;
    // The file of the same pack that the device has instead.
    const DLCFileManifest* FindOlder(const DLCFileManifest& file) const;

    std::string m_version;
    GameContentManifest m_shipped, m_inUse, m_newest;
    std::vector<std::string> m_archives;  // those in the package, in order
    std::vector<Need> m_needs;
    std::set<std::string> m_installed;  // their addresses
};

}  // namespace Velmora
