#pragma once

#include <cstdint>
#include <deque>
#include <memory>
#include <optional>
#include <string>
#include <unordered_map>
#include <utility>
#include <vector>

#include "content/kzr_world_builder_lod_resolver.h"
#include "core/persistence/settings/global_remote_settings_provider.h"
#include "engine/graphics/texture.h"
#include "engine/scene/object.h"

namespace Velmora {

// How much memory the pictures of the world may take.
struct WorldStreamingSettingsModel : SettingsModel<WorldStreamingSettingsModel> {
    static constexpr const char* k_typeAndVersion = "kz.world-streaming-settings-model.v2";
    static constexpr std::int64_t k_defaultMaximumMemory = 20 << 20;

    std::int64_t maximumMemory = k_defaultMaximumMemory;  // bytes; what the camera sees may take more
    bool killWorldStreaming = false;                      // everything stays that was seen once, in its best version

    DESCRIBE(WorldStreamingSettingsModel, (GameSettingsDataModel), maximumMemory, killWorldStreaming)
};

// How urgent a picture is, when it gets better and when it gets cheaper.
struct StreamingManifestEntry {
    int upgradeLODPriority = 0, downgradeLODPriority = 0;
    DESCRIBE(StreamingManifestEntry, (), upgradeLODPriority, downgradeLODPriority)
};

// Gives each picture of the world as much detail as can be seen: less from afar, and the least to those that the camera
// left longest ago, once they all take too much memory. Workers read them, the most urgent first.
class SpriteStreamingManager {
public:
    struct Picture {
        std::shared_ptr<engine::Texture> texture;
        float pixelsPerUnit = 1;
    };
    using Pictures = std::vector<Picture>;

    // Without content and quality the best versions are used, in any order.
    explicit SpriteStreamingManager(const GlobalRemoteSettingsProvider& settings,
                                    Content::ContentAbstractionSystem* content = nullptr,
                                    Content::IClientQualityResolver* quality = nullptr,
                                    Content::KZRWorldBuilderLODResolver* details = nullptr);
    // Whoever shows the pictures next finds them as if nobody had seen them from afar.
    ~SpriteStreamingManager();
    SpriteStreamingManager(const SpriteStreamingManager&) = delete;
    SpriteStreamingManager& operator=(const SpriteStreamingManager&) = delete;

    // For testers, from the next visit on.
    static inline bool StreamingEnabledInDebugOptions = true;

    // While a popup covers the world, all stays as it is.
    bool StreamingKillSwitchOverride = false;

    bool IsStreamingEnabled() const { return StreamingEnabledInDebugOptions && !m_settings.killWorldStreaming; }
    // Those that a thing doesn't share with the rest of the game.
    static Pictures PicturesOf(const engine::Object& thing);
    // The camera comes near a thing with these pictures...
    void Need(const Pictures& pictures);
    // ...and has left it.
    void Leave(const Pictures& pictures);
    // A picture is taken of a thing near the camera, which needs its best versions however far away it is.
    void ForceHighestLOD(const Pictures& pictures, bool isForced);
    // Fetches what the camera needs now, which shows so many pixels of the screen for each unit of the world. While it
    // flies past things, new ones come in their cheapest versions, and the others stay as they are.
    void Update(float pixelsPerUnit, bool isFlyingPast = false);
    bool HasActiveRequests() const;

private:
    struct Use {
        int things = 0;     // near the camera that show it
        int portraits = 0;  // of these, how many a picture is taken of
        float pixelsPerUnit = 1;
        int detail = -1;  // which version it has been told to show
    };

    std::optional<int> FindDetail(const Use& use, bool isLoaded, float pixelsPerUnit, bool isFlyingPast) const;
    int ChooseDetail(float pixelsPerUnit, float pixelsOnScreen) const;
    const StreamingManifestEntry& EntryOf(const engine::Texture& picture) const;
    void FreeMemory();

    // Where the pictures' urgency stands, by patterns of their names.
    static constexpr const char* k_manifest = "WORLD/ASSETS/PLOTS/Core/worldAssetManifest.json";

    WorldStreamingSettingsModel m_settings;
    std::vector<int> m_details{0, 1, 2};  // which versions this device uses, 0 being the best
    engine::OrderedMap<std::string, StreamingManifestEntry> m_manifest;
    std::unordered_map<std::shared_ptr<engine::Texture>, Use> m_uses;  // all that this visit has shown
    std::deque<std::shared_ptr<engine::Texture>> m_left;               // those nobody needs now, the longest ago first
};

}  // namespace Velmora
