#include "match3/editor/level_panel.h"

#include <algorithm>

#include "board/play/game_state.h"

namespace Velmora::LevelEditor {

REGISTER_COMPONENT(LevelPanel);

void LevelPanel::OnStart() {
    m_editor->OnLevelChangedEvent.Add(this, &LevelPanel::Refresh);
    Refresh();
}

void LevelPanel::Refresh() {
    const LevelData& level = m_editor->Level();
    const bool isUnlimited = level.Mode.type == engine::EnumName(MatchThree::LossConditionType::Unlimited);
    m_moves->SetText(isUnlimited ? "-" : std::to_string(level.Mode.moves));
    m_unlimited->SetOnSilently(isUnlimited);
    const auto& options = m_difficulty->Options();
    const auto option = std::find(options.begin(), options.end(), level.Mode.difficultyRating);
    if (option != options.end()) m_difficulty->SelectSilently(static_cast<int>(option - options.begin()));
    m_grid->SetText(fmt::format("{} / {}", level.CurrentGridIndex() + 1, level.GridCount()));
}

void LevelPanel::ChangeMoves(int difference) {
    std::int32_t& moves = m_editor->Level().Mode.moves;
    moves = std::max(1, moves + difference);
    m_editor->HandleLevelDataChanged();
}

void LevelPanel::SetUnlimited(bool isUnlimited) {
    m_editor->Level().Mode.type = engine::EnumName(isUnlimited ? MatchThree::LossConditionType::Unlimited
                                                               : MatchThree::LossConditionType::MoveCount);
    m_editor->HandleLevelDataChanged();
}

void LevelPanel::SetDifficulty(int option) {
    m_editor->Level().Mode.difficultyRating = m_difficulty->Options()[static_cast<std::size_t>(option)];
    m_editor->HandleLevelDataChanged();
}

void LevelPanel::ShowOtherGrid(int difference) {
    LevelData& level = m_editor->Level();
    level.SetCurrentGridIndex(level.CurrentGridIndex() + difference);
}

}  // namespace Velmora::LevelEditor
