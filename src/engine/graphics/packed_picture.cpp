/*
 * Packs pixels as a head with a mark and the size, followed by zstd data, and reads them back in
 * two steps. FromBytes checks the head alone and keeps a view of the rest, so the caller's bytes
 * must outlive the PackedPicture. Unpack then decompresses into memory that the caller provides.
 */
#include "engine/graphics/packed_picture.h"

#include <array>
#include <cstring>
#include <stdexcept>

#include <zstd.h>

namespace engine {

namespace {

struct Head {
    std::array<char, 8> mark;
    std::int32_t width, height;
};
constexpr std::array<char, 8> k_mark{'P', 'I', 'C', 'T', 'U', 'R', 'E', '1'};
// Two sides at this limit make 1073741824 bytes in SizeOf, which still fits 32 bits.
constexpr std::int32_t k_largestSide = 16384;

std::size_t SizeOf(int width, int height) {
    return static_cast<std::size_t>(width) * static_cast<std::size_t>(height) * 4;
}

}  // namespace

std::string PackedPicture::Pack(int width, int height, const std::uint8_t* pixels) {
    // Higher levels take much longer and save little.
    constexpr int k_level = 9;
    const std::size_t size = SizeOf(width, height);
    // Room for the worst case; the string is cut to its true length at the end.
    std::string bytes(sizeof(Head) + ZSTD_compressBound(size), '\0');
    const Head head{k_mark, width, height};
    std::memcpy(bytes.data(), &head, sizeof head);
    const std::size_t length =
        ZSTD_compress(bytes.data() + sizeof head, bytes.size() - sizeof head, pixels, size, k_level);
    if (ZSTD_isError(length)) throw std::runtime_error(ZSTD_getErrorName(length));
    bytes.resize(sizeof head + length);
    return bytes;
}

std::optional<PackedPicture> PackedPicture::FromBytes(std::string_view bytes) {
    Head head;
    if (bytes.size() < sizeof head) return std::nullopt;
    std::memcpy(&head, bytes.data(), sizeof head);
    const auto isSide = [](std::int32_t length) { return length > 0 && length <= k_largestSide; };
    if (head.mark != k_mark || !isSide(head.width) || !isSide(head.height)) return std::nullopt;
    return PackedPicture(head.width, head.height, bytes.substr(sizeof head));
}

bool PackedPicture::Unpack(std::uint8_t* pixels) const {
    const std::size_t size = SizeOf(m_width, m_height);
    // An error code of zstd is a huge number that can't equal the size, so errors and content that
    // is too short both give false.
    return ZSTD_decompress(pixels, size, m_content.data(), m_content.size()) == size;
}

}  // namespace engine
