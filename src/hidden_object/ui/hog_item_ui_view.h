#pragma once

#include <string>

#include "core/finder/object_identifier.h"
#include "engine/animation/animator.h"
#include "engine/scene/drawable.h"
#include "ui/text/localised_text.h"

namespace Velmora::HiddenObject {

// One name in the list of things to find. When its thing has arrived the next name takes its place.
class HOGItemUIView : public engine::Component {
public:
    void Setup(const std::string& itemId, float outOfSightAlpha);
    void SetToActive() { SetInUse(true); }
    void SetToInactive() { SetInUse(false); }
    // While the thing lies outside the view.
    void SetTransparent(bool isTransparent);
    // Empty: nothing comes after it.
    void PlaySwapAnimation(const std::string& nextItemId);
    // What the clip calls when the old name is gone.
    void OnDismissAnimationComplete();

    static std::string ConstructTextKeyFromItemName(const std::string& itemId);
    static std::string GetObjectIdentifierForItemID(const std::string& itemId) { return "Objective" + itemId; }

private:
    void SetInUse(bool isInUse);
    void SetItemNameFromItemID(const std::string& itemId) const;
    void SetObjectIdentifierKey(const std::string& itemId) const;

    engine::Ref<engine::Animator> m_animator;
    engine::Ref<engine::Object> m_frame;
    engine::Ref<UI::LocalisedText> m_itemName;
    engine::Ref<engine::CanvasGroup> m_canvasGroup;
    engine::Ref<ObjectIdentifier> m_objectIdentifier;
    std::string m_nextItemId;
    float m_outOfSightAlpha = 1;
    DESCRIBE(HOGItemUIView, (engine::Component), m_animator, m_frame, m_itemName, m_canvasGroup, m_objectIdentifier,
             OnDismissAnimationComplete)
};

}  // namespace Velmora::HiddenObject
