#pragma once

#include <string>
#include <vector>

#include "core/animation/animated_game_component.h"
#include "core/audio/audio_dispatcher.h"
#include "engine/animation/easing.h"
#include "engine/base/ordered_map.h"
#include "engine/ui/scroll_view.h"
#include "world/ui/hub/tabulated_popup.h"

namespace Velmora {

// A card of a browser. Its animator has a state for each of its looks, and one of the frame around it "Enter" and
// "Exit".
class BrowserEntryView : public engine::Component {
public:
    // As it looked last.
    virtual void Show();
    virtual void Hide() { GetObject().SetActive(false); }
    void PlayEnterAnimation(std::function<void()> onComplete) { Play("Enter", std::move(onComplete)); }
    void PlayExitAnimation(std::function<void()> onComplete) { Play("Exit", std::move(onComplete)); }
    // Changes to another look, with its animation or at once.
    virtual void ToState(const std::string& state, bool skipIntro, std::function<void()> onComplete = {});

private:
    void Play(const std::string& trigger, std::function<void()> onComplete);

    engine::Ref<AnimatedGameComponent> m_animatedComponent;
    engine::Ref<AnimatedGameComponent> m_containerAnimatedComponent;
    std::string m_state;
    DESCRIBE(BrowserEntryView, (engine::Component), m_animatedComponent, m_containerAnimatedComponent)
};

// A change of a card that the player has not seen yet.
struct BrowserDelta {
    std::string fromState, toState;
};

// A tab with a row of cards. The cards come in, and then everything that has changed since the player looked last is
// played to him, card by card. The row lies in the middle when it fits, and scrolls otherwise.
class BaseBrowserController : public TabDisplayView {
public:
    void ShowView(std::function<void()> onViewShown, const TabLaunchParameters& parameters) override;
    void DismissView(bool instant, std::function<void()> onViewDismissed) override;

protected:
    using Entry = engine::Ref<BrowserEntryView>;

    void SetInputEnabled(bool isEnabled) override;
    // Makes the cards, in their order, by AddEntry.
    virtual void ConstructViews() = 0;
    // The changes of each card; they count as seen from now on.
    virtual engine::OrderedMap<std::string, std::vector<BrowserDelta>> CacheUnseenProgress() = 0;
    // What a card shows before its first change is played.
    virtual std::string StateBefore(const BrowserDelta& delta) const { return delta.fromState; }
    // Where the row stands while nothing else asks for the eye.
    virtual std::string DefaultFocus() const { return {}; }

    // An entry without an id stands at the end and never changes.
    void AddEntry(const std::string& id, BrowserEntryView& entry);
    void ClearEntries();
    engine::Routine ScrollTo(std::string id);
    const engine::OrderedMap<std::string, Entry>& Entries() const { return m_entries; }

    engine::Ref<engine::Object> m_contentRoot;

private:
    engine::Routine PlayIntro(std::function<void()> onViewShown);
    engine::Routine PlayOutro(std::function<void()> onViewDismissed);
    engine::Routine AnimateEntries(bool isEntering);
    engine::Routine ShowUnseenProgress();
    void CorrectLayout();
    float ScrollPositionOf(const std::string& id) const;

    engine::Ref<AnimatedGameComponent> m_animatedComponent;
    engine::Ref<engine::ScrollView> m_scroll;
    engine::Ease m_focusMovementCurve = engine::Ease::EaseInOutSine;
    float m_delayBeforeUnseenProgress = 0.15f;
    float m_focusSpeedCoefficient = 2;  // a scroll takes the inverse in seconds
    std::string m_entrySound = "hog_replay/replay_menuIn", m_exitSound = "hog_replay/replay_menuOut";

    engine::OrderedMap<std::string, Entry> m_entries;
    std::vector<Entry> m_others;
    engine::OrderedMap<std::string, std::vector<BrowserDelta>> m_unseenStates;
    std::string m_focusedItem;
    bool m_scrollable = false;
    engine::Inject<AudioDispatcher> m_audioDispatcher;
    DESCRIBE(BaseBrowserController, (TabDisplayView), m_contentRoot, m_animatedComponent, m_scroll,
             m_focusMovementCurve, m_delayBeforeUnseenProgress, m_focusSpeedCoefficient, m_entrySound, m_exitSound)
};

}  // namespace Velmora
