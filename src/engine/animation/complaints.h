#pragma once

#include <set>
#include <string>

#include "engine/base/log.h"

namespace engine {

// What is wrong with a shared piece of content. Many objects stumble over the same fault, so each is logged once.
class Complaints {
public:
    void Tell(const std::string& source, const std::string& problem) {
        if (m_told.insert(problem).second) Log::Warning("{}: {}", source, problem);
    }

private:
    std::set<std::string> m_told;
};

}  // namespace engine
