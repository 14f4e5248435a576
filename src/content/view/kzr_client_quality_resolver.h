#pragma once

#include <optional>
#include <string>
#include <vector>

#include "content/packs/client_permutation_set_manager.h"
#include "engine/base/json_mapping.h"
#include "engine/base/preferences.h"

namespace Velmora::Content {

// Which devices get which quality. Of each list the first entry counts that the device meets, and the lowest of what
// they say; but a list of models decides alone, its last entry first.
struct KZRClientQualityInfo {
    struct DeviceModelCriteria {
        ContentQuality Quality = ContentQuality::Medium;
        std::vector<std::string> Models;
        DESCRIBE(DeviceModelCriteria, (), Quality, Models)
    };
    struct ResolutionCriteria {
        ContentQuality Quality = ContentQuality::Medium;
        int MinPixels = 0, MinWidth = 0, MinHeight = 0;
        DESCRIBE(ResolutionCriteria, (), Quality, MinPixels, MinWidth, MinHeight)
    };
    struct MemoryCriteria {
        ContentQuality Quality = ContentQuality::Medium;
        int MinMemory = 0;  // megabytes
        DESCRIBE(MemoryCriteria, (), Quality, MinMemory)
    };
    std::vector<DeviceModelCriteria> DeviceModel;
    std::vector<ResolutionCriteria> Resolution;
    std::vector<MemoryCriteria> Memory, VideoMemory;
    DESCRIBE(KZRClientQualityInfo, (), DeviceModel, Resolution, Memory, VideoMemory)
};

// Finds out by the device's model, screen and memory how good its pictures may be, unless a tester has chosen.
class KZRClientQualityResolver : public IClientQualityResolver {
public:
    struct Device {
        std::string model;
        int width = 0, height = 0;        // pixels
        int memory = 0, videoMemory = 0;  // megabytes
        static Device This();
    };

    explicit KZRClientQualityResolver(engine::Preferences& preferences, Device device = Device::This())
        : m_preferences(preferences), m_device(std::move(device)) {}

    void InitForPlatform(ContentPlatform platform) override;
    ContentQuality GetClientQuality() override;

    std::optional<ContentQuality> TryGetQualityOverride() const;
    void SetQualityOverride(ContentQuality quality);
    void ClearQualityOverride();

private:
    static constexpr const char* k_contentQualityOverrideKey = "ContentQualityOverride";
    static constexpr ContentQuality k_defaultQuality = ContentQuality::Medium;

    engine::Preferences& m_preferences;
    const Device m_device;
    std::optional<KZRClientQualityInfo> m_info;
};

}  // namespace Velmora::Content
