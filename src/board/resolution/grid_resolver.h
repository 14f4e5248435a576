#pragma once

#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "board/model/grid_entity.h"
#include "board/model/grid_layout.h"
#include "board/resolution/grid_resolution.h"
#include "board/resolution/player_input.h"

namespace Velmora::Grid {

class GravityModel;
class GridLayeringProvider;
class GridRuleContainer;

// What the board asks of the game that plays it.
class IGameStateController {
public:
    virtual ~IGameStateController() = default;
    // Runs the game's states, which drive the board, until they rest.
    virtual void InvokeStateActionsUntilSettled() = 0;
    virtual std::string CurrentStateID() const = 0;
    // The level's objectives, as they stand at its start.
    virtual const GameObjectiveModel& ObjectiveModel() const = 0;
};

struct GridResolverSettings {
    // How old an input may be, in seconds, when the board gets to it.
    float inputGracePeriod = 1;

    DESCRIBE(GridResolverSettings, (), inputGracePeriod)
};

// One board in play: everything that resolves it reaches its state from here. The steps are made by one worker at a
// time. Whoever publishes steps, reads them for playback or cuts them back holds the Lock meanwhile; only the pending
// input may be set from anywhere at any time.
class GridResolver {
public:
    // The mark of the auto-transform step, which runs once for each move.
    static constexpr const char* k_skipActionAutoTransform = "SkipAutoTransform";

    using Settings = GridResolverSettings;

    GridResolver(IGameStateController& gameStateController, std::shared_ptr<GridRuleContainer> ruleContainer,
                 Grid::GridEntityFactory& gridEntityFactory, GridLayoutProvider& layoutProvider,
                 Settings settings = {});
    ~GridResolver();
    GridResolver(const GridResolver&) = delete;
    GridResolver& operator=(const GridResolver&) = delete;

    std::recursive_mutex& Lock() const { return m_lock; }

    Grid::GridRuleContainer& RuleContainer() const { return *m_ruleContainer; }
    Grid::GridEntityFactory& GridEntityFactory() const { return m_gridEntityFactory; }
    Grid::GravityModel& GravityModel() const;
    // None until board creation has finished.
    const Grid::GridLayeringProvider* TokenLayering() const { return m_tokenLayering.get(); }
    void SetTokenLayering(std::unique_ptr<GridLayeringProvider> layering);
    const Settings& GetSettings() const { return m_settings; }
    const IGridLayout& Layout() const { return *m_layoutProvider.Layout(); }
    GridLayoutProvider& LayoutProvider() const { return m_layoutProvider; }

    // The steps since the last move. Only after Initialize.
    bool IsInitialized() const { return m_resolution.has_value(); }
    const GridResolution& Resolution() const { return *m_resolution; }
    const GridResolution::Stages& AllResolutionStages() const { return m_resolution->AllResolutionStages(); }
    GridResolutionStage& FirstResolutionStage() const { return m_resolution->FirstResolutionStage(); }
    GridResolutionStage& CurrentResolutionStage() const { return m_resolution->CurrentResolutionStage(); }
    GridResolutionStage* PreviousResolutionStage() const { return m_resolution->PreviousResolutionStage(); }
    // The current step's board and objectives.
    GridEntityModel& CurrentModel() const { return CurrentResolutionStage().GridEntityModel(); }
    GameObjectiveModel* ObjectiveModel() const;
    GameObjectiveModel* TransitionObjectiveModel() const;

    // Tells the rules where the board has floor, before there is any step.
    void InitializeBoardTileRules(const GridEntityModel& gridEntityModel);
    // Starts over from a copy of this board.
    void Initialize(const GameObjectiveModel& objectives, const GameObjectiveModel& transitionObjectives,
                    const GridEntityModel& gridEntityModel, std::shared_ptr<RandomNumberProvider> rng);

    // Makes the next step and applies the current one's records to it.
    void AdvanceStage();
    // Makes the next step as a plain copy.
    void AddStage() { m_resolution->AddStage(); }
    void UpdateObjectiveProgress();
    void ResolveStateMachine() { m_gameStateController.InvokeStateActionsUntilSettled(); }
    std::string GetCurrentGameStateID() const { return m_gameStateController.CurrentStateID(); }

    // Begins a new run: only the current step stays.
    void DiscardResolutionHistory();
    // Drops the steps behind this one, and those before it. Afterwards the rule index must be made anew
    // (GridRuleContainer::GenerateIndexedEntitiesByRule). Nothing happens for the last step.
    void RevertResolutionHistoryToStageIndex(int stageIndex);

    void AddSkipAction(std::string name) { m_skipActions.push_back(std::move(name)); }
    bool ShouldSkipAction(std::string_view name) const;

    // The player's input. Each replaces what still waits.
    bool HandlePlayerInputTap(GridTapActionData tap);
    bool HandlePlayerInputDoubleTap(GridTapActionData tap);
    bool HandlePlayerInputDrag(GridDragActionData drag);
    // Asks for a run without input from the player.
    bool HandleAutoAction();
    bool ReceivedPlayerInput() const;
    // Gives out what waits and clears it in one go, so that no tap in between is lost. Don't reset afterwards.
    PendingInput TakeInput();
    // Drops what waits.
    void ResetInputData() { TakeInput(); }

    // The move that was made of the last input taken, or none.
    const PlayerInputActionData* PlayerAction() const { return m_playerAction ? &*m_playerAction : nullptr; }
    void SetPlayerActionData(std::optional<PlayerInputActionData> playerAction) {
        m_playerAction = std::move(playerAction);
    }
    // The same, but none as soon as a rule made a failure of it.
    const PlayerInputActionData* SuccessfulPlayerAction() const;
    // For rules that decide what becomes of the move; nothing happens when there is none.
    void SetPlayerActionResult(PlayerInputResult result);

private:
    bool SetInput(PendingInput input);

    mutable std::recursive_mutex m_lock;
    IGameStateController& m_gameStateController;
    std::shared_ptr<GridRuleContainer> m_ruleContainer;
    Grid::GridEntityFactory& m_gridEntityFactory;
    GridLayoutProvider& m_layoutProvider;
    Settings m_settings;
    std::unique_ptr<GridLayeringProvider> m_tokenLayering;
    std::optional<GridResolution> m_resolution;
    std::optional<PlayerInputActionData> m_playerAction;
    std::vector<std::string> m_skipActions;

    mutable std::mutex m_inputLock;
    PendingInput m_pendingInput;
};

}  // namespace Velmora::Grid
