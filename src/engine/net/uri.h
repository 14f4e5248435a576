#pragma once

#include <string>
#include <string_view>

namespace engine {

// The parts of an absolute address: "https://host:8443/path?query". Path and query stay escaped as they were given.
struct Uri {
    std::string scheme;
    std::string host;
    std::string port;   // empty when the address names none
    std::string path;   // "/" at least
    std::string query;  // with its "?", or empty

    // Throws std::invalid_argument when the text is no absolute address.
    static Uri Parse(std::string_view text);
};

}  // namespace engine
