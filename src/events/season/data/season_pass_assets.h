#pragma once

#include "content/content_abstraction_system.h"
#include "core/utils/log_utils.h"

namespace Velmora {

// What an ".asset" file of a season says. It is empty when the season has no such file, or one that can't be read.
template <class T>
T LoadSeasonAsset(Content::ContentAbstractionSystem& content, const std::string& path) {
    const auto file = content.GetVirtualResourceInfo(path) ? content.LoadAsset<Content::TextAsset>(path) : nullptr;
    if (!file) return {};
    try {
        return engine::FromJson<T>(engine::ParseJson(file->bytes, path), path);
    } catch (const engine::DataError& error) {
        LogUtils::ErrorLog(error.what());
        return {};
    }
}

}  // namespace Velmora
