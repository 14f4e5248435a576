#pragma once

#include <unistd.h>

#include "../backend/fake_players.h"
#include "engine/base/files.h"

namespace Velmora {

// A backend in memory that the whole game speaks with, however often it is started.
struct KnownPlayers {
    KnownPlayers() {
        // Requests never get as far as this address.
        engine::Files::Write(settings, R"({"domain": "example.test", "connectTo": "127.0.0.1:1"})");
        setenv("GAME_BACKEND", settings.c_str(), 1);
        HttpRequestService::SetProvider(backend);
        backend->answer = [this](const HttpRequestTemplate& request) { return Ask(players, request); };
    }
    ~KnownPlayers() {
        HttpRequestService::SetProvider(nullptr);
        engine::Web::TakeDetour({});
        Routes::SetBaseEnvironment("");
        unsetenv("GAME_BACKEND");
        std::filesystem::remove(settings);
    }

    const engine::Path settings =
        std::filesystem::temp_directory_path() / ("known_" + std::to_string(::getpid()) + ".json");
    const std::shared_ptr<FakeBackend> backend = std::make_shared<FakeBackend>();
    StubPlayers players{(Routes::SetBaseEnvironment("example.test"), Routes::HttpDomain())};
};

}  // namespace Velmora
