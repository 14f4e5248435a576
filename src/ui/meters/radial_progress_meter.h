/*
 * Declares the common face of progress meters and two discs behind it. SetProgress is the one way
 * in: it stores the value, clamped, and brings the pictures up to date, and each subclass adds its
 * own part on top of its base's.
 */
#pragma once

#include "engine/ui/image.h"

namespace Velmora::UI {

// Anything that shows a progress from 0 to 1.
class ProgressMeter : public engine::Component {
public:
    virtual float Progress() const = 0;
    virtual void SetProgress(float progress) = 0;
};

// A disc that fills clockwise.
class RotaryProgressMeter : public ProgressMeter {
public:
    void Show() { GetObject().SetActive(true); }
    void Hide() { GetObject().SetActive(false); }
    void SetPosition(engine::Vec2 position) { GetObject().SetAnchoredPosition(position); }
    // The clamped value, which may differ from what was passed in: 1.2 reads back as 1.
    float Progress() const override { return m_progress; }
    void SetProgress(float progress) override;

protected:
    // The call is virtual, so a RadialProgressMeter also gets the pictures that suit its starting
    // progress.
    void OnCreated() override { SetProgress(m_progress); }

    engine::Ref<engine::Image> m_fillImage;  // filled radially
    // Change it through SetProgress, or the disc will not follow.
    float m_progress = 0;

private:
    DESCRIBE(RotaryProgressMeter, (engine::Component), m_fillImage, m_progress, SetProgress)
};

// One that changes its pictures when it is complete.
class RadialProgressMeter : public RotaryProgressMeter {
public:
    void SetProgress(float progress) override;

private:
    engine::Ref<engine::Image> m_backgroundImage;
    engine::Ref<engine::Image> m_iconImage;
    engine::SpriteRef m_commonBackground, m_commonIcon, m_commonFill;
    engine::SpriteRef m_completeBackground, m_completeIcon, m_completeFill;
    DESCRIBE(RadialProgressMeter, (RotaryProgressMeter), m_backgroundImage, m_iconImage, m_commonBackground,
             m_commonIcon, m_commonFill, m_completeBackground, m_completeIcon, m_completeFill)
};

}  // namespace Velmora::UI
