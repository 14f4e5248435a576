#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string_view>
#include <vector>

#include "core/utils/request_utils.h"
#include "engine/base/math.h"
#include "engine/scene/camera.h"
#include "engine/scene/object.h"

namespace Velmora {

// A rectangle that a screen mask cuts out. The camera's view goes from 0, 0 at the lower left to 1, 1.
struct RectDefinition {
    static constexpr float DefaultCornerFraction = 0.02f;
    engine::Rect Rect;
    bool Mask = false;
    float CornerFraction = DefaultCornerFraction;
};

// Tells where an object lies in a camera's view, now, for pointers and masks that follow it. This base knows only its
// place; others know the shapes of their kinds of objects.
class ObjectPositionProvider {
public:
    // Points of a rectangle, line by line from its upper left corner.
    enum class AnchorPoint {
        TopLeft,
        TopCenter,
        TopRight,
        MidLeft,
        MidCenter,
        MidRight,
        BottomLeft,
        BottomCenter,
        BottomRight,
    };
    DESCRIBE_NESTED_ENUM(AnchorPoint, TopLeft, TopCenter, TopRight, MidLeft, MidCenter, MidRight, BottomLeft,
                         BottomCenter, BottomRight)
    // Whether parts of the object count: not at all, each by itself, or all in one rectangle.
    enum class ChildInclusionPolicy { None, All, Encapsulate };
    DESCRIBE_NESTED_ENUM(ChildInclusionPolicy, None, All, Encapsulate)

    explicit ObjectPositionProvider(engine::Object& object) : m_sceneObject(&object) {}
    virtual ~ObjectPositionProvider() = default;

    engine::Object* SceneObject() const { return m_sceneObject; }
    engine::Vec2 Anchor;
    ChildInclusionPolicy ChildPolicy = ChildInclusionPolicy::None;

    // Reads the parameters "Anchor", a point's name or "x,y", and "ChildPolicy"; other kinds read more.
    void ParseRequest(const RequestInfo& request) { ParseParameters(request.Parameters.value_or(StringDictionary())); }
    void ParseQuery(std::string_view query) { ParseParameters(RequestUtils::StringDictionaryFromQuery(query)); }
    virtual void ParseParameters(const StringDictionary& parameters);

    engine::Vec2 GetViewportPosition(const engine::Camera& camera) const;
    std::vector<RectDefinition> GetViewportRects(const engine::Camera& camera) const;

    static engine::Vec2 Vector2FromAnchorPoint(AnchorPoint point);
    // None, with a warning, when the text is no "x,y".
    static std::optional<engine::Vec2> TryParseVector2FromString(std::string_view text);
    static std::optional<std::pair<int, int>> Vector2IntFromString(std::string_view text);
    static engine::Rect GetBoundingRectangle(const std::vector<RectDefinition>& rects);

protected:
    // The rectangles of one object alone.
    virtual std::vector<RectDefinition> GetViewportRectsForObject(engine::Object& object,
                                                                  const engine::Camera& camera) const;
    // Whether a part below the object counts.
    virtual bool CanHandleSceneObject(const engine::Object&) const { return true; }
    static RectDefinition Projected(const engine::Rect& worldRect, const engine::Camera& camera);

private:
    std::vector<engine::Object*> GetObjectsToInclude() const;
    void AddValidChildObjectsToList(const engine::Object& parent, std::vector<engine::Object*>& objects) const;

    engine::Ref<engine::Object> m_sceneObject;
};

// Parts of the interface: their rectangles.
class UIObjectPositionProvider : public ObjectPositionProvider {
public:
    using ObjectPositionProvider::ObjectPositionProvider;

protected:
    std::vector<RectDefinition> GetViewportRectsForObject(engine::Object& object,
                                                          const engine::Camera& camera) const override;
    bool CanHandleSceneObject(const engine::Object& object) const override;
};

// Sprites in the world: what they cover.
class SpriteObjectPositionProvider : public ObjectPositionProvider {
public:
    using ObjectPositionProvider::ObjectPositionProvider;

protected:
    std::vector<RectDefinition> GetViewportRectsForObject(engine::Object& object,
                                                          const engine::Camera& camera) const override;
    bool CanHandleSceneObject(const engine::Object& object) const override;
};

// Chooses the provider that knows an object's kind. Boards, hidden-object scenes and others add their own.
class ObjectPositionProviderFactory {
public:
    // Gives none for objects of other kinds.
    using Maker = std::function<std::unique_ptr<ObjectPositionProvider>(engine::Object&)>;
    // The interface is asked at 30 and sprites at 40; lower numbers come first.
    static bool Register(int order, Maker maker);
    static std::unique_ptr<ObjectPositionProvider> CreateObjectPositionProviderForSceneObject(engine::Object& object);

private:
    static std::vector<std::pair<int, Maker>>& Makers();
};

}  // namespace Velmora
