#include "backend/transport/responses.h"

#include <algorithm>

namespace Velmora {

namespace {

struct ErrorResponseMessage {
    std::vector<BaseResponseWithErrors::Error> errors;
    DESCRIBE(ErrorResponseMessage, (), errors)
};

}  // namespace

void BaseResponseWithErrors::ConvertToError(const std::string& text) {
    // Other texts simply list nothing.
    Errors = SerialisationUtils::TryDeserialize<ErrorResponseMessage>(text).Data.errors;
}

const std::string* FindLink(const std::vector<GenericLink>& links, std::string_view rel) {
    const auto found = std::find_if(links.begin(), links.end(), [rel](const auto& link) { return link.rel == rel; });
    return found == links.end() ? nullptr : &found->href;
}

}  // namespace Velmora
