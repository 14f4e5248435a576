#pragma once

#include <exception>
#include <stdexcept>
#include <string>

namespace Velmora {

// A request failed for good; the cause is kept.
class GMAPIException : public std::runtime_error {
public:
    GMAPIException(const std::string& message, std::exception_ptr inner, std::string domain, std::string path,
                   int statusCode)
        : std::runtime_error(message),
          Inner(std::move(inner)),
          Domain(std::move(domain)),
          Path(std::move(path)),
          StatusCode(statusCode) {}

    const std::exception_ptr Inner;
    const std::string Domain, Path;
    const int StatusCode;
};

// Nobody registered the route.
class GMMissingURLException : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

class GMVersionConflictException : public std::runtime_error {
public:
    GMVersionConflictException()
        : std::runtime_error("API rejected a patch as the client presented an old version (update first)") {}
};

// A request can't be signed; sending it again wouldn't help.
class MiddlewareException : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

}  // namespace Velmora
