#pragma once

#include <string>
#include <vector>

#include "content/packs/pack_manifest.h"
#include "engine/base/files.h"

namespace Velmora::Content {

enum class IntegrityDepth {
    None,
    DirectoryExists,
    DirectoryAndFilesExist,
    DirectoryAndFilesMatchSize,
    DirectoryAndFilesMatchHash
};
enum class IntegrityReportDetail { None, IssuesOnly, Full };
enum class IntegrityState { Missing, Corrupt, Intact };
enum class FileIntegrityIssue { Missing, Unexpected, WrongSize, WrongHash };
enum class DirectoryIntegrityIssue { Missing, Unexpected };

// Whether a pack's folder is as it should be.
struct IntegrityReport {
    struct Directory {
        std::string Name;
        std::vector<DirectoryIntegrityIssue> Issues;
    };
    struct File {
        std::string Name;
        IntegrityState Integrity = IntegrityState::Intact;
        std::vector<FileIntegrityIssue> Issues;
    };
    IntegrityDepth Depth = IntegrityDepth::None;
    bool Passed = true;
    std::vector<Directory> Directories;
    std::vector<File> Files;
};

class IntegrityUtils {
public:
    // Looks only whether the folder exists, whatever the depth: packs are checked in full when they are downloaded.
    static IntegrityReport CreateIntegrityReport(const ManifestDirectory* manifest, const engine::Path& path,
                                                 IntegrityDepth depth, IntegrityReportDetail detail, bool stopOnIssue);
};

// Makes the folders that a file is to lie in.
class EmulatorUtils {
public:
    static void CreateFolderStructure(const engine::Path& absolutePath);
    static engine::Path CreateAndGetAbsolutePath(const engine::Path& relativePath);
};

}  // namespace Velmora::Content
