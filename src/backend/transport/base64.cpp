/*
 * Encodes bytes as Base64 text with OpenSSL, in one go and without line breaks.
 */
#include "backend/transport/base64.h"

#include <openssl/evp.h>

namespace Velmora {

std::string ToBase64(std::string_view bytes) {
    // Each started group of three bytes takes four characters, and EVP_EncodeBlock adds a closing
    // zero: 4 bytes need 8 + 1.
    std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');
    const int length =
        EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()),
                        reinterpret_cast<const unsigned char*>(bytes.data()), static_cast<int>(bytes.size()));
    // Drops that zero from the text.
    text.resize(static_cast<std::size_t>(length));
    return text;
}

}  // namespace Velmora
