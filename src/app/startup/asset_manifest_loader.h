#pragma once

#include "content/asset_resolution.h"
#include "content/content_abstraction_system.h"
#include "core/utils/log_utils.h"

namespace Velmora {

// Reads the table that says which picture, text or view stands behind each resource id.
class AssetManifestLoader {
public:
    AssetManifestLoader(Content::ResolvedAssetProvider& resolvedAssetProvider,
                        Content::ContentAbstractionSystem& content)
        : m_resolvedAssetProvider(resolvedAssetProvider), m_content(content) {}

    // The game may be started again.
    void Init() {
        m_resolvedAssetProvider.Clear();
        LoadViewData("DATA/AssetManifest.json");
    }
    void LoadViewData(const std::string& fileName) {
        if (const auto text = m_content.LoadAllText(fileName)) m_resolvedAssetProvider.AddProperties(*text, fileName);
        else LogUtils::ErrorLog(fileName + " is missing from the content");
    }

private:
    Content::ResolvedAssetProvider& m_resolvedAssetProvider;
    Content::ContentAbstractionSystem& m_content;
};

}  // namespace Velmora
