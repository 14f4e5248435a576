#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "content/dlc/catalog/content_catalog_model.h"
#include "core/persistence/files/encrypted_file_system.h"
#include "engine/base/describe.h"

namespace Velmora {

// What files are listed by: a version of the game's content, the operators' offers, or the live events.
enum class ManifestType { GameContent, OTAContent, EventContent };
DESCRIBE_ENUM(ManifestType, GameContent, OTAContent, EventContent)

// One file to download.
struct DLCFileManifest {
    enum class Type { None = -1, Asset, Zip };

    std::string asset_id;
    std::string source_url;  // which the file is known by
    std::string checksum;    // MD5; events give none
    std::int64_t size = 0;   // events give none
    Type type = Type::None;
    bool isForLater = false;  // the game goes on without it, and may use it from a later start on; not stored

    DESCRIBE_NESTED_ENUM(Type, None, Asset, Zip)
    DESCRIBE(DLCFileManifest, (), asset_id, source_url, checksum, size, type)
};

// All files of one kind that the device should have.
struct DLCManifest {
    Velmora::ManifestType ManifestType = Velmora::ManifestType::GameContent;
    std::vector<DLCFileManifest> files;
};

// The files that belong to one version of the game's content.
struct GameContentManifest {
    enum class Source { None, EmbeddedMock, Embedded, Remote, RemoteCached };
    // A manifest of this version that ships with the game stands in for every other.
    static constexpr const char* k_mockManifestVersion = "MOCK.MANIFEST.VERSION";
    static constexpr const char* k_file = "DLC/GameContentManifest.json";

    GameContentManifest() = default;
    explicit GameContentManifest(const GameDLCManifestResponse& response);
    DLCManifest Files() const { return {ManifestType::GameContent, dlc_manifest_list}; }

    std::vector<DLCFileManifest> dlc_manifest_list;
    std::string version_name;
    DateTime updated_at;
    Source source = Source::None;  // not stored

    DESCRIBE_NESTED_ENUM(Source, None, EmbeddedMock, Embedded, Remote, RemoteCached)
    DESCRIBE(GameContentManifest, (), dlc_manifest_list, version_name, updated_at)
};

// The last one that the backend sent. The game may still go on with the one before.
struct NewestContentManifest : GameContentManifest {
    static constexpr const char* k_file = "DLC/NewestContentManifest.json";
    DESCRIBE(NewestContentManifest, (GameContentManifest))
};

// The packed files that the operators offer, as the catalogue lists them.
struct OTAContentManifest {
    static constexpr const char* k_file = "OTA/OTAContentManifest.json";
    struct File {
        ZipPayloadContentModel otaPayload;
        DESCRIBE(File, (), otaPayload)
    };

    OTAContentManifest() = default;
    explicit OTAContentManifest(const ContentCatalogModel& catalog);
    DLCManifest Files() const;

    std::vector<File> assets;
    std::string userId;
    DESCRIBE(OTAContentManifest, (), assets, userId)
};

// What the live events show.
struct EventContentManifest {
    static constexpr const char* k_file = "Events/EventsContentManifest.json";
    struct File {
        EventContentResponse::AssetsModel assetModel;
        DESCRIBE(File, (), assetModel)
    };

    EventContentManifest() = default;
    explicit EventContentManifest(const ContentCatalogModel& catalog);
    DLCManifest Files() const;

    std::vector<File> assets;
    std::string userId;
    DESCRIBE(EventContentManifest, (), assets, userId)
};

// Keeps manifests on the device, for starts without a connection. Callable from any thread.
class ManifestCache {
public:
    // None when there is none; one that was damaged or changed is deleted.
    template <class Manifest>
    static std::optional<Manifest> TryLoadFromDisk() {
        const auto text = Read(Manifest::k_file);
        if (!text) return std::nullopt;
        try {
            return Json::Deserialize<Manifest>(*text, Manifest::k_file);
        } catch (const engine::DataError& error) {
            Delete(Manifest::k_file, error.what());
            return std::nullopt;
        }
    }
    template <class Manifest>
    static void Save(const Manifest& manifest) {
        EncryptedFileSystem::SaveFile(StorageType::Permanent, Manifest::k_file, Json::Serialize(manifest));
    }

private:
    static std::optional<std::string> Read(const char* file);
    static void Delete(const char* file, std::string_view reason);
};

}  // namespace Velmora
