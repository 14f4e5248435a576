#pragma once

#include "core/audio/audio_dispatcher.h"
#include "engine/animation/animator.h"
#include "engine/animation/easing.h"
#include "events/season/data/season_pass_event_data.h"
#include "ui/items/item_icon_provider.h"
#include "ui/meters/linear_progress_meter.h"
#include "ui/text/localised_text.h"

namespace Velmora {

// How far it is to the season's next tier. What levels have brought since the player looked last is counted up before
// his eyes; of several new tiers he sees one being filled.
class TierProgressMeter : public engine::Component {
public:
    void Init(SeasonPassEventData& season);
    // Ends at once when there is nothing new.
    engine::Routine PlayTierProgressCeremony();

private:
    // One tier's part of the way.
    struct Step {
        int nextTier = 0;  // as the player counts them
        int current = 0, total = 1;
    };
    Step StepFor(int tokens) const;
    void Show(const Step& step);
    void ShowTokens(int tokens, int total);
    engine::Routine CountTo(int from, int to, int total);

    engine::Ref<UI::LinearProgressMeter> m_linearProgressController;
    engine::Ref<UI::LocalisedText> m_tierNumberText, m_tokensText;
    engine::Ref<engine::Image> m_currencyImage;
    engine::Ref<engine::Animator> m_tierProgressAnimator;  // with the trigger "TierUpdate"
    std::string m_tierProgressLoopingAudioEvent = "sfx_seasonPass_progress_bar_lp";
    std::string m_tierProgressOneShotAudioEvent = "heroMode/hero_mode_coin_fly";
    float m_collectionTime = 1.2f;  // each of its two steps lasts half of it
    engine::Ease m_progressEasing = engine::Ease::EaseInOutSine;
    engine::Ref<SeasonPassEventData> m_season;
    engine::Inject<AudioDispatcher> m_audioDispatcher;
    engine::Inject<UI::ItemIconProvider> m_icons;
    DESCRIBE(TierProgressMeter, (engine::Component), m_linearProgressController, m_tierNumberText, m_tokensText,
             m_currencyImage, m_tierProgressAnimator, m_tierProgressLoopingAudioEvent, m_tierProgressOneShotAudioEvent,
             m_collectionTime, m_progressEasing)
};

}  // namespace Velmora
