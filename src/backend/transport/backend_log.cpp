#include "backend/transport/backend_log.h"

#include <regex>

#include "core/log/debug_manager.h"

namespace Velmora {

IDebug& BackendLog() {
    static const std::shared_ptr<IDebug> log = DebugManager::GetDebug("Velmora.GameManager.GameManagerService");
    return *log;
}

std::string WithoutSecrets(const std::string& text) {
    static const std::regex members(R"re(("[^"]*(?:token|secret|password)[^"]*"\s*:\s*)"(?:[^"\\]|\\.)*")re",
                                    std::regex::icase | std::regex::optimize);
    static const std::regex headers(R"re((authorization\s*: ).*)re", std::regex::icase | std::regex::optimize);
    static const std::regex queries(R"re(([?&][^=&\s]*(?:token|secret)[^=&\s]*=)[^&\s]*)re",
                                    std::regex::icase | std::regex::optimize);
    std::string safe = std::regex_replace(text, members, "$1\"(kept back)\"");
    safe = std::regex_replace(safe, headers, "$1(kept back)");
    return std::regex_replace(safe, queries, "$1(kept back)");
}

}  // namespace Velmora
