/*
 * Shows one boost as locked, for purchase, available or active. The owner passes the amount first
 * and then the state, since the unlimited flag is only stored until the state is set.
 */
#pragma once

#include "engine/scene/object.h"
#include "engine/ui/label.h"

namespace Velmora::MatchThree {

// The place of one boost beside the board, with how many the player has.
class BoostDisplay : public engine::Component {
public:
    enum class VisualState { Locked, Purchase, Available, Active };

    void SetAmount(int amount, bool isUnlimited);
    void SetVisualState(VisualState state);
    // Read from the picture itself, so it follows the last SetVisualState, and is false without a
    // selected image.
    bool IsPicked() const { return m_selectedImage && m_selectedImage->IsActive(); }

private:
    engine::Ref<engine::Object> m_icon;
    engine::Ref<engine::Object> m_lockedObject;
    engine::Ref<engine::Object> m_infiniteObject;
    engine::Ref<engine::Object> m_countObject;
    engine::Ref<engine::Label> m_countLabel;
    engine::Ref<engine::Object> m_purchaseObject;
    engine::Ref<engine::Object> m_selectedImage;
    bool m_isUnlimited = false;
    DESCRIBE(BoostDisplay, (engine::Component), m_icon, m_lockedObject, m_infiniteObject, m_countObject, m_countLabel,
             m_purchaseObject, m_selectedImage)
};

}  // namespace Velmora::MatchThree
