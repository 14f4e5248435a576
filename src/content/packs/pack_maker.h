#pragma once

#include <functional>
#include <string>

#include "engine/base/files.h"

namespace Velmora::Content {

// Makes a pack out of a folder of content: texts and records become data files, everything else goes into one asset
// bundle for each folder at the top. What has not changed is not written again.
class PackMaker {
public:
    // Which files of the source go into the pack, by their paths below it; without one all do.
    using Filter = std::function<bool(const std::string& path)>;

    PackMaker(engine::Path source, engine::Path target, std::string packName, Filter takes = {})
        : m_source(std::move(source)),
          m_target(std::move(target)),
          m_packName(std::move(packName)),
          m_takes(std::move(takes)) {}
    // False, with an error in the log, when something could not be written.
    bool Make() const;

private:
    engine::Path m_source, m_target;
    std::string m_packName;
    Filter m_takes;
};

}  // namespace Velmora::Content
