/*
 * Lets several simulated devices, each with its own folder and complete client, talk to one stub
 * backend in the same process. Since folders and player files are global, one device is in use at
 * a time, and switching first writes out what the previous one still had due. Requests pass
 * through a list of faults, which can refuse them, lose them, or carry them out without saying so,
 * before they reach the stub. Tests compare the goods on a device with those at the backend.
 */
#pragma once

#include <algorithm>

#include <unistd.h>

#include "backend/client/game_manager_service.h"
#include "backend/inventory/gm_inventory_service.h"
#include "backend/social/gm_social_service.h"
#include "backend/time/time_service.h"
#include "backend/transport/connectivity_service.h"
#include "core/persistence/player_state/player_state_record.h"
#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/base/preferences.h"
#include "engine/base/resources.h"
#include "fake_players.h"
#include "services/consent/consent_records.h"

namespace Velmora {

// Players with devices, and a backend that knows them. What a request meets on its way, each test decides.
class DeviceTest : public BackendTest {
protected:
    DeviceTest() {
        engine::Log::SetPrintedLevel(engine::LogLevel::Error);
        std::filesystem::remove_all(folder);
        engine::Resources::AddRoot("assets/resources");
        backend->answer = [this](const HttpRequestTemplate& request) { return Answer(request); };
    }
    ~DeviceTest() override {
        // Waiting work ends first, while the folders and files it may touch are still there.
        engine::Frame::EndAll();
        Routes::SetBaseEnvironment("");
        engine::PlayerFiles::Close();
        engine::Resources::Forget();
        std::filesystem::remove_all(folder);
    }

    struct Config : IGMConfigProvider {
        const std::string& GameCode() const override { return code; }
        const std::string& DefaultLanguage() const override { return language; }
        const std::vector<std::string>& FallbackLanguages() const override { return others; }
        VendorType Vendor() const override { return VendorType::Android; }
        const std::string& ClientVersion() const override { return version; }
        const std::string& Scale() const override { return scale; }
        const std::string code = "kz", language = "en", version = "1.0.0", scale = "x1";
        const std::vector<std::string> others;
    };

    struct Device {
        explicit Device(engine::Path home) : folder(std::move(home)) {}
        // Needs a built inventory that contains the item, because the result of Find is used
        // without a check.
        int Coins() const { return inventory->ItemManager()->GetInventoryState()->Find("Coin")->quantity; }
        // The call returns what went wrong, so an empty result means that the coins were added.
        void Win(int coins) const { EXPECT_TRUE(inventory->ItemManager()->TryAddItem("Coin", coins).empty()); }
        void Pay(int coins) const { EXPECT_TRUE(inventory->ItemManager()->TryRemoveItem("Coin", coins).empty()); }

        const engine::Path folder;
        Config config;
        ConnectivityService connectivity{[] { return engine::NetworkReachability::ReachableViaLocalAreaNetwork; }};
        TimeService time{connectivity, "kz"};
        engine::Preferences preferences{folder / "preferences.json"};
        ConsentRecords consents{preferences};
        const std::shared_ptr<PlayerStateRecord> record = std::make_shared<PlayerStateRecord>();
        // Built from the members above, so it must stay below them; it is also destroyed before
        // them.
        GameManagerService root{config, connectivity, time, {record, &consents}};
        // A reference to the root's own pointer, so it follows if the root puts another service
        // there. The same holds for the next one.
        const std::shared_ptr<GMInventoryService>& inventory = root.InventoryService;
        const std::shared_ptr<GMSocialService>& social = root.SocialService;
    };
    // Takes the device in the hand: the game on it runs, the others sleep.
    void Use(const Device& device) { Use(device.folder); }
    static void Use(const engine::Path& home) {
        // Must come before the folders change, or those writes would land in the next device's
        // folder.
        engine::PlayerFiles::WriteDue();  // of the one before
        engine::Folders::Set("assets", home, home / "cache");
    }
    // The game starts, there or anew.
    std::unique_ptr<Device> Start(const char* name) {
        // The folder must be in use before the device is made, because its members may read their
        // files while they are built.
        Use(folder / name);
        std::filesystem::create_directories(folder / name);
        auto device = std::make_unique<Device>(folder / name);
        Finish(device->root.Connect());
        Finish(device->inventory->BuildInventory("local"));
        // Gives requests that follow the start two seconds to finish.
        Play(2);
        return device;
    }

    // What happens to the next requests with this method.
    struct Fault {
        std::string method;
        int status = 0;             // 0: nobody answers
        bool isCarriedOut = false;  // though the answer doesn't tell
        std::string page = "";      // comes instead of the answer
        int times = 1;
    };
    // The first entry with a fitting method is used, so two faults for one method happen one after
    // the other.
    std::vector<Fault> faults;
    // Happens just before the next change of the goods arrives.
    std::function<void()> beforePatch;

    // The goods as the backend knows them, to read or to change as another device would.
    engine::JsonValue& Goods(const std::string& playerId) { return players.players[playerId]["inventory"]; }
    // A player without a coin entry has 0.
    int CoinsAt(const std::string& playerId) {
        for (const auto& item : Goods(playerId)["items"])
            if (item["item-id"] == "Coin") return item["quantity"];
        return 0;
    }
    void ChangeElsewhere(const std::string& playerId, int coins) {
        engine::JsonValue& goods = Goods(playerId);
        // The version rises with the change, as it would after a real one, so a device that still
        // holds the old version can notice that it is behind.
        goods["version"] = goods["version"].get<int>() + 1;
        for (auto& item : goods["items"])
            if (item["item-id"] == "Coin") item["quantity"] = item["quantity"].get<int>() + coins;
    }
    // Counts since the list of requests was last emptied, including those that met a fault.
    int Count(const std::string& method) const {
        return static_cast<int>(std::ranges::count(backend->requests, method,
                                                   [](const FakeBackend::Sent& sent) { return sent.request.Method; }));
    }

    const engine::Path folder = std::filesystem::temp_directory_path() / ("device_test_" + std::to_string(::getpid()));
    // The comma operator sets the environment before the domain is read from it. As a member
    // initialiser this runs before the constructor's body and before any device exists.
    StubPlayers players{(Routes::SetBaseEnvironment("example.test"), Routes::HttpDomain())};

    FakeBackend::Reply Answer(const HttpRequestTemplate& request) {
        // Emptied before it is called, so it happens once even if it causes another PATCH itself.
        // It also runs when the PATCH then meets a fault.
        if (request.Method == "PATCH" && beforePatch) std::exchange(beforePatch, nullptr)();
        const auto fault = std::ranges::find(faults, request.Method, &Fault::method);
        if (fault == faults.end()) return Ask(players, request);
        // A copy, because erasing the entry would leave the iterator invalid.
        const Fault met = *fault;
        if (--fault->times <= 0) faults.erase(fault);
        // The backend changes its state, but the answer is dropped and the fault's own is returned
        // instead. This is how a change can be made without the device knowing.
        if (met.isCarriedOut) Ask(players, request);
        return {.status = met.status, .body = met.page, .contentType = "text/html"};
    }
};

}  // namespace Velmora
