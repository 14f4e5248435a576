/*
 * Hands out a waiter that remembers when loading began, and shows the picture at once or with an
 * animation once the waiter commits it.
 */
#include "ui/controls/loadable_image.h"

namespace Velmora::UI {

REGISTER_COMPONENT(LoadableImage);

LoadableImageWaiter::LoadableImageWaiter(engine::Vec2 dimensions, Callback onLoaded)
    : StartTime(engine::Time::RealNow()), Dimensions(dimensions), m_onLoaded(std::move(onLoaded)) {}

LoadableImageWaiter LoadableImage::StartLoading() {
    // The waiter holds a reference that is checked on arrival, so a picture that comes after the
    // image has gone is dropped.
    return {Dimensions(), [self = engine::Ref(this)](auto texture, const LoadableImageWaiter& waiter) {
                if (self) self->FinishedLoading(std::move(texture), waiter);
            }};
}

void LoadableImage::FinishedLoading(std::shared_ptr<engine::Texture> texture, const LoadableImageWaiter& waiter) {
    // With the default threshold of 0.1, a picture that took 0.05 seconds triggers "Show"; one
    // that took exactly 0.1 triggers "Present".
    SetImage(std::move(texture), engine::Time::RealNow() - waiter.StartTime < m_secondsAnimationThreshold);
}

void LoadableImage::SetImage(std::shared_ptr<engine::Texture> texture, bool instant) {
    if (m_image) m_image->SetTexture(std::move(texture));
    if (m_animator) m_animator->SetTrigger(instant ? "Show" : "Present");
}

}  // namespace Velmora::UI
