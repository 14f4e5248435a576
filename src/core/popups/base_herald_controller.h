#pragma once

#include <functional>
#include <optional>
#include <string>

#include "core/animation/animated_game_component.h"
#include "core/popups/held_overlay.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"

namespace Velmora {

// A banner over the whole screen that announces a chapter or an episode, until the player accepts it.
// Its animator knows the triggers "Play" and "Exit"; only the end of "Exit" is waited for.
class BaseHeraldController : public engine::Component {
public:
    void Init();
    // A text in the player's language.
    void SetText(const std::string& text);
    void Activate() { GetObject().SetActive(true); }
    void Deactivate() { GetObject().SetActive(false); }

    engine::Routine PlayHeraldRoutine();
    virtual engine::Routine ShowHerald();
    virtual engine::Routine HideHerald();

protected:
    engine::Inject<PopupManager> m_popupManager;  // whose dim sheet lies behind the banner
    engine::Ref<AnimatedGameComponent> m_animatedGameComponent;

private:
    std::function<void()> OnAccept;
    engine::Ref<AbstractPopupController> m_putAway;  // was open before the banner, and comes back after it
    std::optional<HeldOverlay> m_darkness;
    engine::Ref<engine::Label> HeraldText;
    engine::Ref<engine::Button> AcceptButton;
    DESCRIBE(BaseHeraldController, (engine::Component), HeraldText, AcceptButton)
};

}  // namespace Velmora
