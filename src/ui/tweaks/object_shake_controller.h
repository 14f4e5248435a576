#pragma once

#include <vector>

#include "engine/animation/clip_player.h"

namespace Velmora::UI {

// Shakes its object with the clip that its player has, as when something heavy lands on the board.
class ObjectShakeController : public engine::Component {
public:
    virtual void Play() {
        auto* player = Get<engine::ClipPlayer>();
        if (player && !player->IsPlaying()) player->Play();
    }

private:
    DESCRIBE(ObjectShakeController, (engine::Component), Play)
};

// Everything in a scene that shakes together.
class ObjectShakeManager : public engine::Component {
public:
    const std::vector<engine::Ref<ObjectShakeController>>& ShakeControllers() const { return shakeControllers; }

private:
    std::vector<engine::Ref<ObjectShakeController>> shakeControllers;
    DESCRIBE(ObjectShakeManager, (engine::Component), shakeControllers)
};

}  // namespace Velmora::UI
