/*
 * Writes a zip file from names and contents in memory, replacing an older one.
 */
#pragma once

#include <string>
#include <utility>
#include <vector>

#include <zip.h>

#include "engine/base/files.h"

using ZipEntries = std::vector<std::pair<std::string, std::string>>;  // names and contents

inline void MakeZip(const engine::Path& path, const ZipEntries& entries) {
    std::filesystem::create_directories(path.parent_path());
    zip_t* archive = zip_open(path.c_str(), ZIP_CREATE | ZIP_TRUNCATE, nullptr);
    for (const auto& [name, content] : entries)
        zip_file_add(archive, name.c_str(), zip_source_buffer(archive, content.data(), content.size(), 0), 0);
    // libzip reads the buffers only here, without a copy of its own, so the entries must live
    // until this call.
    zip_close(archive);
}
