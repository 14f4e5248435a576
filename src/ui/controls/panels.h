#pragma once

#include <vector>

#include "engine/animation/animator.h"
#include "engine/ui/toggle.h"

namespace Velmora::UI {

// A panel that folds open and shut, as its animator's flag "Open" says.
class AccordionController : public engine::Component {
public:
    engine::Event<bool> onAccordionToggled;

    void Toggle();
    // Tells nobody.
    void Close();
    bool IsOpen() const;

protected:
    void OnCreated() override;

private:
    static constexpr const char* k_open = "Open";
    engine::Ref<engine::Animator> m_animator;
    DESCRIBE(AccordionController, (engine::Component), m_animator, Toggle, Close)
};

// Shows one of several objects. Its tabs are toggles that call Select with their number.
class UITabsController : public engine::Component {
public:
    // From 0. Beyond the last nothing is shown.
    void Select(int index);

protected:
    void OnStart() override;

private:
    std::vector<engine::Ref<engine::Object>> tabbedObjects;
    std::vector<engine::Ref<engine::Toggle>> m_tabs;  // in the same order; only the chosen one is on
    engine::Ref<engine::Toggle> defaultToggle;
    DESCRIBE(UITabsController, (engine::Component), tabbedObjects, m_tabs, defaultToggle, Select)
};

}  // namespace Velmora::UI
