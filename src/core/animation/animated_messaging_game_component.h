#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/animation/clip.h"
#include "engine/base/ordered_map.h"
#include "engine/scene/component.h"

namespace Velmora {

// Passes the events of an object's clips on to handlers that others have registered by name, as the board does for
// particle effects.
class AnimatedMessagingGameComponent : public engine::Component {
public:
    using MessageCallback = std::function<void(const engine::AnimationEvent&, engine::Object& invokingObject,
                                               const engine::Vec3& position)>;
    using MessageCallbacks = engine::OrderedMap<std::string, MessageCallback>;

    // Many objects share one map; handlers added to it later count for all.
    void RegisterMessageCallbacks(std::shared_ptr<const MessageCallbacks> callbacks) {
        m_messageCallbacks = std::move(callbacks);
    }
    void BroadcastMessageToChildren(const std::string& methodName) { GetObject().Call(methodName, nullptr, true); }

    // What clips call; the event's text names the handler.
    void TriggerEvent(const engine::AnimationEvent& event) { TriggerEvent(event, GetObject()); }
    void TriggerEvent(const engine::AnimationEvent& event, engine::Object& invokingObject,
                      const engine::Vec3& position = {});

private:
    std::shared_ptr<const MessageCallbacks> m_messageCallbacks;

    DESCRIBE(AnimatedMessagingGameComponent, (engine::Component), BroadcastMessageToChildren,
             (void(const engine::AnimationEvent&))TriggerEvent)
};

// Makes the events with which clips ask the board for particle effects.
class AnimationEventHelpers {
public:
    static constexpr const char* k_createParticleFX = "createParticleFX";
    static constexpr const char* k_createChildParticleFX = "createChildParticleFX";
    static constexpr const char* k_createChildParticleFXWithPosition = "createChildParticleFXWithPosition";

    static engine::AnimationEvent CreatePFXEvent(engine::TemplateLink effect) {
        return {k_createParticleFX, 0, std::move(effect)};
    }
    static engine::AnimationEvent CreateChildPFXEvent(engine::TemplateLink effect) {
        return {k_createChildParticleFX, 0, std::move(effect)};
    }
    static engine::AnimationEvent CreateChildPFXWithPositionEvent(engine::TemplateLink effect) {
        return {k_createChildParticleFXWithPosition, 0, std::move(effect)};
    }
};

}  // namespace Velmora
