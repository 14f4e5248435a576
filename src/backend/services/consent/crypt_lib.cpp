/*
 * Encrypts and decrypts texts with AES-256-CBC through OpenSSL and carries the encrypted bytes as
 * Base64. Both directions run through RunCipher, which reports failure as an empty optional;
 * Encrypt and Decrypt each turn that into an exception of their own kind. Nothing is kept between
 * calls.
 */
#include "backend/services/consent/crypt_lib.h"

#include <array>
#include <memory>
#include <optional>
#include <stdexcept>

#include <openssl/evp.h>

#include "backend/transport/base64.h"

namespace Velmora {

namespace {

constexpr std::size_t k_keySize = 32;
constexpr std::size_t k_blockSize = 16;

template <std::size_t Size>
std::array<unsigned char, Size> Fit(std::string_view text) {
    std::array<unsigned char, Size> bytes{};
    // With a size of 32, a text of 40 characters loses its last 8, and one of 20 is followed by 12
    // zero bytes.
    std::copy_n(text.begin(), std::min(Size, text.size()), bytes.begin());
    return bytes;
}

std::optional<std::string> RunCipher(std::string_view input, std::string_view key, std::string_view iv, bool encrypts) {
    const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> cipher(EVP_CIPHER_CTX_new(),
                                                                                 &EVP_CIPHER_CTX_free);
    // Padding adds 1 to 16 bytes, so 16 bytes of text become 32; one more block is always enough.
    std::string output(input.size() + k_blockSize, '\0');
    auto* const to = reinterpret_cast<unsigned char*>(output.data());
    int size = 0, rest = 0;
    const bool isDone = EVP_CipherInit_ex(cipher.get(), EVP_aes_256_cbc(), nullptr, Fit<k_keySize>(key).data(),
                                          Fit<k_blockSize>(iv).data(), encrypts) == 1 &&
                        EVP_CipherUpdate(cipher.get(), to, &size, reinterpret_cast<const unsigned char*>(input.data()),
                                         static_cast<int>(input.size())) == 1 &&
                        EVP_CipherFinal_ex(cipher.get(), to + size, &rest) == 1;
    if (!isDone) return std::nullopt;
    // The final step writes behind what the update wrote, so the length is the sum of both.
    output.resize(static_cast<std::size_t>(size + rest));
    return output;
}

}  // namespace

std::string CryptLib::Encrypt(std::string_view text, std::string_view key, std::string_view iv) {
    const auto bytes = RunCipher(text, key, iv, true);
    if (!bytes) throw std::runtime_error("AES is not available");
    return ToBase64(*bytes);
}

std::string CryptLib::Decrypt(const std::string& base64, std::string_view key, std::string_view iv) {
    std::string bytes(base64.size() / 4 * 3, '\0');
    const int size =
        EVP_DecodeBlock(reinterpret_cast<unsigned char*>(bytes.data()),
                        reinterpret_cast<const unsigned char*>(base64.data()), static_cast<int>(base64.size()));
    // The decoder counts the bytes that only fill up the last group.
    const std::size_t filling = base64.size() - (base64.find_last_not_of('=') + 1);
    // Eight characters ending in two equals signs decode to 6 bytes, 2 of them filling, which
    // leaves 4. A valid last group has no more than two. An empty text passes here but fails in
    // RunCipher, which then finds no final block.
    if (size < 0 || filling > 2) throw std::invalid_argument("expected a text in Base64");
    bytes.resize(static_cast<std::size_t>(size) - filling);
    const auto text = RunCipher(bytes, key, iv, false);
    if (!text) throw std::invalid_argument("expected a text that was encrypted with this key");
    return *text;
}

}  // namespace Velmora
