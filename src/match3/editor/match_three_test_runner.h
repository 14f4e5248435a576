#pragma once

#include "board/view/grid_view_controller.h"
#include "match3/game/match_game_controller.h"
#include "match3/view/match3_ui_controller.h"

namespace Velmora::MatchThree {

// Plays a level inside the level editor: the real match, but nothing is paid, counted or saved.
class MatchThreeTestRunner : public engine::Component {
public:
    bool IsRunning() const { return m_matchGameController != nullptr; }

    // Throws, naming what is wrong and where, when the level can't be played.
    void LoadLevel(const LevelDataDefs::RawLevelData& level);
    void ShutDown();
    // For the next tap. Boosts cost nothing here.
    void SelectBoost(const std::string& boostID);

protected:
    void Update() override;
    void OnDestroyed() override { m_matchGameController.reset(); }

private:
    void Tell(const std::string& outcome);

    engine::Ref<engine::Object> m_boardArea;
    engine::Ref<ParticleSystemManager> m_particles;
    engine::Ref<Match3UIController> m_hud;
    engine::Ref<engine::Label> m_outcome;
    engine::Inject<engine::Factory<MatchGameController>> m_games;
    engine::Inject<Grid::GridViewControllerFactory> m_boards;
    std::unique_ptr<MatchGameController> m_matchGameController;
    DESCRIBE(MatchThreeTestRunner, (engine::Component), m_boardArea, m_particles, m_hud, m_outcome, SelectBoost)
};

}  // namespace Velmora::MatchThree
