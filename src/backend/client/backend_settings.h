#pragma once

#include <string>

#include "engine/base/describe.h"

namespace Velmora {

// Where the backend is. The game ships with none and then works offline, without a single request.
struct BackendSettings {
    std::string domain;        // "example.com"
    std::string connectTo;     // "127.0.0.1:8443": leads all requests there, for a backend on this machine
    std::string certificates;  // a file with those to trust, instead of those that the system trusts
    std::string reports;  // "https://example.com/reports": takes what the game tells its makers; none, and it is silent
    DESCRIBE(BackendSettings, (), domain, connectTo, certificates, reports)

    // The environment variable GAME_BACKEND may name another file than the game's own.
    static BackendSettings Load();
    void Apply() const;
};

}  // namespace Velmora
