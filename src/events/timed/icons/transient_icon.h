#pragma once

#include <string>

#include "core/popups/popup_manager.h"
#include "engine/ui/image.h"
#include "ui/animated/ui_animated_game_component.h"
#include "ui/meters/timer_view.h"

namespace Velmora {

class WorldBuilderUIController;

// One of the small icons beside the world, for something that is on for a while. The plate under its picture says how
// long it lasts or how it stands, and a badge calls when something waits there. What it shows and what a tap opens is
// up to the component of its kind, which lies beside it in the template:
//
//     m_icon->ShowTimeUntil(m_league->EndDate());
//     m_icon->OnElementSelectedEvent.Add(this, &LeagueIcon::OpenPopup);
class TransientIcon : public UI::UIAnimatedGameComponent {
public:
    static constexpr const char* k_lastChanceKey = "I[LAST_CHANCE]";

    // The player wants to know more, and nothing else has the screen.
    engine::Event<> OnElementSelectedEvent;
    // The time that it shows has run out.
    engine::Event<>& TimeIsUpEvent() { return m_timer->TimerExpiredEvent; }
    // It has left the screen, and is about to be destroyed.
    engine::Event<TransientIcon&> OnDestroyedEvent;

    // The scheduler's key of the item, or the event's id.
    const std::string& ID() const { return m_id; }
    void SetID(const std::string& id) { m_id = id; }
    bool IsClosing() const { return m_isClosing; }
    // Whether it is there also between two runs of its item.
    bool StaysBetweenRuns() const { return m_staysBetweenRuns; }

    // --- for its panel
    // Moves to another place and keeps where it is seen, so that it can glide there.
    void GlideTo(engine::Object& place);
    void Close();

    // --- what it says
    void ShowPicture(const engine::SpriteRef& picture);
    // Lies over the picture, such as a ribbon; none takes it away.
    void ShowOverlay(const engine::SpriteRef& overlay);
    void ShowText(const std::string& key);
    void ShowNumber(int number);
    // At the end it says so, or the given text.
    void ShowTimeUntil(const DateTime& end, const std::string& finishedKey = k_lastChanceKey);
    void HidePlate();
    void ShowCallToAction(bool isShown);
    // Something comes in: "+25" with its picture rises from the icon.
    void PlayIncrease(const engine::SpriteRef& picture, int amount, std::function<void()> onEnd = {});

    void OnPressed();

private:
    UI::LocalisedText& ClearPlate();

    std::string m_id;
    float m_lerpToNewSlotTime = 0.3f;
    bool m_staysBetweenRuns = false;
    engine::Ref<engine::Image> m_picture;
    engine::Ref<engine::Image> m_overlay;
    engine::Ref<engine::Object> m_plate;
    engine::Ref<UI::TimerView> m_timer;  // writes on the plate
    engine::Ref<UI::LocalisedText> m_text;
    engine::Ref<engine::Object> m_callToAction;
    engine::Ref<AnimatedGameComponent> m_increase;
    engine::Ref<engine::Image> m_increasePicture;
    engine::Ref<UI::LocalisedText> m_increaseText;
    engine::Inject<WorldBuilderUIController> m_ui;
    engine::Inject<PopupManager> m_popupManager;
    engine::RoutineHandle m_glide;
    bool m_isClosing = false;
    DESCRIBE(TransientIcon, (UI::UIAnimatedGameComponent), m_lerpToNewSlotTime, m_staysBetweenRuns, m_picture,
             m_overlay, m_plate, m_timer, m_text, m_callToAction, m_increase, m_increasePicture, m_increaseText,
             OnPressed)
};

}  // namespace Velmora
