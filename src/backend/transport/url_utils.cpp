#include "backend/transport/url_utils.h"

#include <algorithm>
#include <charconv>
#include <stdexcept>

#include <fmt/format.h>

#include "engine/base/utf8.h"

namespace Velmora {

namespace {

std::vector<unsigned> ToUtf16(std::string_view text) {
    std::vector<unsigned> units;
    for (const char32_t character : engine::FromUtf8(text)) {
        if (character < 0x10000) {
            units.push_back(character);
            continue;
        }
        units.push_back(0xD800 + ((character - 0x10000) >> 10));
        units.push_back(0xDC00 + ((character - 0x10000) & 0x3FF));
    }
    return units;
}

std::string FromUtf16(const std::vector<unsigned>& units) {
    std::u32string characters;
    for (std::size_t i = 0; i < units.size(); ++i) {
        const bool isPair = units[i] >= 0xD800 && units[i] < 0xDC00 && i + 1 < units.size() && units[i + 1] >= 0xDC00 &&
                            units[i + 1] < 0xE000;
        if (isPair)
            characters += static_cast<char32_t>(0x10000 + ((units[i] - 0xD800) << 10) + (units[i + 1] - 0xDC00));
        else characters += static_cast<char32_t>(units[i]);
        i += isPair;
    }
    return engine::ToUtf8(characters);
}

unsigned ReadByte(std::string_view digits) {
    unsigned byte = 0;
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), byte, 16);
    if (error != std::errc{} || end != digits.data() + digits.size())
        throw std::invalid_argument("expected two hexadecimal digits, found \"" + std::string(digits) + "\"");
    return byte;
}

bool StaysAsItIs(unsigned unit) {
    if (unit >= 0x80) return false;
    const char letter = static_cast<char>(unit);
    return (letter >= 'A' && letter <= 'Z') || (letter >= 'a' && letter <= 'z') || (letter >= '0' && letter <= '9') ||
           std::string_view("!'()*~").find(letter) != std::string_view::npos;
}

}  // namespace

std::string UrlUtils::UrlEncode(std::string_view text) {
    std::string encoded;
    for (const unsigned unit : ToUtf16(text)) {
        if (StaysAsItIs(unit)) encoded += static_cast<char>(unit);
        else encoded += fmt::format("%{:02X}", unit & 0xFF);
    }
    return encoded;
}

std::string UrlUtils::UrlDecode(std::string_view text) {
    std::string decoded;
    while (!text.empty()) {
        if (text[0] != '%') {
            decoded += text[0];
            text.remove_prefix(1);
            continue;
        }
        if (text.size() < 3) break;
        decoded += FromHexString(std::string(text.substr(1, 2)) + "00");
        text.remove_prefix(3);
    }
    return decoded;
}

std::string UrlUtils::ToHexString(std::string_view text) {
    std::string digits;
    for (const unsigned unit : ToUtf16(text)) digits += fmt::format("{:02X}{:02X}", unit & 0xFF, unit >> 8);
    return digits;
}

std::string UrlUtils::FromHexString(std::string_view digits) {
    std::vector<unsigned> units;
    for (std::size_t i = 0; i + 4 <= digits.size(); i += 4)
        units.push_back(ReadByte(digits.substr(i, 2)) | ReadByte(digits.substr(i + 2, 2)) << 8);
    return FromUtf16(units);
}

void HttpQueryStringCollection::Add(std::string name, std::string_view value) {
    const auto known =
        std::find_if(m_entries.begin(), m_entries.end(), [&name](const auto& entry) { return entry.first == name; });
    if (known == m_entries.end()) m_entries.emplace_back(std::move(name), value);
    else known->second.append(",").append(value);
}

std::string HttpQueryStringCollection::ToString() const {
    std::string text;
    for (const auto& [name, value] : m_entries)
        text += (text.empty() ? "" : "&") + name + "=" + UrlUtils::UrlEncode(value);
    return text;
}

}  // namespace Velmora
