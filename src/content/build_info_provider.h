#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/files.h"
#include "engine/base/resources.h"

namespace Velmora {

// What the build was told before it packed the content.
struct KZRPreBuildInfo {
    std::vector<std::string> PrepackFilters;
    std::vector<std::string> MinimizePNGs;
    std::vector<std::string> DeleteFiles;
    DESCRIBE(KZRPreBuildInfo, (), PrepackFilters, MinimizePNGs, DeleteFiles)
};

// Which packs and archives it has put into the application.
struct KZRPostBuildInfo {
    std::string ManifestName;
    bool UseAsFallbackSetting = false;
    std::vector<std::string> PrePackedLocalPackNames;
    std::vector<std::string> PrePackedZips;
    DESCRIBE(KZRPostBuildInfo, (), ManifestName, UseAsFallbackSetting, PrePackedLocalPackNames, PrePackedZips)
};

// Hands out the records that the build leaves among the resources. None where it left none; then the next call looks
// again.
class KZRBuildInfoProvider {
public:
    static constexpr const char* k_preBuildInfoResourcesPath = "BuildInfo/PreBuildInfo";
    static constexpr const char* k_postBuildInfoResourcesPath = "BuildInfo/PostBuildInfo";

    const KZRPreBuildInfo* GetPreBuildInfo() { return Get(m_preBuildInfo, k_preBuildInfoResourcesPath); }
    const KZRPostBuildInfo* GetPostBuildInfo() { return Get(m_postBuildInfo, k_postBuildInfoResourcesPath); }

    // For the build: with a folder of resources the record is also written there. False when that failed.
    bool SetPreBuildInfo(KZRPreBuildInfo info, const engine::Path& resources = {}) {
        return Set(m_preBuildInfo, std::move(info), resources, k_preBuildInfoResourcesPath);
    }
    bool SetPostBuildInfo(KZRPostBuildInfo info, const engine::Path& resources = {}) {
        return Set(m_postBuildInfo, std::move(info), resources, k_postBuildInfoResourcesPath);
    }

private:
    template <class Info>
    static const Info* Get(std::unique_ptr<Info>& cached, const char* path) {
        if (!cached && engine::Resources::Text(path))
            cached = std::make_unique<Info>(*engine::Resources::Record<Info>(path));
        return cached.get();
    }
    template <class Info>
    static bool Set(std::unique_ptr<Info>& cached, Info info, const engine::Path& resources, const std::string& path) {
        cached = std::make_unique<Info>(std::move(info));
        return resources.empty() ||
               engine::Files::Write(resources / (path + ".json"), engine::FormatJson(engine::ToJson(*cached), true));
    }

    std::unique_ptr<KZRPreBuildInfo> m_preBuildInfo;
    std::unique_ptr<KZRPostBuildInfo> m_postBuildInfo;
};

}  // namespace Velmora
