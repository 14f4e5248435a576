#include "match3/editor/goals_panel.h"

#include <algorithm>

#include "engine/ui/button.h"

namespace Velmora::LevelEditor {

REGISTER_COMPONENT(GoalsPanel);

std::vector<Grid::RawObjective>& GoalsPanel::List() {
    LevelData& level = m_editor->Level();
    return m_isOfBoard ? level.CurrentGrid().Settings.transitionObjectives : level.Objectives;
}

void GoalsPanel::OnStart() {
    m_editor->OnLevelChangedEvent.Add(this, &GoalsPanel::Refresh);
    Refresh();
}

void GoalsPanel::Refresh() {
    for (const auto& row : std::exchange(m_rows, {})) {
        if (row) row->Destroy();
    }
    for (std::size_t i = 0; i < List().size(); ++i) AddRow(i);
    const LevelData& level = m_editor->Level();
    if (m_isOfBoard) GetObject().SetActive(level.CurrentGridIndex() + 1 < level.GridCount());
}

void GoalsPanel::AddRow(std::size_t index) {
    const Grid::RawObjective& goal = List()[index];
    const Pattern thing = Goals::ThingOf(goal);
    const EntityLibraryData::Entity* entry = m_editor->Library().FindLike(thing);
    engine::Object& row = m_row.Instantiate(m_content);
    m_rows.emplace_back(&row);
    auto* picture = row.FindChild("Picture")->Get<engine::Image>();
    if (const engine::SpriteRef sprite = entry ? m_editor->PictureOf(*entry) : nullptr) picture->SetSprite(sprite);
    else picture->GetObject().SetActive(false);
    row.FindChild("Count")->Get<engine::Label>()->SetText(std::to_string(Goals::CountOf(goal)));
    const auto wire = [&](const char* part, auto action) {
        row.FindChild(part)->Get<engine::Button>()->ClickEvent().Add(this, action);
    };
    wire("Less", [this, index] { ChangeCount(index, -1); });
    wire("More", [this, index] { ChangeCount(index, 1); });
    wire("Remove", [this, index] { Remove(index); });
}

void GoalsPanel::ChangeCount(std::size_t index, int difference) {
    Grid::RawObjective& goal = List()[index];
    Goals::SetCount(goal, std::max(1, Goals::CountOf(goal) + difference));
    m_editor->HandleLevelDataChanged();
}

void GoalsPanel::Remove(std::size_t index) {
    List().erase(List().begin() + static_cast<std::ptrdiff_t>(index));
    m_editor->HandleLevelDataChanged();
}

void GoalsPanel::AddGoal() {
    constexpr int k_count = 10;
    const EntityLibraryData::Entity* entry = m_editor->Palette().Entry;
    if (!entry) return m_editor->Tell("Choose on the left what the player shall go for.");
    Grid::RawObjective goal = Goals::Create(*entry, k_count);
    if (!Goals::HasPicture(goal)) return m_editor->Tell(fmt::format("Levels can't ask for \"{}\".", entry->name));
    const bool isKnown = std::ranges::any_of(List(), [&goal](Grid::RawObjective other) {
        Goals::SetCount(other, k_count);
        return other.type == goal.type && other.data == goal.data;
    });
    if (isKnown) return m_editor->Tell("It stands in the list already.");
    List().push_back(std::move(goal));
    m_editor->HandleLevelDataChanged();
}

}  // namespace Velmora::LevelEditor
