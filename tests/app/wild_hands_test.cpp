#include <random>

#include "core/popups/popup_manager.h"
#include "core/scenes/transition_service.h"
#include "engine/base/log.h"
#include "engine/scene/screen.h"
#include "match3/levels/level_menu.h"
#include "played_game.h"

namespace Velmora::MatchThree {
namespace {

// Hands of somebody who doesn't wait for anything.
class WildHands {
public:
    explicit WildHands(unsigned seed) : m_chance(seed) {}

    void PlayFrame() {
        for (int finger = 0; finger < 2; ++finger) {
            if (m_isDown[finger]) GoOn(finger);
            else if (Once(finger == 0 ? 8 : 60)) PutDown(finger);
        }
        if (Once(600)) engine::Input::FeedKey("Escape", true);
        if (Once(60)) engine::Input::FeedKey("Escape", false);
        if (Once(900)) engine::Input::FeedFocus(false);
        if (Once(20)) engine::Input::FeedFocus(true);
        if (Once(900)) engine::Screen::Set({Length(800, 2400), Length(600, 1400)}, 96);
    }
    void LetGo() {
        for (int finger = 0; finger < 2; ++finger) {
            if (std::exchange(m_isDown[finger], false))
                engine::Input::FeedTouch(finger, engine::TouchPhase::Ended, m_points[finger]);
        }
        engine::Input::FeedKey("Escape", false);
        engine::Input::FeedFocus(true);
    }

private:
    int Pick(int least, int most) { return std::uniform_int_distribution(least, most)(m_chance); }
    float Length(int least, int most) { return static_cast<float>(Pick(least, most)); }
    bool Once(int frames) { return Pick(1, frames) == 1; }
    void PutDown(int finger) {
        const engine::Vec2 size = engine::Screen::Size();
        // Most aim at the board.
        const int margin = Once(10) ? 0 : 25;
        m_points[finger] = {size.x * Length(margin, 100 - margin) / 100,
                            size.y * Length(margin / 3, 100 - margin / 3) / 100};
        m_isDown[finger] = true;
        engine::Input::FeedTouch(finger, engine::TouchPhase::Began, m_points[finger]);
    }
    void GoOn(int finger) {
        if (Once(4)) {
            m_isDown[finger] = false;
            return engine::Input::FeedTouch(finger, engine::TouchPhase::Ended, m_points[finger]);
        }
        const float step = engine::Screen::Size().y / 15;
        m_points[finger] += Once(2) ? engine::Vec2{step, 0} : engine::Vec2{0, step};
        engine::Input::FeedTouch(finger, engine::TouchPhase::Moved, m_points[finger]);
    }

    std::mt19937 m_chance;
    bool m_isDown[2] = {};
    engine::Vec2 m_points[2];
};

struct WildPlay : PlayedGame, testing::WithParamInterface<int> {
    bool CanGoOn() {
        if (!project.Get<TransitionService>().IsAvailableToStartTransition()) return false;
        if (IsIn("WorldBuilderScene")) return true;
        auto* popups = engine::Scenes::Active().GetContainer().Find<PopupManager>();
        if (popups && !popups->HasNoActivePopup()) return true;
        return Game() && Game()->InputEnabled && Game()->IsAtRest();
    }
};

// Whatever the player does, the board fits its pieces (or it would complain), and there is always a way on.
TEST_P(WildPlay, LeavesAGameThatGoesOn) {
    const engine::LogCapture log;
    StartWithLevel(GetParam());
    WildHands hands(static_cast<unsigned>(GetParam()));
    for (int round = 0; round < 3; ++round) {
        PlayUntil([] { return IsIn("MatchGameScene"); }, 20);
        for (int frame = 0; frame < 60 * 20; ++frame) {
            hands.PlayFrame();
            Frame();
        }
        hands.LetGo();
        ASSERT_TRUE(PlayUntil([this] { return CanGoOn(); })) << "after round " << round;
        if (IsIn("WorldBuilderScene")) project.Get<ILevelMenu>().Play(GetParam());
    }
    EXPECT_THAT(log.Entries(), testing::IsEmpty());
}
INSTANTIATE_TEST_SUITE_P(EachLevel, WildPlay, testing::Range(1, 21));

}  // namespace
}  // namespace Velmora::MatchThree
