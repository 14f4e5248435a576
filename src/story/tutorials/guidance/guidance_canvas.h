#pragma once

#include <string_view>

#include "core/finder/object_request.h"
#include "engine/scene/camera.h"

namespace Velmora::Tutorial {

// The sheet that one kind of guidance is drawn on. It stays when scenes change; which camera it lies before and what it
// covers is its template's business.
class GuidanceCanvas {
public:
    explicit GuidanceCanvas(std::string_view templatePath);
    ~GuidanceCanvas();
    GuidanceCanvas(const GuidanceCanvas&) = delete;
    GuidanceCanvas& operator=(const GuidanceCanvas&) = delete;

    // Null when the template is missing or the game is ending.
    engine::Object* Get() const { return m_object; }
    void SetActive(bool isActive) const {
        if (m_object) m_object->SetActive(isActive);
    }
    // From a camera's view, 0 to 1, to the canvas's own units from its lower left corner.
    engine::Rect ToCanvas(const engine::Rect& viewport) const;

private:
    engine::Ref<engine::Object> m_object;
};

// Knows where on the screen an object is that may move, or be gone: then it is where it was last seen.
class DynamicScreenPositionProvider {
public:
    explicit DynamicScreenPositionProvider(ObjectRequest* request = nullptr) : m_request(request) {}
    // In pixels from the lower left corner.
    engine::Vec2 GetPosition();

private:
    engine::Ref<ObjectRequest> m_request;
    engine::Vec2 m_position;
};

}  // namespace Velmora::Tutorial
