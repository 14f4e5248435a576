/*
 * Answers whether a pack's folder exists and creates the parent folders for files about to be
 * written.
 */
#include "content/packs/integrity_utils.h"

namespace Velmora::Content {

IntegrityReport IntegrityUtils::CreateIntegrityReport(const ManifestDirectory*, const engine::Path& path,
                                                      IntegrityDepth depth, IntegrityReportDetail, bool) {
    IntegrityReport report;
    report.Depth = depth;
    std::error_code error;
    // Depth None leaves Passed true without touching the disk. With the error code, a path that
    // can't be examined counts as failed instead of throwing.
    if (depth != IntegrityDepth::None) report.Passed = std::filesystem::is_directory(path, error);
    return report;
}

void EmulatorUtils::CreateFolderStructure(const engine::Path& absolutePath) {
    std::filesystem::create_directories(absolutePath.parent_path());
}

engine::Path EmulatorUtils::CreateAndGetAbsolutePath(const engine::Path& relativePath) {
    // Made absolute first, against the current directory, so that even a bare file name has a
    // parent folder to create.
    const engine::Path path = std::filesystem::absolute(relativePath);
    CreateFolderStructure(path);
    return path;
}

}  // namespace Velmora::Content
