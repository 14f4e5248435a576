#pragma once

#include "core/audio/audio_dispatcher.h"
#include "engine/ui/image.h"
#include "match3/boosts/pre_game_boosts_manager.h"
#include "ui/text/localised_text.h"

namespace Velmora::MatchThree {

// One boost that can be chosen before a level. A touch takes it along or puts it back, or tells why it can't be had.
class PreGameBoostButton : public engine::Component {
public:
    engine::Event<const std::string&> OnBuyPress;
    engine::Event<const std::string& /* the key of the reason */> OnHintPress;

    // The state must outlive the button.
    void SetState(PreGameBoostsStateInfo& state);
    void Refresh();
    void ButtonPressed();

protected:
    void Update() override;

private:
    void DimAmount(bool isDimmed) const;
    void ShowTime(TimeSpan left);

    PreGameBoostsStateInfo* m_lastState = nullptr;
    engine::Ref<engine::Image> m_iconImage;
    engine::Ref<engine::Object> m_highlightedBack;
    engine::Ref<engine::Object> m_leftLockIcon;
    engine::Ref<engine::Object> m_rightLockIcon;
    engine::Ref<engine::Object> m_pauseIcon;
    engine::Ref<engine::Object> m_addIcon;
    engine::Ref<engine::Object> m_selectedIcon;
    engine::Ref<engine::Object> m_amount;
    engine::Ref<UI::LocalisedText> m_amountText;
    engine::Ref<engine::Object> m_timerRoot;
    engine::Ref<UI::LocalisedText> m_timerText;
    std::int64_t m_shownSeconds = -1;
    engine::Inject<AudioDispatcher> m_audioDispatcher;
    engine::Inject<ServerSyncedTimeService> m_timeService;
    DESCRIBE(PreGameBoostButton, (engine::Component), m_iconImage, m_highlightedBack, m_leftLockIcon, m_rightLockIcon,
             m_pauseIcon, m_addIcon, m_selectedIcon, m_amount, m_amountText, m_timerRoot, m_timerText, ButtonPressed)
};

}  // namespace Velmora::MatchThree
