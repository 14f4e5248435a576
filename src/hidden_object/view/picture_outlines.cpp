/*
 * Gives a sprite a touch outline by looking for visible pixels in the image page it was cut from.
 * The part of the sprite's name before the last slash selects a folder index, the rest selects the
 * picture, and the index gives its page and place. Indexes and decoded pages stay in m_folders, so
 * sprites that share a page cost one read. If a step on the way to the pixels fails, the sprite's
 * bounds are used as a box.
 */
#include "hidden_object/view/picture_outlines.h"

#include <array>
#include <limits>

#include "engine/base/files.h"
#include "engine/base/log.h"
#include "hidden_object/view/touch_collider.h"

namespace Velmora::HiddenObject {

using engine::Vec2;

namespace {

engine::Path PicturesFolder() { return engine::Folders::Content() / "pictures"; }

}  // namespace

PictureOutlines::Folder& PictureOutlines::Open(const std::string& name) {
    // The entry is made before the file is read, so a missing or broken index is remembered as an
    // empty one and isn't tried again for the next sprite of the folder.
    const auto [entry, isNew] = m_folders.try_emplace(name);
    if (!isNew) return entry->second;
    const engine::Path path = PicturesFolder() / (name + ".json");
    const auto text = engine::Files::Read(path);
    if (!text) return entry->second;
    try {
        engine::JsonReader(path.string()).Read(entry->second.index, engine::ParseJson(*text, path.string()));
    } catch (const std::exception& exception) { engine::Log::Exception("reading the outlines of pictures", exception); }
    return entry->second;
}

std::vector<Vec2> PictureOutlines::Find(const engine::Sprite& sprite) {
    const engine::Rect bounds = sprite.Bounds();
    const auto slash = sprite.name.rfind('/');
    if (slash == std::string::npos) return TouchCollider::Box(bounds);
    Folder& folder = Open(sprite.name.substr(0, slash));
    const engine::PictureIndex::Picture* picture = folder.index.pictures.Find(sprite.name.substr(slash + 1));
    if (!picture || picture->page < 0 || picture->page >= static_cast<int>(folder.index.pages.size()))
        return TouchCollider::Box(bounds);

    // A page that can't be read keeps its empty entry, so it too is tried once.
    auto [page, isNew] = folder.pages.try_emplace(picture->page);
    if (isNew) {
        const auto& file = folder.index.pages[static_cast<std::size_t>(picture->page)].file;
        if (const auto bytes = engine::Files::Read(PicturesFolder() / file))
            page->second = engine::Bitmap::FromBytes(*bytes);
    }
    if (!page->second) return TouchCollider::Box(bounds);
    // Files count from the top.
    const engine::Rect& place = picture->place;
    // The index measures from the top edge and Around from the bottom. On a page 1024 high, a
    // place with y 100 and height 50 starts at 1024 - 100 - 50 = 874.
    const float bottom = static_cast<float>(page->second->height) - place.y - place.height;
    auto points = Around(*page->second, {place.x, bottom, place.width, place.height});
    // Scales pixels to the sprite's units: x 50 in a place 100 wide lands halfway across the
    // bounds.
    for (Vec2& point : points) point = bounds.Min() + point * bounds.Size() / place.Size();
    // Fewer than three points enclose nothing a finger could be inside of.
    return points.size() > 2 ? points : TouchCollider::Box(bounds);
}

// The farthest visible pixel in each of sixteen directions: close enough for a finger.
std::vector<Vec2> PictureOutlines::Around(const engine::Bitmap& bitmap, const engine::Rect& pixels) {
    constexpr int k_directions = 16;
    constexpr int k_step = 2;
    constexpr float k_visibleAlpha = 0.4f;
    struct Farthest {
        Vec2 direction;
        float distance = std::numeric_limits<float>::lowest();
        Vec2 point;
    };
    std::array<Farthest, k_directions> all;
    for (int i = 0; i < k_directions; ++i) {
        const float angle = static_cast<float>(i) * 2 * 3.14159265f / k_directions;
        all[static_cast<std::size_t>(i)].direction = {std::cos(angle), std::sin(angle)};
    }
    bool isAnyVisible = false;
    for (int y = 0; y < static_cast<int>(pixels.height); y += k_step) {
        for (int x = 0; x < static_cast<int>(pixels.width); x += k_step) {
            if (bitmap.At(static_cast<int>(pixels.x) + x, static_cast<int>(pixels.y) + y).a < k_visibleAlpha) continue;
            isAnyVisible = true;
            const Vec2 point{static_cast<float>(x), static_cast<float>(y)};
            for (Farthest& farthest : all) {
                // The projection on the direction, not the distance from the corner, so the points
                // found are extremes and form a shape without dents, in order of rising angle.
                const float distance = point.x * farthest.direction.x + point.y * farthest.direction.y;
                if (distance > farthest.distance) farthest = {farthest.direction, distance, point};
            }
        }
    }
    std::vector<Vec2> points;
    if (!isAnyVisible) return points;
    for (const Farthest& farthest : all) {
        // Neighbouring directions often share their farthest pixel, above all at sharp corners.
        // The check after the loop does the same where the ring closes.
        if (points.empty() || !(points.back() == farthest.point)) points.push_back(farthest.point);
    }
    if (points.size() > 1 && points.front() == points.back()) points.pop_back();
    return points;
}

}  // namespace Velmora::HiddenObject
