/*
 * Declares the steps that tap, drag, win and wait in a match-three level. When a
 * REGISTER_TEST_ACTION line runs, Register reads k_attribute and, where there is one, k_properties
 * from the class. A step with properties also needs DESCRIBE, because its fields are found by name
 * among the described members.
 */
#pragma once

#include "autotest/framework/base_test_action.h"

// Steps that play match-three levels. The board decides whether it takes a move; a step only makes it.
namespace Velmora::Rivet::TestActions::MatchThree {

struct Consts {
    static constexpr const char* k_category = "Match Three";
};

class DoubleTapAction : public BaseTestAction {
public:
    static constexpr TestActionAttribute k_attribute{Consts::k_category, "Double tap on board",
                                                     "Double-tap at the given coordinates."};
    // The first string has to be spelled like the field itself: TypeOfField compares it with the
    // described members, and SetProperties looks the field up by the key from data.
    static constexpr std::array k_properties{TestActionPropertyAttribute{"X", "X", "X coordinate to tap"},
                                             TestActionPropertyAttribute{"Y", "Y", "Y coordinate to tap"}};
    // A coordinate that data leaves out keeps its 0. As the fields are int, ToNumber rounds what
    // comes in, so 2.5 taps at 3.
    int X = 0, Y = 0;
    engine::Task<> Invoke() override;
    DESCRIBE(DoubleTapAction, (), X, Y)
};

class DragAction : public BaseTestAction {
public:
    static constexpr TestActionAttribute k_attribute{Consts::k_category, "Drag on board",
                                                     "Drags from src to dst coordinates."};
    // Cells are given as four plain numbers, because Convert handles enumerations, text, flags and
    // numbers and has no case for a whole grid index.
    static constexpr std::array k_properties{TestActionPropertyAttribute{"srcX", "Start X", "The start X coordinate"},
                                             TestActionPropertyAttribute{"srcY", "Start Y", "The start Y coordinate"},
                                             TestActionPropertyAttribute{"dstX", "End X", "The end X coordinate"},
                                             TestActionPropertyAttribute{"dstY", "End Y", "The end Y coordinate"}};
    int srcX = 0, srcY = 0, dstX = 0, dstY = 0;
    engine::Task<> Invoke() override;
    DESCRIBE(DragAction, (), srcX, srcY, dstX, dstY)
};

class ForceLevelWin : public BaseTestAction {
public:
    static constexpr TestActionAttribute k_attribute{Consts::k_category, "Force level win", "Force a M3 level win."};
    engine::Task<> Invoke() override;
};

// Ends once the popup's touch method has been called. It does not wait for what follows, so a test
// that needs the next scene must wait for it in a step of its own.
class ForceLevelWinAndContinue : public BaseTestAction {
public:
    static constexpr TestActionAttribute k_attribute{
        Consts::k_category, "Force level win and continue",
        "Force a M3 level win, skip hero mode (if any) and tap the level complete screen."};
    engine::Task<> Invoke() override;
};

// Ends a second after the notice that gameplay began, not at the press of the button.
class PlayNextM3Level : public BaseTestAction {
public:
    static constexpr TestActionAttribute k_attribute{
        Consts::k_category, "Play next M3 level",
        "From the world builder - taps the Play button, taps the Play button on the level select popup, and waits for "
        "the M3 to start."};
    engine::Task<> Invoke() override;
};

// A settle notice up to half a second old satisfies this step, too, so one from an earlier move
// can end it if the step starts right behind that move.
class WaitForBoardSettled : public BaseTestAction {
public:
    static constexpr TestActionAttribute k_attribute{Consts::k_category, "Wait for board settle",
                                                     "Waits for the board to settle."};
    engine::Task<> Invoke() override;
};

class WaitForMatchThreeStart : public BaseTestAction {
public:
    static constexpr TestActionAttribute k_attribute{Consts::k_category, "Wait for M3 gameplay to begin",
                                                     "Waits for the M3 game to start"};
    engine::Task<> Invoke() override;
};

class WaitForNewGrid : public BaseTestAction {
public:
    static constexpr TestActionAttribute k_attribute{Consts::k_category, "Wait for new grid",
                                                     "Waits for a new M3 grid."};
    engine::Task<> Invoke() override;
};

}  // namespace Velmora::Rivet::TestActions::MatchThree
