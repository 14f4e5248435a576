#include "ui/text/text_input_utils.h"

#include <string_view>

namespace Velmora::UI {

namespace {

constexpr std::string_view k_start = "<noparse>";
constexpr std::string_view k_end = "</noparse>";

bool RemoveFirst(std::string& text, std::string_view part) {
    const std::size_t at = text.find(part);
    if (at == std::string::npos) return false;
    text.erase(at, part.size());
    return true;
}

}  // namespace

std::string TextInputUtils::WrapInNoRichText(const std::string& text) {
    // A typed tag would end the wrapping early. Removing one may join another from what was around it.
    std::string contents = text;
    while (RemoveFirst(contents, k_start) || RemoveFirst(contents, k_end)) {}
    return std::string(k_start) + contents + std::string(k_end);
}

std::string TextInputUtils::UnWrapNoRichText(const std::string& text) {
    if (!text.starts_with(k_start) || !text.ends_with(k_end) || text.size() < k_start.size() + k_end.size())
        return text;
    return text.substr(k_start.size(), text.size() - k_start.size() - k_end.size());
}

}  // namespace Velmora::UI
