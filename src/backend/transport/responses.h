#pragma once

#include <any>
#include <memory>
#include <string>
#include <vector>

#include "backend/transport/wire_record.h"
#include "core/persistence/json/json.h"
#include "engine/net/web_request.h"

namespace Velmora {

// How a call to the backend ended. Services answer with records that derive from this one, and never with exceptions.
struct BaseResponse {
    virtual ~BaseResponse() = default;
    // For answers that say more about their errors than a text.
    virtual void ConvertToError(const std::string&) {}

    bool WasError = false;
    int StatusCode = 0;  // 0 when there was no answer
    std::string ResponseContentType, ErrorMessage;
    engine::Headers Headers;
    DESCRIBE(BaseResponse, ())
};

template <class T>
T BuildErrorResponse(int statusCode, const std::string& error) {
    T response;
    response.WasError = true;
    response.StatusCode = statusCode;
    response.ErrorMessage = error;
    response.ConvertToError(error);
    return response;
}

// Lists what the backend found wrong.
struct BaseResponseWithErrors : BaseResponse {
    struct Error {
        int clientCode = 0;
        std::string detail;
        int status = 0;
        DESCRIBE(Error, (), clientCode, detail, status)
    };
    void ConvertToError(const std::string& text) override;
    const Error* GetFirstError() const { return Errors.empty() ? nullptr : &Errors.front(); }

    std::vector<Error> Errors;
    DESCRIBE(BaseResponseWithErrors, (BaseResponse))
};

// Where the backend keeps something that belongs to its answer.
struct GenericLink {
    static constexpr WireRules k_wire{.required = "*"};

    std::string rel, href;
    std::string ToString() const { return rel + ": " + href; }
    DESCRIBE(GenericLink, (), rel, href)
};
// The address of the first link with this name; none when there is no such link.
const std::string* FindLink(const std::vector<GenericLink>& links, std::string_view rel);

// What remains of an answer once its model is filed: its links, and the model for whoever asked.
struct ResponseLinks : BaseResponse {
    // None when the answer was an error or of another kind.
    template <class T>
    std::shared_ptr<const T> Model() const {
        const auto* model = std::any_cast<std::shared_ptr<T>>(&filed);
        return model ? *model : nullptr;
    }

    std::vector<GenericLink> links;
    std::any filed;
    DESCRIBE(ResponseLinks, (BaseResponse), links)
};

// Data, with the end of the call that brought it; empty when that was an error.
template <class T>
struct DataResponse : BaseResponse {
    DataResponse() = default;
    DataResponse(T data, const BaseResponse& parent)
        : BaseResponse(parent), Data(parent.WasError ? T{} : std::move(data)) {}

    T Data{};
};

// A text or value that may not be what was expected: the data, or what was wrong with it.
template <class T>
struct DeserialisationResult {
    T Data{};
    std::string Exception;
    bool HasException() const { return !Exception.empty(); }
};
class SerialisationUtils {
public:
    template <class T, class Source>
    static DeserialisationResult<T> TryDeserialize(const Source& source) {
        try {
            return {Json::Deserialize<T>(source, "the backend's answer"), ""};
        } catch (const engine::DataError& error) { return {T{}, error.what()}; }
    }
};

}  // namespace Velmora
