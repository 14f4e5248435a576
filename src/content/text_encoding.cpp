/*
 * Picks the decoding by the mark at the start of the bytes. UTF-16 goes through FromUtf16, which
 * joins the units into code points and has AppendUtf8 write each of them; everything else is
 * passed on without a check.
 */
#include "content/text_encoding.h"

#include <cstdint>

namespace Velmora::Content {

namespace {

void AppendUtf8(std::string& text, std::uint32_t letter) {
    // Six bits behind the lead byte's share: 0x20AC becomes E2 82 AC, with tail(6) giving 82 and
    // tail(0) giving AC.
    const auto tail = [letter](int shift) { return static_cast<char>(0x80 | (letter >> shift & 0x3F)); };
    if (letter < 0x80) {
        text += static_cast<char>(letter);
    } else if (letter < 0x800) {
        text += {static_cast<char>(0xC0 | letter >> 6), tail(0)};
    } else if (letter < 0x10000) {
        text += {static_cast<char>(0xE0 | letter >> 12), tail(6), tail(0)};
    } else {
        text += {static_cast<char>(0xF0 | letter >> 18), tail(12), tail(6), tail(0)};
    }
}

std::string FromUtf16(const std::string& bytes, bool isBigEndian) {
    const auto unitAt = [&](std::size_t i) {
        const auto first = static_cast<unsigned char>(bytes[i]), second = static_cast<unsigned char>(bytes[i + 1]);
        return static_cast<std::uint32_t>(isBigEndian ? first << 8 | second : second << 8 | first);
    };
    std::string text;
    // Starts behind the two bytes of the mark. A single byte left over at the end is dropped.
    for (std::size_t i = 2; i + 1 < bytes.size(); i += 2) {
        std::uint32_t letter = unitAt(i);
        const bool isHighHalf = letter >= 0xD800 && letter < 0xDC00;
        const std::uint32_t next = isHighHalf && i + 3 < bytes.size() ? unitAt(i + 2) : 0;
        if (next >= 0xDC00 && next < 0xE000) {
            // For D83D DE00 that is 0x10000 + 0xF400 + 0x200 = 0x1F600. The second half is used up
            // too, hence the extra step.
            letter = 0x10000 + ((letter - 0xD800) << 10) + (next - 0xDC00);
            i += 2;
        } else if (letter >= 0xD800 && letter < 0xE000) {
            // The unit after a lone first half isn't skipped, but read as a letter of its own.
            letter = 0xFFFD;  // half a letter
        }
        AppendUtf8(text, letter);
    }
    return text;
}

}  // namespace

std::string DecodeText(std::string bytes) {
    if (bytes.starts_with("\xEF\xBB\xBF")) return bytes.substr(3);
    if (bytes.starts_with("\xFF\xFE")) return FromUtf16(bytes, false);
    if (bytes.starts_with("\xFE\xFF")) return FromUtf16(bytes, true);
    return bytes;
}

}  // namespace Velmora::Content
