/*
 * Builds the archive in a file beside the target, reads it back, and writes the target only when
 * the bytes differ. Add merely queues an entry: libzip reads the content in zip_close, so the
 * files must stay in place until then.
 */
#include "content/packs/zip_writer.h"

#include <memory>

#include <zip.h>

namespace Velmora::Content {

namespace {

bool Add(zip* archive, const std::string& name, const engine::Path& file, ZipWriter::Packing packing) {
    zip_source_t* content = zip_source_file(archive, file.c_str(), 0, -1);
    if (!content) return false;
    const zip_int64_t place = zip_file_add(archive, name.c_str(), content, ZIP_FL_ENC_UTF_8);
    if (place < 0) {
        // libzip takes over the source only when adding succeeds; it refuses a name that is
        // already in the archive.
        zip_source_free(content);
        return false;
    }
    const auto index = static_cast<zip_uint64_t>(place);
    zip_set_file_compression(archive, index, packing == ZipWriter::Packing::None ? ZIP_CM_STORE : ZIP_CM_DEFLATE, 0);
    // A fixed time instead of the file's own, which would change the bytes whenever a file is
    // saved again.
    zip_file_set_mtime(archive, index, 0, 0);
    return true;
}

}  // namespace

bool ZipWriter::Write(const engine::Path& archive, const Entries& entries, Packing packing) {
    std::filesystem::create_directories(archive.parent_path());
    const engine::Path aside = archive.string() + ".new";
    std::unique_ptr<zip, void (*)(zip*)> made(zip_open(aside.c_str(), ZIP_CREATE | ZIP_TRUNCATE, nullptr), zip_discard);
    if (!made) return false;
    for (const auto& [name, file] : entries) {
        if (!Add(made.get(), name, file, packing)) return false;
    }
    // A failed close doesn't free the archive, so the pointer still has to discard it.
    if (zip_close(made.get()) != 0) return false;
    static_cast<void>(made.release());  // closing has freed it
    const auto bytes = engine::Files::Read(aside);
    std::filesystem::remove(aside);
    return bytes && (engine::Files::Read(archive) == bytes || engine::Files::Write(archive, *bytes));
}

}  // namespace Velmora::Content
