/*
 * Looks up a clip event's text in the shared handler map and calls what it finds with the event,
 * the object and the position.
 */
#include "core/animation/animated_messaging_game_component.h"

namespace Velmora {

REGISTER_COMPONENT(AnimatedMessagingGameComponent);

void AnimatedMessagingGameComponent::TriggerEvent(const engine::AnimationEvent& event, engine::Object& invokingObject,
                                                  const engine::Vec3& position) {
    // Without a map or a matching handler the event is dropped silently.
    const auto* callback = m_messageCallbacks ? m_messageCallbacks->Find(event.text) : nullptr;
    if (callback) (*callback)(event, invokingObject, position);
}

}  // namespace Velmora
