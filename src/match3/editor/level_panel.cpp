/*
 * Shows the settings of the whole level and writes changes straight into the editor's LevelData.
 * Each setting changed ends in HandleLevelDataChanged, whose event leads back to Refresh, so undo
 * and loading update the controls by the same path. Refresh sets them silently, so that showing a
 * value isn't taken for another edit.
 */
#include "match3/editor/level_panel.h"

#include <algorithm>

#include "board/play/game_state.h"
#include "engine/base/resources.h"
#include "match3/levels/rewards_loader.h"

namespace Velmora::LevelEditor {

REGISTER_COMPONENT(LevelPanel);

namespace {

constexpr const char* k_rewardTag = "rewardTag";

void Select(engine::DropDown& list, const std::string& text) {
    const auto& options = list.Options();
    const auto option = std::find(options.begin(), options.end(), text);
    // A text that isn't among the options leaves the list as it was.
    if (option != options.end()) list.SelectSilently(static_cast<int>(option - options.begin()));
}

}  // namespace

void LevelPanel::OnStart() {
    const auto rewards =
        engine::Resources::Record<MatchThree::RewardsLoader>(MatchThree::RewardsLoader::k_rewardsFilePath);
    // The options must be there before the first Refresh, which looks for the level's reward among
    // them.
    for (const auto& [tag, reward] : rewards->RewardMap) m_reward->AddOption(tag);
    m_editor->OnLevelChangedEvent.Add(this, &LevelPanel::Refresh);
    Refresh();
}

void LevelPanel::Refresh() {
    const LevelData& level = m_editor->Level();
    const bool isUnlimited = level.Mode.type == engine::EnumName(MatchThree::LossConditionType::Unlimited);
    m_moves->SetText(isUnlimited ? "-" : std::to_string(level.Mode.moves));
    m_unlimited->SetOnSilently(isUnlimited);
    Select(*m_difficulty, level.Mode.difficultyRating);
    const std::string* reward = level.Tags.Find(k_rewardTag);
    Select(*m_reward, reward ? *reward : m_reward->Options().front());
    // The level stores the exclusion and the toggle shows the help, so the value is turned round
    // here and in SetHelp.
    m_help->SetOnSilently(!level.Mode.excludeFromLevelDifficultyBreaker);
    // The index counts from 0: the first of three boards reads "1 / 3".
    m_grid->SetText(fmt::format("{} / {}", level.CurrentGridIndex() + 1, level.GridCount()));
}

void LevelPanel::ChangeMoves(int difference) {
    std::int32_t& moves = m_editor->Level().Mode.moves;
    // Never falls below one move: 3 moves and a difference of -5 give 1.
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

// The first option is the star alone.
void LevelPanel::SetReward(int option) {
    auto& tags = m_editor->Level().Tags;
    // No tag at all stands for the first option, just as Refresh shows it.
    if (option == 0) tags.erase(k_rewardTag);
    else tags[k_rewardTag] = m_reward->Options()[static_cast<std::size_t>(option)];
    m_editor->HandleLevelDataChanged();
}

void LevelPanel::SetHelp(bool helps) {
    m_editor->Level().Mode.excludeFromLevelDifficultyBreaker = !helps;
    m_editor->HandleLevelDataChanged();
}

void LevelPanel::ShowOtherGrid(int difference) {
    LevelData& level = m_editor->Level();
    // Looking at another board is no edit, so no history frame is recorded; the controller hears
    // of the new index and shows the board.
    level.SetCurrentGridIndex(level.CurrentGridIndex() + difference);
}

}  // namespace Velmora::LevelEditor
