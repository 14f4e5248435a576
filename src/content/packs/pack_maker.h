#pragma once

#include <string>

#include "engine/base/files.h"

namespace Velmora::Content {

// Makes a pack out of a folder of content: texts and records become data files, everything else goes into one asset
// bundle for each folder at the top. What has not changed is not written again.
class PackMaker {
public:
    PackMaker(engine::Path source, engine::Path target, std::string packName)
        : m_source(std::move(source)), m_target(std::move(target)), m_packName(std::move(packName)) {}
    // False, with an error in the log, when something could not be written.
    bool Make() const;

private:
    engine::Path m_source, m_target;
    std::string m_packName;
};

}  // namespace Velmora::Content
