#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace Velmora {

// The backend's own way to escape texts in addresses: only letters, digits and !'()*~ stay, and of every other
// character the lower byte of its UTF-16 code remains.
class UrlUtils {
public:
    static std::string UrlEncode(std::string_view text);
    // Throws std::invalid_argument when two characters behind a "%" are no hexadecimal digits.
    static std::string UrlDecode(std::string_view text);
    // The bytes of the text as UTF-16, little end first: "A" is "4100".
    static std::string ToHexString(std::string_view text);
    static std::string FromHexString(std::string_view digits);
};

// Names and values of a query, in order; a name that was added several times holds its values joined by commas.
class HttpQueryStringCollection {
public:
    void Add(std::string name, std::string_view value);
    // "name=x%20y&page=2"
    std::string ToString() const;

private:
    std::vector<std::pair<std::string, std::string>> m_entries;
};

}  // namespace Velmora
