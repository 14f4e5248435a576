#pragma once

#include "world/scene/world_builder_ui.h"

namespace Velmora {

// Keeps the interface out of the picture, and the camera in the game's hands, for as long as it lives. Several may live
// at a time. Whatever ends the routine that holds one, the player gets his buttons back.
class HiddenInterface {
public:
    explicit HiddenInterface(IWorldBuilderUI* ui) : m_ui(ui) {
        if (ui) ui->PushUIMode(WorldBuilderUIMode::UIHiddenMode, true);
    }
    ~HiddenInterface() {
        // None when the scene has ended. At home the player may move the world again; others who hide it go on.
        if (m_ui) m_ui->PopUIMode(WorldBuilderUIMode::UIHiddenMode, true);
    }
    HiddenInterface(const HiddenInterface&) = delete;
    HiddenInterface& operator=(const HiddenInterface&) = delete;

private:
    engine::Ref<IWorldBuilderUI> m_ui;
};

}  // namespace Velmora
