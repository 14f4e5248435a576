/*
 * Packs contents into a header and an encrypted body, and unpacks them again. The header holds a
 * version, the time of saving and an MD5 hash of the plain contents; the body is AES-256 in CBC
 * mode. Key and initialisation vector are derived from the pass phrase and the header's time, so
 * reading must take the header apart before it can decrypt, and can compare the hash only after
 * that.
 */
#include "core/persistence/files/encrypted_file_system.h"

#include <memory>
#include <stdexcept>

#include <openssl/evp.h>
#include <openssl/rand.h>

#include "core/utils/date_time.h"
#include "engine/base/log.h"

namespace Velmora {

namespace {

constexpr std::string_view k_passPhrase = STORE_PASS_PHRASE;  // from the build's settings
constexpr int k_keyRounds = 1000;
constexpr std::size_t k_keySize = 32;
// The block size of AES, which is also the length of the initialisation vector.
constexpr std::size_t k_blockSize = 16;

using Cipher = std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)>;

template <class Number>
void PutNumber(std::string& bytes, Number value) {
    // The lowest byte goes first whatever the machine's own order: a 16-bit 0x0102 becomes 02 01.
    for (std::size_t i = 0; i < sizeof value; ++i) bytes += static_cast<char>(value >> (8 * i) & 0xFF);
}

template <class Number>
Number TakeNumber(std::string_view bytes) {
    // Collected unsigned, so that shifting never meets a sign bit. The bytes are read from the
    // last to the first: 02 01 gives 0x01, then 0x0102. The caller must pass at least as many
    // bytes as the number has.
    std::make_unsigned_t<Number> value = 0;
    for (std::size_t i = sizeof value; i-- > 0;) value = value << 8 | static_cast<unsigned char>(bytes[i]);
    return static_cast<Number>(value);
}

std::array<unsigned char, 16> HashFile(std::string_view contents) {
    std::array<unsigned char, 16> hash{};
    if (EVP_Digest(contents.data(), contents.size(), hash.data(), nullptr, EVP_md5(), nullptr) != 1) {
        throw std::runtime_error("MD5 is not available");
    }
    return hash;
}

const unsigned char* Bytes(std::string_view text) { return reinterpret_cast<const unsigned char*>(text.data()); }

// Runs the whole text through the cipher; its size is a whole number of blocks.
std::optional<std::string> RunCipher(std::string_view input, std::int64_t modified, bool encrypts) {
    std::string salt;
    // The time is the salt, so decryption needs the exact value used for encryption; one tick off
    // gives another key.
    PutNumber(salt, modified);
    // One derivation yields 48 bytes: the first 32 are the key, the last 16 the initialisation
    // vector.
    std::array<unsigned char, k_keySize + k_blockSize> derived;
    const bool isDerived = PKCS5_PBKDF2_HMAC(k_passPhrase.data(), static_cast<int>(k_passPhrase.size()), Bytes(salt),
                                             static_cast<int>(salt.size()), k_keyRounds, EVP_sha1(),
                                             static_cast<int>(derived.size()), derived.data()) == 1;
    const Cipher cipher(EVP_CIPHER_CTX_new(), &EVP_CIPHER_CTX_free);
    std::string output(input.size(), '\0');
    int written = 0;
    // The chain stops at the first step that fails, so a context that could not be made is never
    // used.
    const bool isDone = isDerived && cipher &&
                        EVP_CipherInit_ex(cipher.get(), EVP_aes_256_cbc(), nullptr, derived.data(),
                                          derived.data() + k_keySize, encrypts) == 1 &&
                        EVP_CIPHER_CTX_set_padding(cipher.get(), 0) == 1 &&
                        EVP_CipherUpdate(cipher.get(), reinterpret_cast<unsigned char*>(output.data()), &written,
                                         Bytes(input), static_cast<int>(input.size())) == 1;
    // Without the library's own padding the update puts out all whole blocks at once, so no final
    // call is needed; the size check confirms that nothing was held back.
    return isDone && static_cast<std::size_t>(written) == output.size() ? std::optional(std::move(output))
                                                                        : std::nullopt;
}

std::string EncryptFile(std::string_view contents, std::int64_t modified) {
    // The padding is random but for its last byte, which tells its length.
    const std::size_t padding = k_blockSize - contents.size() % k_blockSize;
    std::string padded(contents);
    padded.resize(contents.size() + padding);
    auto* const random = reinterpret_cast<unsigned char*>(padded.data() + contents.size());
    if (RAND_bytes(random, static_cast<int>(padding)) != 1) {
        throw std::runtime_error("no random numbers for the padding");
    }
    padded.back() = static_cast<char>(padding);
    auto encrypted = RunCipher(padded, modified, true);
    if (!encrypted) throw std::runtime_error("AES is not available");
    return std::move(*encrypted);
}

std::optional<std::string> DecryptFile(std::string_view body, std::int64_t modified) {
    // Even empty contents are saved as one block of padding, so an empty body can't be genuine.
    if (body.empty() || body.size() % k_blockSize != 0) return std::nullopt;
    auto contents = RunCipher(body, modified, false);
    if (!contents) return std::nullopt;
    const auto padding = static_cast<unsigned char>(contents->back());
    // A wrong key usually shows here as an impossible length. The check also keeps the resize
    // below from going under zero, as there are at least 16 bytes. A last byte of 12 in 32 leaves
    // 20.
    if (padding == 0 || padding > k_blockSize) return std::nullopt;
    contents->resize(contents->size() - padding);
    return contents;
}

}  // namespace

