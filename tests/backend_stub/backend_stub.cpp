// A backend to try a client against: it writes down how to reach it, and takes faults from the terminal.
//
//     backend_stub /tmp/stub 8443
//     GAME_BACKEND=/tmp/stub/backend.json ./play
//
// With the built game's data it also makes a small package, which fetches the rest from here while it is played, so
// many kilobytes in a second:
//
//     backend_stub /tmp/stub 8443 build/play/data 300

#include <cstdlib>
#include <iostream>
#include <sstream>

#include <fmt/format.h>

#include "stub_backend.h"
#include "content/packs/small_package.h"
#include "engine/base/json_mapping.h"

namespace {

// main makes the package before it calls this, as the list and the files must lie in the folder by
// then. SetContent tells the client what there is and ServeFiles hands out the bytes, so both have
// to speak of the same folder.
void OfferSmallPackage(Velmora::StubBackend& backend, const engine::Path& folder, std::size_t bytesPerSecond) {
    const engine::Path list = folder / "files.json";
    backend.SetContent(engine::ParseJson(engine::Files::Read(list).value_or(""), list.string()));
    backend.ServeFiles(folder / "files", bytesPerSecond);
    std::cout << "The small package: ./play --content " << (folder / "data").string() << "\n"
              << "speed 300   lets its files come with so many kilobytes in a second; 0: as fast as it goes\n";
}

}  // namespace

int main(int count, char** arguments) {
    if (count < 2) {
        std::cerr << "usage: backend_stub FOLDER [PORT [GAME_DATA [KILOBYTES_PER_SECOND]]]\n";
        return 2;
    }
    try {
        const engine::Path folder = std::filesystem::absolute(arguments[1]);
        // Nobody can be told of files that aren't there yet.
        if (count > 3) Velmora::Content::SmallPackage(arguments[3], folder).Make(Velmora::StubBackend::FilesAddress());
        // The server takes connections as soon as this line is done. Without a port, or with a
        // word that is no number, it gets 0 and the system picks a free one.
        Velmora::StubBackend backend(folder, static_cast<unsigned short>(count > 2 ? std::atoi(arguments[2]) : 0));
        const engine::Path settings = folder / "backend.json";
        // Put together only now: with port 0 the real port isn't known before the server listens.
        // The domain is just a name, and connectTo says where it is to be found.
        const engine::JsonValue content{{"domain", Velmora::StubBackend::k_domain},
                                        {"connectTo", backend.Address()},
                                        {"certificates", backend.Certificate().string()},
                                        {"reports", backend.ReportsAddress()}};
        if (!engine::Files::Write(settings, engine::FormatJson(content, true) + "\n"))
            throw std::runtime_error("can't write " + settings.string());
        // Kilobytes become bytes here: 300 gives 307200. Left out, it is 0, which means no limit.
        if (count > 3)
            OfferSmallPackage(backend, folder, count > 4 ? std::strtoul(arguments[4], nullptr, 10) * 1024 : 0);
        std::cout
            << "Ready. Let the game talk to it: GAME_BACKEND=" << settings.string() << " ./play\n"
            << "status 503 2 PUT /player-state   answers the next two such requests with 503\n"
            << "slow 3 1 GET   waits three seconds before the next answer\n"
            << "lose, deaf, half, html TIMES REQUEST   loses answers or requests, sends half or a hotel's page\n"
            << "long 9000000 1 GET   puts so many blanks before the next answer\n"
            << "lie devices tags links   leaves out devices and tags, links without encryption;  lie   ends that\n"
            << "content FILE   offers the events, settings and files in it: see stub_players.h\n"
            << "expire   ends all sessions;  players   shows what is kept;  quit\n"
            << "What the game reports stands behind the requests that bring it." << std::endl;
        const auto start = std::chrono::steady_clock::now();
        // This runs on the server's thread while that holds the backend's lock, so nothing in here
        // may call the backend: it would wait for itself.
        backend.Watch([start](const std::string& request) {
            const std::chrono::duration<double> time = std::chrono::steady_clock::now() - start;
            std::cout << fmt::format("{:8.2f}  {}", time.count(), request) << std::endl;
        });
        // The end of the input stops the stub just as quit does, so with an empty input it ends at
        // once. Leaving the block takes the server down.
        for (std::string line; std::getline(std::cin, line) && line != "quit";) {
            std::istringstream words(line);
            std::string command;
            words >> command;
            if (command == "players") std::cout << engine::FormatJson(backend.Players(), true) << std::endl;
            if (command == "expire") backend.ExpireSessions();
            if (command == "speed") {
                // Stays 0 when no number follows, which lifts the limit.
                std::size_t kilobytes = 0;
                words >> kilobytes;
                backend.ServeFiles(folder / "files", kilobytes * 1024);
            }
            // Each lie replaces the whole set, so devices, tags or links that this line doesn't
            // name are switched off again.
            if (command == "lie")
                backend.Lie({.namesNoDevice = line.find("devices") != std::string::npos,
                             .takesAllFor = "",
                             .givesNoTags = line.find("tags") != std::string::npos,
                             .linksInTheClear = line.find("links") != std::string::npos});
            if (command == "content") {
                std::string file;
                words >> file;
                // ParseJson throws before SetContent is reached, so a broken file is only reported
                // and the earlier content stays on offer.
                try {
                    backend.SetContent(engine::ParseJson(engine::Files::Read(file).value_or(""), file));
                } catch (const engine::DataError& error) { std::cout << error.what() << std::endl; }
            }
            Velmora::StubBackend::Fault fault;
            if (command == "status") words >> fault.status;
            else if (command == "slow") words >> fault.seconds;
            else if (command == "long") words >> fault.blanks;
            else if (command == "lose") fault.losesAnswer = true;
            else if (command == "deaf") fault.losesRequest = true;
            else if (command == "half") fault.sendsHalf = true;
            else if (command == "html") fault.sendsHtml = true;
            else continue;
            // After the amount, if the command has one, come the times and then the rest of the
            // line with its blanks: status 503 2 PUT /player-state gives 503, 2 and PUT
            // /player-state. A bare lose leaves times at 1 and the request empty, so it fits any
            // request.
            words >> fault.times >> std::ws;
            std::getline(words, fault.request);
            backend.Add(fault);
        }
    } catch (const std::exception& error) {
        std::cerr << error.what() << "\n";
        return 1;
    }
    return 0;
}
