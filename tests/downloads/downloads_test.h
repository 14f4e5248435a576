/*
 * Lets tests run the download service against a local web server, with a simulated phone as the
 * device. A test describes files with Entry, hands them to a Game through Load and then waits with
 * Reach, which keeps the service updating until a state is reached or time runs out. Several games
 * can be started on one device, which keeps its files between them.
 */
#pragma once

#include "backend/device_test.h"
#include "content/dlc/files/dlc_service.h"
#include "content/packs/hash_utils.h"
#include "support/make_zip.h"
#include "support/web_server.h"

namespace Velmora {

using State = DLCFile::FSMState;
using Type = DLCFileManifest::Type;

// A device that downloads from a real web server.
class Downloads : public DeviceTest {
protected:
    // Runs before the members are destroyed, so web requests stop while the server still exists.
    ~Downloads() override { engine::Web::Stop(); }

    // What a start of the game brings up.
    struct Game {
        explicit Game(Device& device, bool useChecksum = false)
            : offers(device.root, device.connectivity, device.time), files(device.root, offers, useChecksum) {
            files.SetDownloadSlots(4);
            files.OnDLCFileStateChange.Add(this, [this](const DLCFile& file) {
                states.push_back(file.State());
                // Downloads begin by themselves as soon as a file is ready. A test that wants to
                // set priorities itself turns isEager off.
                if (file.State() == State::ReadyToDownload && isEager) files.SetDLCFileDownloadPriority(file.Id(), 1);
            });
        }
        // Ends running work while the services below still exist.
        ~Game() { engine::Frame::EndAll(); }
        // Has to stay above files, which is built with it.
        ContentEngineService offers;
        DLCService files;
        std::vector<State> states;
        bool isEager = true;
    };
    DLCFileManifest Entry(const std::string& name, Type type = Type::Asset, std::string checksum = "") {
        // The file must already lie in the web folder, unless a checksum is passed in.
        if (checksum.empty()) checksum = Content::HashUtils::GetMD5HashStringForFileAtPath(web / name);
        return {name, server.Url(name), checksum, 1, type};
    }
    void Load(Game& game, std::vector<DLCFileManifest> files, ManifestType type = ManifestType::GameContent) {
        Finish(game.files.LoadDLCManifest({type, std::move(files)}));
    }
    // Lets the game run; the web lives in real time.
    template <class IsDone>
    void RunUntil(Game& game, IsDone isDone) {
        // Running out of time is no failure in itself, so the caller has to check the result.
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
        while (!isDone() && std::chrono::steady_clock::now() < end) {
            game.files.Update();
            Step();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    }
    State Reach(Game& game, const std::string& id, State wanted) {
        RunUntil(game, [&] { return game.files.GetDLCFileState(id) == wanted; });
        // Returns the state actually reached, so a failed comparison shows where the file got
        // stuck.
        return game.files.GetDLCFileState(id);
    }
    std::string Content(Game& game, const std::string& id, const std::string& inner = "") {
        const engine::Path path = game.files.GetDLCFileInstallationPath(id);
        return engine::Files::Read(inner.empty() ? path : path / inner).value_or("nothing");
    }
    std::vector<std::string> FilesOnDevice(const std::string& kind = "DLC") {
        std::vector<std::string> names;
        for (const engine::Path& path : engine::Files::ListBelow(phone->folder / kind))
            names.push_back(path.lexically_relative(phone->folder / kind));
        // Only the entry of exactly this name directly in the folder is left out.
        std::erase(names, ".sources");
        return names;
    }

    engine::LogCapture log;
    const engine::Path web = folder / "web";
    // Files below slow/ arrive at a limited rate, which leaves time to act during a download.
    WebServer server{web, "location /slow/ { limit_rate 20k; } location /login/ { default_type text/html; }"};
    const std::unique_ptr<Device> phone = Start("phone");
};

}  // namespace Velmora
