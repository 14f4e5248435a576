/*
 * Feeds random touches, keys, focus changes and screen sizes into the engine, as an impatient
 * player would. PlayFrame, called once a frame, leads two fingers through press, drag and release,
 * while TapAButton gives a whole tap in one call. The chances come from one seeded generator, so a
 * failing seed can be played again. Call LetGo before looking for a way on: it lifts the fingers
 * and restores key and focus, but leaves the screen at its last size.
 */
#pragma once

#include <random>

#include "engine/scene/screen.h"
#include "engine/ui/button.h"
#include "played_game.h"

namespace Velmora {

// Hands of somebody who doesn't wait for anything.
class WildHands {
public:
    explicit WildHands(unsigned seed) : m_chance(seed) {}

    void PlayFrame() {
        for (int finger = 0; finger < 2; ++finger) {
            if (m_isDown[finger]) GoOn(finger);
            else if (Once(finger == 0 ? 8 : 60)) PutDown(finger);
        }
        // At 60 frames a second Escape goes down about every 10 seconds and stays down for about
        // one; focus is lost about every 15 seconds and is back after about 20 frames.
        if (Once(600)) engine::Input::FeedKey("Escape", true);
        if (Once(60)) engine::Input::FeedKey("Escape", false);
        if (Once(900)) engine::Input::FeedFocus(false);
        if (Once(20)) engine::Input::FeedFocus(true);
        if (Once(900)) engine::Screen::Set({Length(800, 2400), Length(600, 1400)}, 96);
    }
    // One quiet tap, mostly on one of the buttons of the scene on top, whether it can be pressed now or not. Another
    // finger may do the same within the frame.
    void TapAButton(int finger = 0) {
        std::vector<engine::Button*> buttons;
        for (engine::Object* root : engine::Scenes::Loaded().back()->Roots()) {
            for (auto* button : root->GetAll<engine::Button>(false)) buttons.push_back(button);
        }
        const engine::Vec2 size = engine::Screen::Size();
        engine::Vec2 point{size.x * Length(0, 100) / 100, size.y * Length(0, 100) / 100};
        // One tap in four goes to the random point even if there are buttons. The check for none
        // must come first, as Pick(0, -1) would be an invalid range.
        if (!buttons.empty() && !Once(4)) {
            const auto& button = buttons[static_cast<std::size_t>(Pick(0, static_cast<int>(buttons.size()) - 1))];
            point = PlayedGame::OnScreen(button->GetObject());
        }
        // The tap is over when the call returns, so m_isDown stays untouched and LetGo has nothing
        // to lift.
        engine::Input::FeedTouch(finger, engine::TouchPhase::Began, point);
        engine::Input::FeedTouch(finger, engine::TouchPhase::Ended, point);
    }
    void LetGo() {
        for (int finger = 0; finger < 2; ++finger) {
            // The exchange clears the flag, so a second LetGo doesn't end the same touch again.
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
        // With a margin of 25 the point lies between 25 and 75 percent of the width and, as 25 / 3
        // is 8, between 8 and 92 percent of the height. One in ten may land anywhere.
        m_points[finger] = {size.x * Length(margin, 100 - margin) / 100,
                            size.y * Length(margin / 3, 100 - margin / 3) / 100};
        m_isDown[finger] = true;
        engine::Input::FeedTouch(finger, engine::TouchPhase::Began, m_points[finger]);
    }
    void GoOn(int finger) {
        // A chance of one in four per frame keeps a finger down for about four frames.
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

}  // namespace Velmora
