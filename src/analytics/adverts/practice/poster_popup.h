#pragma once

#include <functional>
#include <string>

#include "core/popups/abstract_popup_controller.h"
#include "engine/ui/image.h"
#include "ui/text/localised_text.h"

namespace Velmora {

// What hangs on the village's wall: a picture that fills the screen, and one line.
struct Poster {
    engine::SpriteRef picture;
    std::string text;  // a key
    DESCRIBE(Poster, (), picture, text)
};

// Shows a poster for some seconds, and how many are left. It closes by itself at the end; who closes it earlier has not
// watched it.
class PosterPopup : public AbstractPopupController {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/Popups/PosterPopup";

    // Tells once, when the poster has left the screen.
    void Setup(const Poster& poster, float seconds, std::function<void(bool wasWatched)> onEnd);
    void Launch() override;
    engine::Event<> OnTouched;
    void OnPosterPressed() { OnTouched.Raise(); }

protected:
    void Update() override;
    void OnDestroying() override { Tell(); }

private:
    void ShowTime();
    void Tell();

    engine::Ref<engine::Image> m_picture;
    engine::Ref<UI::LocalisedText> m_text;
    engine::Ref<engine::Image> m_clock;  // is filled as the time passes
    engine::Ref<engine::Label> m_secondsText;
    float m_seconds = 0;  // in all
    float m_secondsLeft = 0;
    std::function<void(bool)> m_onEnd;
    DESCRIBE(PosterPopup, (AbstractPopupController), m_picture, m_text, m_clock, m_secondsText, OnPosterPressed)
};

}  // namespace Velmora
