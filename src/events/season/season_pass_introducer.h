#pragma once

#include "content/content_abstraction_system.h"
#include "events/season/data/season_pass_event_data.h"
#include "hidden_object/replay/event_based_hog_replay_data.h"
#include "hidden_object/replay/hog_manager.h"
#include "ui/items/item_icon_provider.h"
#include "world/ui/background_manager.h"

namespace Velmora {

class SeasonPassRewardAssetProvider;

// Makes the rest of the game know what a season brings along: its tokens, the picture of its pass, its friends in the
// popups of levels, what lies behind the boards, and its hidden-object scenes.
class SeasonPassIntroducer {
public:
    SeasonPassIntroducer(Content::ContentAbstractionSystem& content, EventCurrencyService& currencies,
                         UI::ItemIconProvider& icons, HiddenObject::HOGManager& hogManager,
                         HiddenObject::HOGLevelLibrary& levels, HiddenObject::EventBasedHOGReplayDataProvider& replays,
                         CeremonyCharacterDescriptionProvider& characters, BackgroundManager& backgrounds,
                         const SeasonPassRewardAssetProvider& pictures)
        : m_content(content),
          m_currencies(currencies),
          m_icons(icons),
          m_hogManager(hogManager),
          m_levels(levels),
          m_replays(replays),
          m_characters(characters),
          m_backgrounds(backgrounds),
          m_pictures(pictures) {}

    void Introduce(const SeasonPassEventData& season);
    // What is seen in levels that are started from the season, and who keeps the player company there. Of several
    // seasons that is the current one.
    void IntroduceLevels(const SeasonPassEventData& season);
    void TakeLeaveOfLevels();
    // What the player has won in a season he keeps after its end, and with it the friends who show it.
    void IntroduceScenes(const SeasonPassEventData& season);
    void UnlockScenes(const SeasonPassEventData& season);
    void TakeLeave(const SeasonPassEventData& season);

private:
    void IntroduceTokens(const SeasonPassEventData& season);
    void Register(const std::string& itemId, const std::string& picture);
    bool HasScenes(const SeasonPassEventData& season) const;

    Content::ContentAbstractionSystem& m_content;
    EventCurrencyService& m_currencies;
    UI::ItemIconProvider& m_icons;
    HiddenObject::HOGManager& m_hogManager;
    HiddenObject::HOGLevelLibrary& m_levels;
    HiddenObject::EventBasedHOGReplayDataProvider& m_replays;
    CeremonyCharacterDescriptionProvider& m_characters;
    BackgroundManager& m_backgrounds;
    const SeasonPassRewardAssetProvider& m_pictures;
};

}  // namespace Velmora
