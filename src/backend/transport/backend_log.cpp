#include "backend/transport/backend_log.h"

#include <algorithm>
#include <array>
#include <cctype>
#include <string_view>

#include "core/log/debug_manager.h"

namespace Velmora {

namespace {

using Place = std::string_view::size_type;
constexpr Place k_none = std::string_view::npos;
struct Span {
    Place begin = 0, end = 0;
};

bool IsPartOfName(char letter) {
    return std::isalnum(static_cast<unsigned char>(letter)) || letter == '-' || letter == '_';
}

// Whether the word before the sign at this place is what secrets are called by.
bool NamesSecret(std::string_view text, Place sign) {
    const Place last = text.substr(0, sign).find_last_not_of(" \t\"\\");
    if (last == k_none) return false;
    Place first = last + 1;
    while (first > 0 && IsPartOfName(text[first - 1])) --first;
    std::string name(text.substr(first, last + 1 - first));
    std::ranges::transform(name, name.begin(), [](unsigned char letter) { return std::tolower(letter); });
    // The last one is who the player is at a social network.
    return std::ranges::any_of(std::array{"token", "secret", "password", "authorization", "user-id"},
                               [&name](const char* word) { return name.find(word) != k_none; });
}

// What stands behind the sign: in an address, a member's text in JSON, or the rest of a header's line. The end may be
// missing, since half an answer is logged, too.
Span ValueBehind(std::string_view text, Place sign) {
    const auto until = [text](Place begin, const char* ends) {
        return Span{begin, std::min(text.find_first_of(ends, begin), text.size())};
    };
    if (text[sign] == '=') return until(sign + 1, "& \t\r\n\"");
    Place begin = text.find_first_not_of(" \t\r\n", sign + 1);
    if (begin == k_none) return {};
    if (text.substr(begin).starts_with("\\\"")) return until(begin + 2, "\\\"");  // JSON within a text
    if (text[begin] == '"') {
        Place end = ++begin;
        while (end < text.size() && text[end] != '"') end += text[end] == '\\' ? 2 : 1;
        return {begin, std::min(end, text.size())};
    }
    const bool isMember = text[text.substr(0, sign).find_last_not_of(" \t")] == '"';
    return isMember ? Span{} : until(begin, "\r\n");
}

}  // namespace

IDebug& BackendLog() {
    static const std::shared_ptr<IDebug> log = DebugManager::GetDebug("Velmora.GameManager.GameManagerService");
    return *log;
}

// Goes through the text once: it may be a whole save, or a long page that came instead of an answer.
std::string WithoutSecrets(const std::string& text) {
    std::string safe;
    Place copied = 0;
    for (Place sign = text.find_first_of(":="); sign != k_none; sign = text.find_first_of(":=", sign + 1)) {
        if (sign < copied || !NamesSecret(text, sign)) continue;
        const Span value = ValueBehind(text, sign);
        if (value.begin == value.end) continue;
        safe.append(text, copied, value.begin - copied).append("(kept back)");
        copied = value.end;
    }
    return safe.append(text, copied);
}

}  // namespace Velmora
