#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/describe.h"

namespace Velmora::Content {

class Pack;

// When a loaded asset bundle is closed again. "KillAssets" modes also let go of the assets that came from it.
enum class AssetBundleRetentionMode {
    Unspecified,       // stands for ReleaseOnSignal
    ImmediateRelease,  // after each asset taken from it
    ReleaseOnSignal,   // at the next scene change
    ReleaseAndOnSignalAndKillAssets,
    ReferenceCount,  // when the last asset taken from it was given back
    ManualRelease,   // only when told to
    ManualReleaseAndKillAssets
};
DESCRIBE_ENUM(AssetBundleRetentionMode, Unspecified, ImmediateRelease, ReleaseOnSignal, ReleaseAndOnSignalAndKillAssets,
              ReferenceCount, ManualRelease, ManualReleaseAndKillAssets)

// What a pack tells about one of its asset bundles. In every mode a bundle stays while another that needs it is loaded.
struct AssetBundleInfo {
    std::shared_ptr<const Content::Pack> Pack;  // who brought it; not stored
    std::string UnobfuscatedName;               // for people to read, since bundles may be named by numbers
    AssetBundleRetentionMode RetentionMode = AssetBundleRetentionMode::Unspecified;
    std::vector<std::string> Dependencies;  // bundles that must be loaded before this one

    DESCRIBE(AssetBundleInfo, (), UnobfuscatedName, RetentionMode, Dependencies)
};

struct AssetBundleUtils {
    static constexpr auto k_defaultAssetBundleRetentionMode = AssetBundleRetentionMode::ReleaseOnSignal;
    static bool ShouldKillAssetsOnAssetBundleReleaseInRetentionMode(AssetBundleRetentionMode mode) {
        return mode == AssetBundleRetentionMode::ReleaseAndOnSignalAndKillAssets ||
               mode == AssetBundleRetentionMode::ReferenceCount ||
               mode == AssetBundleRetentionMode::ManualReleaseAndKillAssets;
    }
};

}  // namespace Velmora::Content
