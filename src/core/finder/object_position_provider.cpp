/*
 * Turns an object into rectangles and a point in a camera's view. ParseParameters sets the anchor
 * and the child policy; a query then collects the object and the children that count, asks a
 * virtual method for the rectangles of each, and joins them if the policy says so. No positions
 * are stored, so each answer reflects where the object is at that moment. Subclasses replace the
 * shape and the choice of children, and the factory picks a provider by asking its makers in
 * ascending order.
 */
#include "core/finder/object_position_provider.h"

#include <algorithm>
#include <charconv>

#include "core/utils/log_utils.h"
#include "engine/scene/drawable.h"
#include "engine/ui/sprite_renderer.h"

namespace Velmora {

namespace {

// Spaces around the number are dropped, and the rest must be a number to its last character: " 12
// " gives 12, while "12px" and an empty text fail.
template <class Number>
bool ReadNumber(std::string_view text, Number& number) {
    while (text.starts_with(' ')) text.remove_prefix(1);
    while (text.ends_with(' ')) text.remove_suffix(1);
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    return error == std::errc{} && end == text.data() + text.size();
}

// Splits at the first comma, so "0.5, 1" gives 0.5 and 1, while "1,2,3" fails because "2,3" is not
// one number.
template <class Number>
std::optional<std::pair<Number, Number>> ReadPair(std::string_view text) {
    const auto comma = text.find(',');
    Number x{}, y{};
    if (comma == text.npos || !ReadNumber(text.substr(0, comma), x) || !ReadNumber(text.substr(comma + 1), y)) {
        return std::nullopt;
    }
    return std::pair(x, y);
}

// By its name or its number.
template <class Enum>
std::optional<Enum> ReadEnum(std::string_view text) {
    if (const auto named = engine::EnumFromName<Enum>(text)) return named;
    int number = 0;
    // The number is not compared with the enumerators. For anchors, Vector2FromAnchorPoint checks
    // the range.
    return ReadNumber(text, number) ? std::optional(static_cast<Enum>(number)) : std::nullopt;
}

}  // namespace

void ObjectPositionProvider::ParseParameters(const StringDictionary& parameters) {
    // The anchor goes back to the centre, 0.5 and 0.5, at every parse, while ChildPolicy keeps its
    // value when its parameter is absent.
    Anchor = Vector2FromAnchorPoint(AnchorPoint::MidCenter);
    if (const std::string* anchor = parameters.Find("Anchor")) {
        // "0.5,1" is neither a name nor a whole number, so it goes on to be read as a pair. If
        // that fails too, the centre stays.
        if (const auto point = ReadEnum<AnchorPoint>(*anchor)) Anchor = Vector2FromAnchorPoint(*point);
        else Anchor = TryParseVector2FromString(*anchor).value_or(Anchor);
    }
    if (const std::string* policy = parameters.Find("ChildPolicy")) {
        ChildPolicy = ReadEnum<ChildInclusionPolicy>(*policy).value_or(ChildInclusionPolicy::Encapsulate);
    }
}

engine::Vec2 ObjectPositionProvider::GetViewportPosition(const engine::Camera& camera) const {
    const engine::Rect bounds = GetBoundingRectangle(GetViewportRects(camera));
    // The anchor is a fraction of the bounds: with a lower left corner at 0.2, 0.4, a size of 0.2
    // by 0.1 and TopCenter (0.5, 1), the result is 0.3, 0.5.
    return bounds.Min() + bounds.Size() * Anchor;
}

std::vector<RectDefinition> ObjectPositionProvider::GetViewportRects(const engine::Camera& camera) const {
    std::vector<RectDefinition> rects;
    for (engine::Object* object : GetObjectsToInclude()) {
        for (const RectDefinition& rect : GetViewportRectsForObject(*object, camera)) rects.push_back(rect);
    }
    // This gives exactly one rectangle even when nothing was collected; it is then a default one.
    if (ChildPolicy == ChildInclusionPolicy::Encapsulate) return {{GetBoundingRectangle(rects)}};
    return rects;
}

std::vector<engine::Object*> ObjectPositionProvider::GetObjectsToInclude() const {
    if (!m_sceneObject) return {};
    // The object itself is included without asking CanHandleSceneObject, which filters only what
    // lies below it.
    std::vector<engine::Object*> objects{m_sceneObject};
    if (ChildPolicy != ChildInclusionPolicy::None) AddValidChildObjectsToList(*m_sceneObject, objects);
    return objects;
}

void ObjectPositionProvider::AddValidChildObjectsToList(const engine::Object& parent,
                                                        std::vector<engine::Object*>& objects) const {
    for (engine::Object* child : parent.Children()) {
        if (CanHandleSceneObject(*child)) objects.push_back(child);
        // Goes on below a child that does not count, so a sprite under a plain group is still
        // found.
        AddValidChildObjectsToList(*child, objects);
    }
}

std::vector<RectDefinition> ObjectPositionProvider::GetViewportRectsForObject(engine::Object& object,
                                                                              const engine::Camera& camera) const {
    const engine::Vec2 point = camera.WorldToViewport(object.WorldPosition().XY());
    // A place without a shape becomes a rectangle of no width and height.
    return {{{point.x, point.y, 0, 0}}};
}

RectDefinition ObjectPositionProvider::Projected(const engine::Rect& worldRect, const engine::Camera& camera) {
    return {
        engine::Rect::FromCorners(camera.WorldToViewport(worldRect.Min()), camera.WorldToViewport(worldRect.Max()))};
}

engine::Vec2 ObjectPositionProvider::Vector2FromAnchorPoint(AnchorPoint point) {
    const int index = static_cast<int>(point);
    if (index < 0 || index > static_cast<int>(AnchorPoint::BottomRight)) return {};
    // The remainder is the column and the whole-number quotient the row. Rows count downwards
    // while the view's y goes up, hence the subtraction: TopRight, 2, gives 1, 1 and BottomLeft,
    // 6, gives 0, 0.
    return {static_cast<float>(index % 3) / 2, 1 - static_cast<float>(index / 3) / 2};
}

std::optional<engine::Vec2> ObjectPositionProvider::TryParseVector2FromString(std::string_view text) {
    if (const auto numbers = ReadPair<float>(text)) return engine::Vec2{numbers->first, numbers->second};
    LogUtils::WarningLog(fmt::format("malformed Vector2 {}", text));
    return std::nullopt;
}

std::optional<std::pair<int, int>> ObjectPositionProvider::Vector2IntFromString(std::string_view text) {
    if (const auto numbers = ReadPair<int>(text)) return numbers;
    LogUtils::WarningLog(fmt::format("malformed Vector2Int {}", text));
    return std::nullopt;
}

engine::Rect ObjectPositionProvider::GetBoundingRectangle(const std::vector<RectDefinition>& rects) {
    if (rects.empty()) return {};
    // Starting from the first rectangle, not from a default one, keeps a corner that belongs to no
    // object out of the union.
    engine::Rect bounds = rects.front().Rect;
    for (const RectDefinition& rect : rects) bounds = bounds.United(rect.Rect);
    return bounds;
}

std::vector<RectDefinition> UIObjectPositionProvider::GetViewportRectsForObject(engine::Object& object,
                                                                                const engine::Camera& camera) const {
    return {Projected(object.WorldBounds(), camera)};
}
bool UIObjectPositionProvider::CanHandleSceneObject(const engine::Object& object) const {
    return object.GetInParents<engine::Canvas>() != nullptr;
}

std::vector<RectDefinition> SpriteObjectPositionProvider::GetViewportRectsForObject(
    engine::Object& object, const engine::Camera& camera) const {
    if (const auto* sprite = object.Get<engine::SpriteRenderer>()) return {Projected(sprite->Bounds(), camera)};
    // Children without a renderer were filtered out before, so this concerns the provider's own
    // object.
    LogUtils::ErrorLog(fmt::format("{} has no sprite renderer", object.Path()));
    return {};
}
bool SpriteObjectPositionProvider::CanHandleSceneObject(const engine::Object& object) const {
    return object.Get<engine::SpriteRenderer>() != nullptr;
}

std::vector<std::pair<int, ObjectPositionProviderFactory::Maker>>& ObjectPositionProviderFactory::Makers() {
    // Built on first use, so Register works even when static initialisers in other source files
    // call it.
    static std::vector<std::pair<int, Maker>> makers{
        {30,
         [](engine::Object& object) -> std::unique_ptr<ObjectPositionProvider> {
             // Asked before sprites, so an object with both a canvas and a sprite renderer gets
             // the interface's provider.
             return object.GetInParents<engine::Canvas>() ? std::make_unique<UIObjectPositionProvider>(object)
                                                          : nullptr;
         }},
        {40,
         [](engine::Object& object) -> std::unique_ptr<ObjectPositionProvider> {
             return object.Get<engine::SpriteRenderer>() ? std::make_unique<SpriteObjectPositionProvider>(object)
                                                         : nullptr;
         }},
    };
    return makers;
}

bool ObjectPositionProviderFactory::Register(int order, Maker maker) {
    auto& makers = Makers();
    // Inserts before the first larger number, which keeps the list sorted and puts equal numbers
    // in order of registration: 35 lands between the two built-in makers, and another 30 after the
    // first.
    const auto later =
        std::find_if(makers.begin(), makers.end(), [order](const auto& entry) { return entry.first > order; });
    makers.insert(later, {order, std::move(maker)});
    return true;
}

std::unique_ptr<ObjectPositionProvider> ObjectPositionProviderFactory::CreateObjectPositionProviderForSceneObject(
    engine::Object& object) {
    for (const auto& [order, maker] : Makers()) {
        if (auto provider = maker(object)) return provider;
    }
    // The plain provider is the fallback, so callers never get null.
    return std::make_unique<ObjectPositionProvider>(object);
}

}  // namespace Velmora
