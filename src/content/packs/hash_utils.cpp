/*
 * Computes MD5 digests of bytes, texts and files, and number seeds from SHA-1. Bytes in memory go
 * through Digest in one call, while files are fed to OpenSSL in pieces.
 */
#include "content/packs/hash_utils.h"

#include <fstream>
#include <memory>

#include <fmt/format.h>
#include <openssl/evp.h>

namespace Velmora::Content {

namespace {

HashUtils::Bytes Digest(const EVP_MD* kind, std::string_view bytes) {
    // Room for the longest digest OpenSSL knows, cut afterwards to the real size: 16 bytes for
    // MD5, 20 for SHA-1.
    HashUtils::Bytes digest(EVP_MAX_MD_SIZE);
    unsigned size = 0;
    EVP_Digest(bytes.data(), bytes.size(), digest.data(), &size, kind, nullptr);
    digest.resize(size);
    return digest;
}

}  // namespace

HashUtils::Bytes HashUtils::GetMD5HashBytesForBytes(std::string_view bytes) { return Digest(EVP_md5(), bytes); }

std::string HashUtils::ConvertStringToBytes(std::string_view text) {
    std::string bytes;
    for (const char c : text) {
        // Bytes from 0x80 to 0xBF only continue a UTF-8 letter and are dropped. "Zoë" and "Zoé"
        // both become "Zo?" and so share one hash.
        const auto byte = static_cast<unsigned char>(c);
        if (byte < 0x80) bytes += c;
        // One "?" for a letter of two or three bytes, two for the rare ones of four, which count as two letters.
        else if (byte >= 0xC0) bytes += byte >= 0xF0 ? "??" : "?";
    }
    return bytes;
}

std::optional<HashUtils::Bytes> HashUtils::GetMD5HashBytesForFileAtPath(const engine::Path& path) {
    std::ifstream file(path, std::ios::binary);
    if (!file) return std::nullopt;
    const std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> sum(EVP_MD_CTX_new(), &EVP_MD_CTX_free);
    EVP_DigestInit_ex(sum.get(), EVP_md5(), nullptr);
    // Piece by piece: files may be larger than the memory.
    std::vector<char> piece(1 << 16);
    // The last, short read fails but still delivers bytes, hence the look at gcount: 70000 bytes
    // come as 65536 and 4464.
    while (file.read(piece.data(), static_cast<std::streamsize>(piece.size())) || file.gcount() > 0)
        EVP_DigestUpdate(sum.get(), piece.data(), static_cast<std::size_t>(file.gcount()));
    // Only a loop that ended at the end of the file has seen all of it; a digest of a part would
    // pass for the whole.
    if (file.bad() || !file.eof()) return std::nullopt;
    Bytes digest(16);
    EVP_DigestFinal_ex(sum.get(), digest.data(), nullptr);
    return digest;
}

std::string HashUtils::ConvertMD5HashBytesToString(const Bytes& bytes) {
    std::string text;
    // Two digits for each byte, so 10 becomes "0A" and an MD5 digest has 32 characters.
    for (const auto byte : bytes) text += fmt::format("{:02X}", byte);
    return text;
}

std::string HashUtils::GetMD5HashStringForFileAtPath(const engine::Path& path) {
    const auto bytes = GetMD5HashBytesForFileAtPath(path);
    // A file that opens but can't be read to its end gives the empty string as well.
    return bytes ? ConvertMD5HashBytesToString(*bytes) : std::string{};
}

std::int32_t HashUtils::CreateIntSeedFromString(std::string_view id) {
    const Bytes digest = Digest(EVP_sha1(), id);
    // Puts the lowest byte first whatever the machine's byte order; 01 00 00 80 gives -2147483647.
    // The bytes are widened to unsigned before the shift, since a high byte moved by 24 would not
    // fit a signed int.
    return static_cast<std::int32_t>(std::uint32_t{digest[0]} | std::uint32_t{digest[1]} << 8 |
                                     std::uint32_t{digest[2]} << 16 | std::uint32_t{digest[3]} << 24);
}

}  // namespace Velmora::Content
