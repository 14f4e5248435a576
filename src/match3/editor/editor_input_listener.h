#pragma once

#include "match3/editor/editor_board_view.h"

namespace Velmora::LevelEditor {

// Turns the pointer's way over the board into strokes from cell to cell, without gaps however fast it moves.
class EditorInputListener {
public:
    static constexpr int k_secondaryFinger = 1;  // the mouse's right button

    engine::Event<int /* finger */> OnTouchBeganEvent;
    // Each cell once while the pointer stays there; edges of a cell count by themselves.
    engine::Event<const EditorBoardView::Hit&> OnTouchMovedEvent;
    // Without a cell when the finger was lifted beside the board.
    engine::Event<const std::optional<EditorBoardView::Hit>&> OnTouchEndedEvent;

    explicit EditorInputListener(const EditorBoardView& board) : m_board(board) {}
    // Every frame in which the editor listens.
    void Update();

private:
    void Begin(int finger, engine::Vec2 point);
    void MoveTo(engine::Vec2 point);

    const EditorBoardView& m_board;
    std::optional<int> m_finger;  // that draws the stroke
    engine::Vec2 m_lastPoint;
    std::optional<EditorBoardView::Hit> m_lastHit;
};

}  // namespace Velmora::LevelEditor
