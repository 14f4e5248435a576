/*
 * Finds the screen rectangles of named things in a hidden object picture. A factory entry picks
 * this provider for objects whose first child holds the scene's items. ParseParameters must run
 * first, since it fills the name list that the rectangle lookup walks through.
 */
#include "hidden_object/view/hog_object_position_provider.h"

#include "core/utils/log_utils.h"
#include "engine/ui/sprite_renderer.h"
#include "hidden_object/view/scene_items_container.h"
#include "story/tutorials/guidance/screen_masking_system.h"

namespace Velmora::HiddenObject {

namespace {

// Asked for the picture's place in the scene, it works on the picture.
const bool k_isRegistered = ObjectPositionProviderFactory::Register(20, [](engine::Object& object) {
    // Only the first child is looked at; returning null declines the object.
    engine::Object* picture = object.Children().empty() ? nullptr : object.Children().front();
    return picture && picture->Get<SceneItemsContainer>() ? std::make_unique<HOGObjectPositionProvider>(*picture)
                                                          : nullptr;
});

}  // namespace

void HOGObjectPositionProvider::ParseParameters(const StringDictionary& parameters) {
    ObjectPositionProvider::ParseParameters(parameters);
    // Names from an earlier call are dropped, even when the new parameters have no "Objects"
    // entry.
    m_objectNames.clear();
    const auto names = parameters.find("Objects");
    if (names == parameters.end()) return;
    const std::string& list = names->second;
    // For "brass_key:trunk" the pieces are 0 to 9 and 10 to 15, and begin = 16 ends the loop.
    // Allowing begin to equal the size means an empty list or a trailing colon also gets the
    // warning.
    for (std::size_t begin = 0; begin <= list.size();) {
        const std::size_t end = std::min(list.find(':', begin), list.size());
        if (end == begin) LogUtils::WarningLog("malformed object name");
        else m_objectNames.push_back(list.substr(begin, end - begin));
        begin = end + 1;
    }
}

std::vector<RectDefinition> HOGObjectPositionProvider::GetViewportRectsForObject(engine::Object& object,
                                                                                 const engine::Camera& camera) const {
    std::vector<RectDefinition> rects;
    for (const std::string& name : m_objectNames) {
        const engine::Object* view = object.FindChild(name + "/HiddenView");
        // Unknown names are skipped silently, so there may be fewer rectangles than names and
        // indexes need not match.
        if (!view) continue;
        // A mask set up on the view takes precedence over the sprite's bounds and brings its own
        // corner rounding.
        if (const auto* maskable = view->Get<MaskableObject>()) {
            rects.push_back(Projected(maskable->WorldMaskingRectangle(), camera));
            rects.back().CornerFraction = maskable->CornerFraction();
        } else if (const auto* sprite = view->Get<engine::SpriteRenderer>()) {
            rects.push_back(Projected(sprite->Bounds(), camera));
        }
    }
    return rects;
}

bool HOGObjectPositionProvider::CanHandleSceneObject(const engine::Object& object) const {
    return object.Get<engine::SpriteRenderer>() != nullptr;
}

}  // namespace Velmora::HiddenObject
