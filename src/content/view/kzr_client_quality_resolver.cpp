/*
 * Picks the picture quality for a device. The criteria come from a JSON file, loaded by
 * InitForPlatform when the container builds the resolver, and are weighed against facts about the
 * device gathered at construction. A stored override is looked up first on each call, so setting
 * or clearing it takes effect without a new resolver. When nothing applies, the default quality is
 * the answer.
 */
#include "content/view/kzr_client_quality_resolver.h"

#include <cstdlib>

#include <unistd.h>

#include "core/utils/log_utils.h"
#include "engine/base/resources.h"
#include "engine/scene/scene.h"
#include "engine/scene/screen.h"

namespace Velmora::Content {

namespace {

constexpr std::int64_t k_megabyte = 1 << 20;

// Graphics chips without memory of their own take the machine's, and say nothing.
std::optional<int> OwnVideoMemory() {
    // The file holds bytes as text: 8589934592 becomes 8192 megabytes. Without the file there is
    // no answer and the caller falls back on the machine's memory, while text that is no number
    // counts as 0.
    const auto bytes = engine::Files::Read("/sys/class/drm/card0/device/mem_info_vram_total");
    if (!bytes) return std::nullopt;
    return static_cast<int>(std::strtoll(bytes->c_str(), nullptr, 10) / k_megabyte);
}

}  // namespace

KZRClientQualityResolver::Device KZRClientQualityResolver::Device::This() {
    // The kernel ends this text with a line break, which has to go because models are compared
    // exactly. An unreadable file leaves the model empty.
    std::string model = engine::Files::Read("/sys/devices/virtual/dmi/id/product_name").value_or("");
    while (model.ends_with('\n')) model.pop_back();
    const engine::Vec2 screen = engine::Screen::Size();
    // With pages of 4096 bytes a megabyte takes 256 of them, so 4194304 pages make 16384
    // megabytes.
    const int memory = static_cast<int>(::sysconf(_SC_PHYS_PAGES) / (k_megabyte / ::sysconf(_SC_PAGESIZE)));
    return {model, static_cast<int>(screen.x), static_cast<int>(screen.y), memory, OwnVideoMemory().value_or(memory)};
}

// A file beside the player's counts more than the one that ships with the game, unless it is broken.
void KZRClientQualityResolver::InitForPlatform(ContentPlatform platform) {
    const std::string name = fmt::format("ClientQuality/ClientQuality{}", engine::EnumName(platform));
    for (const auto& text :
         {engine::Files::Read(engine::Folders::Persistent() / (name + ".json")), engine::Resources::Text(name)}) {
        try {
            if (!text) continue;
            // Assigned only once the whole text has been mapped, so a broken file leaves m_info as
            // it was and the next text gets its turn.
            m_info = engine::FromJson<KZRClientQualityInfo>(engine::ParseJson(*text, name), name);
            return;
        } catch (const engine::DataError& error) { LogUtils::ErrorLog(error.what()); }
    }
    if (!m_info)
        LogUtils::WarningLog(
            fmt::format("Couldn't load KZRClientQualityInfo for {} from either persistent data or "
                        "resources. Client will use default quality.",
                        engine::EnumName(platform)));
}

ContentQuality KZRClientQualityResolver::GetClientQuality() {
    if (const auto chosen = TryGetQualityOverride()) return *chosen;
    if (!m_info) return k_defaultQuality;
    for (auto criteria = m_info->DeviceModel.rbegin(); criteria != m_info->DeviceModel.rend(); ++criteria) {
        if (std::ranges::find(criteria->Models, m_device.model) != criteria->Models.end()) return criteria->Quality;
    }
    std::optional<ContentQuality> quality;
    // The first entry met speaks for its list, so a list has to start with the most demanding one:
    // with 16384 megabytes, a minimum of 4000 placed before one of 8000 would hide the latter.
    // High as the fallback lets the first answer stand; Medium followed by Low gives Low. A list
    // without a met entry changes nothing.
    const auto apply = [&quality](const auto& list, const auto& isMet) {
        const auto first = std::ranges::find_if(list, isMet);
        if (first != list.end()) quality = QualityUtils::Lowest(first->Quality, quality.value_or(ContentQuality::High));
    };
    apply(m_info->Resolution, [this](const KZRClientQualityInfo::ResolutionCriteria& least) {
        return m_device.width >= least.MinWidth && m_device.height >= least.MinHeight &&
               m_device.width * m_device.height >= least.MinPixels;
    });
    const auto has = [](int memory) {
        return [memory](const KZRClientQualityInfo::MemoryCriteria& least) { return memory >= least.MinMemory; };
    };
    apply(m_info->Memory, has(m_device.memory));
    apply(m_info->VideoMemory, has(m_device.videoMemory));
    return quality.value_or(k_defaultQuality);
}

std::optional<ContentQuality> KZRClientQualityResolver::TryGetQualityOverride() const {
    // Text that matches none of the three names counts as no override.
    const std::string chosen = m_preferences.GetText(k_contentQualityOverrideKey);
    for (const auto quality : {ContentQuality::High, ContentQuality::Medium, ContentQuality::Low}) {
        if (chosen == engine::EnumName(quality)) return quality;
    }
    return std::nullopt;
}

void KZRClientQualityResolver::SetQualityOverride(ContentQuality quality) {
    // Stored as the name that TryGetQualityOverride compares with, so renaming an enum value makes
    // choices saved earlier go unrecognised.
    m_preferences.SetText(k_contentQualityOverrideKey, engine::EnumName(quality));
    m_preferences.Save();
}

void KZRClientQualityResolver::ClearQualityOverride() {
    m_preferences.Delete(k_contentQualityOverrideKey);
    m_preferences.Save();
}

static void BindClientQuality(engine::Container& container) {
    container
        .Single<KZRClientQualityResolver>([](engine::Container& services) {
            // The criteria are loaded before anyone gets the resolver; without them
            // GetClientQuality knows only the override and the default.
            auto resolver = std::make_unique<KZRClientQualityResolver>(services.Get<engine::Preferences>());
            resolver->InitForPlatform(PlatformUtils::NativePlatform);
            return resolver;
        })
        .As<IClientQualityResolver>();
}
REGISTER_INSTALLER(Project, BindClientQuality);

}  // namespace Velmora::Content
