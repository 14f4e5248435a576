/*
 * Builds the chain of services for a client that is told there is no network. The members are made
 * in the order of their declaration, and later ones take references to earlier ones, so that order
 * is part of how it works. Reordering them would hand out objects that don't exist yet.
 */
#pragma once

#include "backend/client/game_manager_service.h"
#include "backend/time/time_service.h"
#include "backend/transport/connectivity_service.h"
#include "content/dlc/catalog/content_engine_service.h"
#include "core/persistence/player_state/player_state_record.h"
#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/base/preferences.h"
#include "services/consent/consent_records.h"

namespace Velmora {

// What downloads and live events stand on, on a device without a net; for benchmarks.
struct OfflineClient {
    // The comma sets the engine's folders first and then yields home. As folder is the first
    // member, this happens before preferences and the services are built.
    explicit OfflineClient(const engine::Path& home)
        : folder((engine::Folders::Set("assets", home, home / "cache"), home)) {
        engine::Log::SetPrintedLevel(engine::LogLevel::Error);
    }

    // The getters return references, so the values are kept as members here. One text, "1",
    // answers for game code, language, version and scale alike.
    struct Config : IGMConfigProvider {
        const std::string& GameCode() const override { return text; }
        const std::string& DefaultLanguage() const override { return text; }
        const std::vector<std::string>& FallbackLanguages() const override { return none; }
        VendorType Vendor() const override { return VendorType::Android; }
        const std::string& ClientVersion() const override { return text; }
        const std::string& Scale() const override { return text; }
        const std::string text = "1";
        const std::vector<std::string> none;
    };

    const engine::Path folder;
    Config config;
    ConnectivityService connectivity{[] { return engine::NetworkReachability::NotReachable; }};
    TimeService time{connectivity, "kz"};
    engine::Preferences preferences{folder / "preferences.json"};
    ConsentRecords consents{preferences};
    GameManagerService root{config, connectivity, time, {std::make_shared<PlayerStateRecord>(), &consents}};
    ContentEngineService offers{root, connectivity, time};
};

}  // namespace Velmora
