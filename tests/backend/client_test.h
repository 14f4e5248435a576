/*
 * Provides the base fixture for tests of the backend's client: temporary folders, a configuration,
 * a switchable network, and the connectivity, time and consent objects that a client is built
 * from. Members are built in the order in which they are declared and destroyed in reverse, so the
 * folders exist before anything opens a file and are removed after the objects that used them.
 * Tests change the network or the configuration, let the client work, and read what reached the
 * fake backend as short lines of text.
 */
#pragma once

#include <gmock/gmock.h>
#include <unistd.h>

#include "backend/client/game_manager_service.h"
#include "backend/time/time_service.h"
#include "backend/transport/connectivity_service.h"
#include "core/persistence/player_state/player_state_record.h"
#include "engine/base/files.h"
#include "engine/base/log.h"
#include "fake_backend.h"
#include "services/consent/consent_records.h"

namespace Velmora {

// All that the backend's client stands on, with folders of its own. Requests go to the fake.
class ClientTest : public BackendTest {
protected:
    struct Config : IGMConfigProvider {
        const std::string& GameCode() const override { return code; }
        const std::string& DefaultLanguage() const override { return language; }
        const std::vector<std::string>& FallbackLanguages() const override { return languages; }
        VendorType Vendor() const override { return VendorType::Windows; }
        const std::string& ClientVersion() const override { return version; }
        const std::string& Scale() const override { return scale; }
        // The getters return references, so these must live as long as the client that was given
        // the configuration. A test may change them.
        std::string code = "kz", language = "en", version = "1.2.3", scale = "x1";
        std::vector<std::string> languages;
    };
    // Stands before everything that stores something.
    struct Folder {
        Folder() {
            engine::Log::SetPrintedLevel(engine::LogLevel::Warning);
            std::filesystem::remove_all(path);
            engine::Folders::Set("assets", path / "persistent", path / "cache");
            Routes::SetBaseEnvironment("example.test");
        }
        ~Folder() {
            Routes::SetBaseEnvironment("");
            // Closed before the folder is deleted, so that no write can follow the deletion.
            engine::PlayerFiles::Close();
            std::filesystem::remove_all(path);
        }
        // The process id keeps test programs that run side by side out of each other's files.
        const engine::Path path =
            std::filesystem::temp_directory_path() / ("backend_test_" + std::to_string(::getpid()));
    };

    // "GET /clans/a?size=2" of each request so far; forgets them.
    std::vector<std::string> Requests() {
        std::vector<std::string> lines;
        // The exchange leaves an empty list behind, so the next call reports just what was sent
        // after this one.
        for (const auto& sent : std::exchange(backend->requests, {})) {
            const auto uri = engine::Uri::Parse(sent.request.Url);
            lines.push_back(sent.request.Method + " " + uri.path + uri.query);
        }
        return lines;
    }

    // As on a device that never had the game.
    void ForgetFiles() const {
        // Writes that are still due are carried out first; otherwise they could bring files back
        // after the deletion.
        engine::PlayerFiles::WriteDue();
        std::filesystem::remove_all(folder);
    }

    const Folder ownFolder;
    const engine::Path& folder = ownFolder.path;
    // The lambda given to the connectivity service reads this on each call, so a test can cut the
    // network by assigning to it.
    engine::NetworkReachability network = engine::NetworkReachability::ReachableViaLocalAreaNetwork;
    Config config;
    engine::Preferences rootPreferences{folder / "root.json"};
    ConsentRecords rootConsents{rootPreferences};
    ConnectivityService connectivity{[this] { return network; }};
    TimeService time{connectivity, "kz"};
    // Holds a pointer to the consents above and must therefore be declared after them.
    const GameManagerService::Records records{std::make_shared<PlayerStateRecord>(), &rootConsents};
};

}  // namespace Velmora
