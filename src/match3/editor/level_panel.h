#pragma once

#include "engine/ui/drop_down.h"
#include "engine/ui/toggle.h"
#include "match3/editor/level_editor_scene_controller.h"

namespace Velmora::LevelEditor {

// What belongs to the level as a whole: its moves, how hard it is called, what it pays, and which of its boards is
// shown.
class LevelPanel : public engine::Component {
public:
    void ChangeMoves(int difference);
    void SetUnlimited(bool isUnlimited);
    void SetDifficulty(int option);
    void SetReward(int option);
    // Whether players who have lost often get easier pieces.
    void SetHelp(bool helps);
    void ShowOtherGrid(int difference);

protected:
    void OnStart() override;

private:
    void Refresh();

    engine::Ref<LevelEditorSceneController> m_editor;
    engine::Ref<engine::Label> m_moves;
    engine::Ref<engine::Toggle> m_unlimited;
    engine::Ref<engine::DropDown> m_difficulty;
    engine::Ref<engine::DropDown> m_reward;
    engine::Ref<engine::Toggle> m_help;
    engine::Ref<engine::Label> m_grid;
    DESCRIBE(LevelPanel, (engine::Component), m_editor, m_moves, m_unlimited, m_difficulty, m_reward, m_help, m_grid,
             ChangeMoves, SetUnlimited, SetDifficulty, SetReward, SetHelp, ShowOtherGrid)
};

}  // namespace Velmora::LevelEditor
