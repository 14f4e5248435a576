#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "core/persistence/files/file_system.h"

namespace Velmora {

struct DecryptionResult {
    std::optional<std::string> File;  // none when the file could not be decrypted
    bool HashTamperDetected = false;  // the contents are not those that were saved
};

// The first 28 bytes of an encrypted file, numbers with their lowest byte first.
struct EncryptedFileHeader {
    static constexpr std::size_t k_size = 28;

    std::int32_t Version = 1;
    std::int64_t Modified = 0;             // local time of the save, in ticks; also the salt of the key
    std::array<unsigned char, 16> Hash{};  // MD5 of the contents

    std::string ToBytes() const;
    static EncryptedFileHeader FromBytes(std::string_view bytes);
};

// Keeps files from being read or changed casually: AES under a key made from the build's pass phrase and the time of
// the save. Damage and tampering are reported in the result, never thrown. Callable from any thread.
class EncryptedFileSystem {
public:
    // The whole file as it lies on the disk, for those who store it themselves.
    static std::string Encrypt(std::string_view contents);
    static DecryptionResult Decrypt(std::string_view file, const engine::Path& name);

    static bool SaveFile(StorageType type, const engine::Path& relativePath, std::string_view contents);
    // The file must exist.
    static DecryptionResult LoadFile(StorageType type, const engine::Path& relativePath);
};

}  // namespace Velmora
