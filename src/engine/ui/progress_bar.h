#pragma once

#include "engine/scene/component.h"

namespace engine {

// Stretches a part over as much of its parent as the value says. Animations move the value.
class ProgressBar : public Component {
public:
    float Value() const { return m_value; }
    void SetValue(float value);

    // Sliders fill their tracks in the same way.
    static void Fill(Object& part, float amount);

protected:
    void OnCreated() override { Show(); }
    void LateUpdate() override;

private:
    void Show();

    float m_value = 0;  // 0 to 1
    float m_shownValue = -1;
    Ref<Object> m_fill;
    DESCRIBE(ProgressBar, (Component), m_value, m_fill, SetValue)
};

}  // namespace engine
