#pragma once

#include <cstdint>
#include <deque>
#include <memory>
#include <unordered_map>
#include <vector>

#include "core/persistence/settings/global_remote_settings_provider.h"
#include "engine/graphics/texture.h"
#include "engine/scene/object.h"

namespace Velmora {

// How much memory the pictures of the world may take.
struct WorldStreamingSettingsModel : SettingsModel<WorldStreamingSettingsModel> {
    static constexpr const char* k_typeAndVersion = "kz.world-streaming-settings-model.v2";
    static constexpr std::int64_t k_defaultMaximumMemory = 20 << 20;

    std::int64_t maximumMemory = k_defaultMaximumMemory;  // bytes; what the camera sees may take more
    bool killWorldStreaming = false;                      // everything stays that was seen once

    DESCRIBE(WorldStreamingSettingsModel, (GameSettingsDataModel), maximumMemory, killWorldStreaming)
};

// Keeps the memory of the world's pictures within bounds: when they take too much, those give theirs back that the
// camera left longest ago. Workers read them again when it comes near.
class SpriteStreamingManager {
public:
    using Pictures = std::vector<std::shared_ptr<engine::Texture>>;

    explicit SpriteStreamingManager(const GlobalRemoteSettingsProvider& settings);

    bool IsStreamingEnabled() const { return !m_settings.killWorldStreaming; }
    // Those that a thing doesn't share with the rest of the game.
    static Pictures PicturesOf(const engine::Object& thing);
    // The camera comes near a thing with these pictures...
    void Need(const Pictures& pictures);
    // ...and has left it.
    void Leave(const Pictures& pictures);

private:
    void MakeRoom();

    WorldStreamingSettingsModel m_settings;
    std::unordered_map<std::shared_ptr<engine::Texture>, int> m_needed;  // by how many things
    std::deque<std::shared_ptr<engine::Texture>> m_left;                 // the longest ago first
};

}  // namespace Velmora
