#pragma once

#include "core/popups/abstract_popup_controller.h"
#include "events/season/data/season_pass_event_data.h"
#include "ui/meters/timer_view.h"
#include "ui/text/localised_text.h"

// The small popups in which a season speaks to the player.
namespace Velmora {

// The season is near: it says from when on the player may enter, or lets him in.
class SeasonPassHypePopup : public AbstractPopupController {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/Popups/SeasonPass/SeasonPassHypePopup";

    engine::Event<> StartPressedEvent;

    void Init(const SeasonPassEventData& season);
    void OnPrimaryPressed();

private:
    engine::Ref<UI::LocalisedText> m_title, m_message;
    engine::Ref<engine::Object> m_lockedView, m_startedView;
    engine::Ref<UI::TimerView> m_timer;
    DESCRIBE(SeasonPassHypePopup, (AbstractPopupController), m_title, m_message, m_lockedView, m_startedView, m_timer,
             OnPrimaryPressed)
};

// One way to say that the season ends soon.
class SeasonPassEndingSoonMessageContainer : public engine::Component {
public:
    void Show(const std::vector<std::string>& keys);

private:
    engine::Ref<UI::LocalisedText> BodyText1, BodyText2;
    DESCRIBE(SeasonPassEndingSoonMessageContainer, (engine::Component), BodyText1, BodyText2)
};

// The season ends soon; the words fit how far the player is, and whether he has the pass.
class SeasonPassEndingSoonPopup : public AbstractPopupController {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/Popups/SeasonPass/SeasonPassEndingSoonPopup";

    engine::Event<> OnOpenSeasonPassPressed;

    void Init(const SeasonPassEventData& season);
    void OnPrimaryPressed();

private:
    std::vector<engine::Ref<SeasonPassEndingSoonMessageContainer>> m_messages;
    engine::Ref<UI::TimerView> m_timer;
    DESCRIBE(SeasonPassEndingSoonPopup, (AbstractPopupController), m_messages, m_timer, OnPrimaryPressed)
};

// The season is over.
class SeasonPassEventOverPopup : public AbstractPopupController {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/Popups/SeasonPass/SeasonPassEventOverPopup";

    void OnPrimaryPressed() { Dismiss(); }
    DESCRIBE(SeasonPassEventOverPopup, (AbstractPopupController), OnPrimaryPressed)
};

// How a season works.
class SeasonPassInfoPopup : public AbstractPopupController {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/Popups/SeasonPass/SeasonPassInfoPopup";

    void OnPrimaryPressed() { Dismiss(); }
    DESCRIBE(SeasonPassInfoPopup, (AbstractPopupController), OnPrimaryPressed)
};

}  // namespace Velmora
