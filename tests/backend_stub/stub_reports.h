#pragma once

#include <functional>
#include <set>
#include <string>
#include <vector>

#include "stub_players.h"

namespace Velmora {

// Takes what the game tells its makers, and shows it, so that a developer can watch a level's story.
class StubReports {
public:
    static constexpr const char* k_path = "/reports";

    using Show = std::function<void(const std::string&)>;
    // A batch that comes again, since the answer was lost, counts once.
    StubAnswer Take(const StubRequest& request, const Show& show);
    const std::vector<engine::JsonValue>& All() const { return m_reports; }

private:
    std::set<std::string> m_batches;
    std::vector<engine::JsonValue> m_reports;
};

}  // namespace Velmora
