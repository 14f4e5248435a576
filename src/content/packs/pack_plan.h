#pragma once

#include <string>
#include <vector>

#include "engine/base/files.h"
#include "engine/base/json_mapping.h"

namespace Velmora::Content {

// Says which packs the game's content comes in, and which pictures belong to each: "assets/packs.json".
class PackPlan {
public:
    struct Pack {
        std::string name;  // as features ask for it: "MATCH_BG_EP2"
        // Patterns such as "MATCH/BG/*", for files of the content and of the made pictures. Several packs may bring
        // the same picture.
        std::vector<std::string> content, pictures;
        bool comesLater = false;  // a small package begins without it

        // As its folder is called: "V1_ALL_ANY_UNI_MATCH_BG_EP2".
        std::string FullName() const;
        bool HasPicture(const std::string& file) const;
        DESCRIBE(Pack, (), name, content, pictures, comesLater)
    };

    // Throws engine::DataError, which tells what is wrong with it.
    explicit PackPlan(const engine::Path& file);

    const std::vector<Pack>& Packs() const { return m_packs; }
    // The first that names the file. The last one takes what nobody names.
    const Pack& PackOf(const std::string& contentFile) const;
    // Not so those with nothing but pictures. The whole game has its pictures outside, and no such packs.
    bool HasContent(const Pack& pack) const { return !pack.content.empty() || &pack == &m_packs.back(); }
    // Whether the small package can do without it.
    bool ComesLater(const std::string& picture) const;

private:
    std::vector<Pack> m_packs;
};

}  // namespace Velmora::Content
