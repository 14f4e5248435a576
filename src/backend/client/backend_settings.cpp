/*
 * Reads where the backend is and hands it to the routes and the web layer. Load only returns
 * values; they take effect when Apply is called.
 */
#include "backend/client/backend_settings.h"

#include <cstdlib>

#include "backend/transport/routes.h"
#include "engine/base/resources.h"
#include "engine/net/web_request.h"

namespace Velmora {

BackendSettings BackendSettings::Load() {
    const char* path = std::getenv("GAME_BACKEND");
    if (!path) return *engine::Resources::Record<BackendSettings>("Settings/Backend");
    BackendSettings settings;
    const auto text = engine::Files::Read(path);
    if (!text) {
        engine::Log::Error("{}: can't be read; the game stays offline", path);
        return settings;
    }
    // When the text can't be parsed, the settings go back as they stand, with empty strings for
    // what wasn't read.
    try {
        engine::JsonReader reader(path);
        reader.RefuseUnknownMembers().Read(settings, engine::ParseJson(*text, path)).LogProblems();
    } catch (const engine::DataError& error) { engine::Log::Error("{}", error.what()); }
    return settings;
}

void BackendSettings::Apply() const {
    Routes::SetBaseEnvironment(domain);
    engine::Web::TakeDetour({connectTo, certificates});
}

}  // namespace Velmora
