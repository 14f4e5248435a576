/*
 * Keeps what a game knows of its goals and its limit, and joins that to the state machine that
 * plays it. GameStateModel owns the goals and the loss condition. GameStateController owns the
 * state machine but only refers to the model, and gives the board access to both through
 * IGameStateController. The move count and the flag for a performed move are atomic, so another
 * thread may read them while the board resolves.
 */
#pragma once

#include <atomic>
#include <cstdint>
#include <memory>

#include "board/objectives/game_objectives.h"
#include "board/resolution/grid_resolver.h"
#include "core/utils/state_machine.h"

namespace Velmora::MatchThree {

enum class LossConditionType : std::int32_t { MoveCount, Unlimited };
DESCRIBE_ENUM(LossConditionType, MoveCount, Unlimited)

// What ends a level without a win. Written where the board resolves, and read by whoever shows it.
class ILossCondition {
public:
    // Needed because GameStateModel destroys its condition through a pointer to this base.
    virtual ~ILossCondition() = default;
    virtual LossConditionType Type() const = 0;
    virtual bool IsMet() const = 0;
};

// Met as soon as fewer than one move is left: starting with 1, a single decrement is enough. The
// count isn't held at zero, and AddMoves can undo the end: 0 plus 5 is no longer met.
class LossConditionMoveCount final : public ILossCondition {
public:
    explicit LossConditionMoveCount(std::int32_t startingMoves) : m_movesRemaining(startingMoves) {}
    LossConditionType Type() const override { return LossConditionType::MoveCount; }
    bool IsMet() const override { return m_movesRemaining < 1; }
    std::int32_t MovesRemaining() const { return m_movesRemaining; }
    void AddMoves(std::int32_t moves) { m_movesRemaining += moves; }
    void DecrementMoveCount() { --m_movesRemaining; }

private:
    std::atomic<std::int32_t> m_movesRemaining;
};

class LossConditionUnlimited final : public ILossCondition {
public:
    LossConditionType Type() const override { return LossConditionType::Unlimited; }
    bool IsMet() const override { return false; }
};

}  // namespace Velmora::MatchThree

namespace Velmora {

// What a game is about: its goals as they stand at the start of a board, and what ends it.
class GameStateModel {
public:
    GameStateModel(GameObjectiveModel objectives, std::unique_ptr<MatchThree::ILossCondition> lossCondition)
        : m_objectiveModel(std::move(objectives)), m_lossCondition(std::move(lossCondition)) {}

    const GameObjectiveModel& ObjectiveModel() const { return m_objectiveModel; }
    // Copies first and then assigns the copy, so the caller's model, which may belong to a board
    // about to be replaced, isn't moved from.
    void SetObjectiveModel(const GameObjectiveModel& objectives) { m_objectiveModel = GameObjectiveModel(objectives); }

    MatchThree::ILossCondition& LossCondition() const { return *m_lossCondition; }
    // None in a game without a limit.
    MatchThree::LossConditionMoveCount* MoveCount() const {
        return dynamic_cast<MatchThree::LossConditionMoveCount*>(m_lossCondition.get());
    }
    // 0 can mean that the moves are used up or that there is no limit; ask LossCondition().IsMet()
    // to tell them apart.
    std::int32_t MovesRemaining() const { return MoveCount() ? MoveCount()->MovesRemaining() : 0; }

    // BoardGame clears this before it resolves an input and reads it afterwards.
    std::atomic<bool> PlayerPerformedMove = false;

private:
    GameObjectiveModel m_objectiveModel;
    std::unique_ptr<MatchThree::ILossCondition> m_lossCondition;
};

// A game's model together with the states that play it.
class GameStateController final : public Grid::IGameStateController {
public:
    // Keeps a reference, so the model must outlive the controller.
    explicit GameStateController(Velmora::GameStateModel& model) : m_model(model) {}

    Velmora::GameStateModel& GameStateModel() const { return m_model; }
    CoreFramework::StateManagement::StateMachineController& States() { return m_states; }
    // Constructing the controller doesn't start the machine, which leaves time to set it up
    // through States().
    void Start() { m_states.StateMachine().Start(); }

    void InvokeStateActionsUntilSettled() override { m_states.InvokeStateActionsUntilSettled(); }
    std::string CurrentStateID() const override { return m_states.CurrentStateID(); }
    const GameObjectiveModel& ObjectiveModel() const override { return m_model.ObjectiveModel(); }

private:
    Velmora::GameStateModel& m_model;
    CoreFramework::StateManagement::StateMachineController m_states;
};

}  // namespace Velmora
