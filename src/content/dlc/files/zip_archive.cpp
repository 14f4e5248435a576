/*
 * Reads zip files through libzip, either to write their entries below a folder or only to try
 * whether they can be read to the end. Unpacking first adds up the sizes and demands the room,
 * then copies entry by entry and finally flushes the file system. Trouble while unpacking comes
 * out as an exception, while testing as false. Smart pointers own the handles, so they are closed
 * on these ways out too.
 */
#include "content/dlc/files/zip_archive.h"

#include <algorithm>
#include <fstream>
#include <memory>
#include <stdexcept>

#include <fcntl.h>
#include <unistd.h>
#include <zip.h>

#include "content/dlc/files/disk_room.h"

namespace Velmora {

namespace {

using Archive = std::unique_ptr<zip_t, decltype(&zip_discard)>;
using Entry = std::unique_ptr<zip_file_t, decltype(&zip_fclose)>;

Archive Open(const engine::Path& path) { return {zip_open(path.c_str(), ZIP_RDONLY, nullptr), &zip_discard}; }

// The target of an entry; empty when it is a folder or lies elsewhere.
engine::Path TargetOf(std::string name, const engine::Path& folder) {
    // Has to come before the path is normalised, or "..\x" would pass as a plain name. Then
    // "a/../b" becomes folder/b, while "a/../../b" turns into "../b" and gives an empty path, as
    // does the absolute "/b".
    std::ranges::replace(name, '\\', '/');
    const engine::Path relative = engine::Path(name).lexically_normal();
    const bool isInside = !relative.empty() && relative.is_relative() && *relative.begin() != "..";
    return isInside && !name.ends_with('/') ? folder / relative : engine::Path();
}

std::int64_t UnpackedSize(zip_t* archive, zip_int64_t count) {
    std::int64_t size = 0;
    for (zip_int64_t i = 0; i < count; ++i) {
        zip_stat_t entry{};
        const bool isKnown = zip_stat_index(archive, static_cast<zip_uint64_t>(i), 0, &entry) == 0;
        // An entry that doesn't tell its size adds nothing, so the sum may be too low.
        if (isKnown && entry.valid & ZIP_STAT_SIZE) size += static_cast<std::int64_t>(entry.size);
    }
    return size;
}

void UnpackEntry(zip_t* archive, zip_uint64_t index, const engine::Path& target) {
    const Entry entry(zip_fopen_index(archive, index, 0), &zip_fclose);
    if (!entry) throw std::runtime_error(zip_strerror(archive));
    std::filesystem::create_directories(target.parent_path());
    std::ofstream file(target, std::ios::binary | std::ios::trunc);
    std::vector<char> piece(1 << 16);
    // Goes below 0 only when reading fails. A file that can't be opened leaves it at 0, and a
    // failed write leaves it above 0; both show in the state of the stream at the flush below.
    zip_int64_t size = 0;
    while (file && (size = zip_fread(entry.get(), piece.data(), piece.size())) > 0) file.write(piece.data(), size);
    if (size < 0) throw std::runtime_error(target.filename().string() + " is damaged");
    if (!file.flush()) throw std::runtime_error(target.string() + " can't be written");
}

// Otherwise a machine that stops might keep the list of the files without their content.
void BringToDisk(const engine::Path& folder) {
    // A folder that can't be opened, perhaps because no entry has created it, is passed over
    // without an error.
    const int handle = ::open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (handle < 0) return;
    ::syncfs(handle);
    ::close(handle);
}

}  // namespace

void ZipArchive::Unpack(const engine::Path& path, const engine::Path& folder) {
    const Archive archive = Open(path);
    if (!archive) throw std::runtime_error(path.filename().string() + " is no archive");
    const zip_int64_t count = zip_get_num_entries(archive.get(), 0);
    DiskRoom::Demand(path.parent_path(), UnpackedSize(archive.get(), count));
    for (zip_int64_t i = 0; i < count; ++i) {
        const auto index = static_cast<zip_uint64_t>(i);
        const char* name = zip_get_name(archive.get(), index, 0);
        const engine::Path target = TargetOf(name ? name : "", folder);
        if (!target.empty()) UnpackEntry(archive.get(), index, target);
    }
    BringToDisk(folder);
}

bool ZipArchive::IsWhole(const engine::Path& path) {
    const Archive archive = Open(path);
    if (!archive) return false;
    std::vector<char> piece(1 << 16);
    for (zip_int64_t i = 0; i < zip_get_num_entries(archive.get(), 0); ++i) {
        const Entry entry(zip_fopen_index(archive.get(), static_cast<zip_uint64_t>(i), 0), &zip_fclose);
        // The 1 only gets the loop going; an entry that can't be opened counts as -1 and ends the
        // test. An archive without entries is whole.
        zip_int64_t size = entry ? 1 : -1;
        // The last piece also tells whether the sum of them all is right.
        while (size > 0) size = zip_fread(entry.get(), piece.data(), piece.size());
        if (size < 0) return false;
    }
    return true;
}

}  // namespace Velmora
