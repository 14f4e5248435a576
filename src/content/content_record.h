#pragma once

#include <optional>
#include <string>

#include "content/content_abstraction_system.h"
#include "core/utils/log_utils.h"
#include "engine/base/json_mapping.h"

namespace Velmora::Content {

// A described record from the content; none, with a line in the log that says why, when it is missing or broken.
template <class Record>
std::optional<Record> LoadRecord(ContentAbstractionSystem& content, const std::string& path) {
    const auto text = content.LoadAllText(path);
    if (!text) {
        LogUtils::WarningLog(path + " is missing from the content");
        return std::nullopt;
    }
    try {
        return engine::FromJson<Record>(engine::ParseJson(*text, path), path);
    } catch (const engine::DataError& error) { LogUtils::ErrorLog(error.what()); }
    return std::nullopt;
}

}  // namespace Velmora::Content
