#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "content/content_abstraction_system.h"

namespace Velmora::Content {

// A content key: the assets that one owner has loaded, such as a popup or a character.
// All are given back when the owner says so, or with the key itself.
class CASK {
public:
    explicit CASK(ContentAbstractionSystem& cas) : m_CAS(cas) {}
    ~CASK() { ReleaseAssets(); }
    CASK(const CASK&) = delete;
    CASK& operator=(const CASK&) = delete;

    ContentAbstractionSystem& CAS() const { return m_CAS; }

    template <class T>
    std::shared_ptr<T> LoadAsset(std::string_view path) {
        auto asset = m_CAS.LoadAsset<T>(path);
        return asset ? StoreAsset(asset) : nullptr;
    }
    // Keeps an asset that was loaded elsewhere, to give it back with the others.
    template <class T>
    std::shared_ptr<T> StoreAsset(std::shared_ptr<T> asset) {
        m_assets.push_back(ToAsset(asset));
        return asset;
    }
    void ReleaseAssets() {
        for (const Asset& asset : std::exchange(m_assets, {})) m_CAS.ReleaseAsset(asset);
    }

private:
    ContentAbstractionSystem& m_CAS;
    std::vector<Asset> m_assets;  // one entry for each load
};

}  // namespace Velmora::Content
