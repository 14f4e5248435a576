#pragma once

#include <functional>
#include <memory>

#include "engine/animation/animator.h"
#include "engine/ui/raw_image.h"

namespace Velmora::UI {

// Waits for a picture on behalf of an image. Whoever loads it keeps the waiter and commits the picture in the end.
class LoadableImageWaiter {
public:
    using Callback = std::function<void(std::shared_ptr<engine::Texture>, const LoadableImageWaiter&)>;
    LoadableImageWaiter(engine::Vec2 dimensions, Callback onLoaded);

    double StartTime;         // on the real clock
    engine::Vec2 Dimensions;  // how large the picture will be shown
    void Commit(std::shared_ptr<engine::Texture> texture) const { m_onLoaded(std::move(texture), *this); }

private:
    Callback m_onLoaded;
};

// An image whose picture comes later. What comes quickly is simply there; what took its time fades in, so that it does
// not startle.
class LoadableImage : public engine::Component {
public:
    engine::Vec2 Dimensions() const { return GetObject().Size(); }
    // The image may go before its picture comes.
    LoadableImageWaiter StartLoading();
    void SetImage(std::shared_ptr<engine::Texture> texture, bool instant);

private:
    void FinishedLoading(std::shared_ptr<engine::Texture> texture, const LoadableImageWaiter& waiter);

    double m_secondsAnimationThreshold = 0.1;
    engine::Ref<engine::Animator> m_animator;  // with the triggers "Show" and "Present"
    engine::Ref<engine::RawImage> m_image;
    DESCRIBE(LoadableImage, (engine::Component), m_secondsAnimationThreshold, m_animator, m_image)
};

}  // namespace Velmora::UI
