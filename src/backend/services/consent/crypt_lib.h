#pragma once

#include <string>
#include <string_view>

namespace Velmora {

// The cipher that the backend's web pages use for their addresses: AES in 256 bits with chained blocks. Keys and start
// values are texts; their bytes are cut or filled up with zeros.
class CryptLib {
public:
    // In Base64.
    static std::string Encrypt(std::string_view text, std::string_view key, std::string_view iv);
    // Throws std::invalid_argument when this is nothing that was encrypted with the same key.
    static std::string Decrypt(const std::string& base64, std::string_view key, std::string_view iv);
};

}  // namespace Velmora
