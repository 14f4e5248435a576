#pragma once

#include "backend/client/game_manager_service.h"
#include "engine/animation/animator.h"
#include "ui/text/localised_text.h"

namespace Velmora {

// Shows who the player is at the backend, and copies that when it is tapped: whoever asks for help is asked for it.
// Nobody sees it while the backend doesn't know him. Its animator answers a tap with "Copied".
class PlayerIdRow : public engine::Component {
public:
    void OnUserIDButtonPressed();

protected:
    void OnCreated() override;

private:
    engine::Ref<UI::LocalisedText> m_text;
    engine::Inject<GameManagerService> m_gameManagerService;
    DESCRIBE(PlayerIdRow, (engine::Component), m_text, OnUserIDButtonPressed)
};

}  // namespace Velmora
