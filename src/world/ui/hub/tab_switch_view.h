#pragma once

#include <string>

#include "core/finder/object_identifier.h"
#include "engine/animation/animator.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"

namespace Velmora {

// The button of a tab. Its animator knows the flag "Active"; tutorials find it under the tab's id.
class TabSwitchView : public engine::Component {
public:
    engine::Event<const std::string&> Pressed;

    void Initialise(const std::string& tabID, const engine::SpriteRef& picture);
    const std::string& ID() const { return m_id; }
    void SetActive(bool isActive);
    bool IsActive() const { return m_isActive; }

    void OnPressed() { Pressed.Raise(m_id); }

private:
    engine::Ref<engine::Animator> m_animator;
    engine::Ref<engine::Image> m_image;
    engine::Ref<ObjectIdentifier> m_identifier;
    std::string m_id;
    bool m_isActive = false;
    DESCRIBE(TabSwitchView, (engine::Component), m_animator, m_image, m_identifier, OnPressed)
};

}  // namespace Velmora