// The layout is 4 bytes of version, 8 of time and 16 of hash; FromBytes() relies on the offsets 0,
// 4 and 12.
std::string EncryptedFileHeader::ToBytes() const {
    std::string bytes;
    PutNumber(bytes, Version);
    PutNumber(bytes, Modified);
    bytes.append(reinterpret_cast<const char*>(Hash.data()), Hash.size());
    return bytes;
}

// Needs a complete header; Decrypt() checks the size before calling.
EncryptedFileHeader EncryptedFileHeader::FromBytes(std::string_view bytes) {
    EncryptedFileHeader header;
    header.Version = TakeNumber<std::int32_t>(bytes);
    header.Modified = TakeNumber<std::int64_t>(bytes.substr(4));
    std::copy_n(bytes.substr(12).begin(), header.Hash.size(), header.Hash.begin());
    // A time that no calendar has stands for its last instant; the file then fails to decrypt.
    if (header.Modified < 0 || header.Modified > DateTime::k_max.Ticks()) header.Modified = DateTime::k_max.Ticks();
    return header;
}

std::string EncryptedFileSystem::Encrypt(std::string_view contents) {
    EncryptedFileHeader header;
    header.Modified = DateTime::Now().Ticks();
    header.Hash = HashFile(contents);
    // The cipher must get the same time that the header stores, or the file could not be read
    // again.
    return header.ToBytes() + EncryptFile(contents, header.Modified);
}

DecryptionResult EncryptedFileSystem::Decrypt(std::string_view file, const engine::Path& name) {
    // Too short for a header, which includes the empty text that LoadFile() passes for a file it
    // didn't get: the result is empty contents marked as tampered with, not a missing value.
    if (file.size() < EncryptedFileHeader::k_size) return {"", true};
    const auto header = EncryptedFileHeader::FromBytes(file);
    auto contents = DecryptFile(file.substr(EncryptedFileHeader::k_size), header.Modified);
    if (!contents) {
        engine::Log::Error("Exception decrypting file - {}, this may be the result of tampering.", name.string());
        return {std::nullopt, true};
    }
    // Contents with a wrong hash are still returned with the flag set, so that the caller can
    // decide whether to use them. The hash is compared before the contents are moved out.
    const bool isTampered = HashFile(*contents) != header.Hash;
    return {std::move(contents), isTampered};
}

bool EncryptedFileSystem::SaveFile(StorageType type, const engine::Path& relativePath, std::string_view contents) {
    return FileSystem::SaveFile(type, relativePath, Encrypt(contents));
}

DecryptionResult EncryptedFileSystem::LoadFile(StorageType type, const engine::Path& relativePath) {
    return Decrypt(FileSystem::LoadFile(type, relativePath).value_or(""), relativePath);
}

}  // namespace Velmora
