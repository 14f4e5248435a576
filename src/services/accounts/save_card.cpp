/*
 * Shows one side of a save conflict as a card: level, finished tasks, stars, coins and when it was
 * last played. Level and tasks are read out of the save by model type, while stars and coins come
 * ready from the side's purse.
 */
#include "services/accounts/save_card.h"

#include <algorithm>

#include "core/persistence/savemodels/match_three_levels_progress_model.h"
#include "ui/text/localisation_utils.h"
#include "world/story/story_progress_models.h"

namespace Velmora {

REGISTER_COMPONENT(SaveCard);

namespace {

// As a new player has it when the save doesn't mention it.
template <class Model>
Model ModelIn(const PlayerDataObj* save, const SerializationService& serialization) {
    // A missing save, a missing entry and one that can't be read all end in a default model.
    const engine::JsonValue* saved = save ? save->m_typesDictionary.Find(engine::TypeName<Model>()) : nullptr;
    const auto model = saved ? serialization.DeserializeDataModel<Model>(*saved) : nullptr;
    return model ? *model : Model();
}

}  // namespace

void SaveCard::Show(const SaveConflict::Side& side) {
    const int level =
        ModelIn<MatchThreeLevelsProgressModel>(side.save.get(), *m_serializationService).CurrentLevelIndex;
    const auto tasks = ModelIn<TaskProgressModel>(side.save.get(), *m_serializationService).Tasks;
    const auto done = std::ranges::count(tasks, TaskState::Complete, &TaskStateModel::State);
    m_level->Populate("T[LEVEL_NUMBER]", {{{LocalisationUtils::k_m3LevelNumber, std::to_string(level)}}});
    m_tasks->Populate("I[TASKS_DONE]", {done});
    m_stars->SetText(LocalisationUtils::GetLocalisedDouble(side.purse.stars));
    m_coins->SetText(LocalisationUtils::GetLocalisedDouble(side.purse.coins));
    ShowTime(side.time);
}

void SaveCard::ShowTime(std::uint64_t time) {
    // Zero means that no time is to be shown. The label is still filled below, but hidden.
    m_time->GetObject().SetActive(time != 0);
    const DateTime played = DateTime::From(std::chrono::system_clock::from_time_t(static_cast<std::time_t>(time)));
    const auto minutes = std::chrono::duration_cast<std::chrono::minutes>(m_clock->UtcNow() - played).count();
    // Whole units, rounded down: 1439 minutes are 23 hours and 0 days, 1500 are 25 hours and so a
    // day, 2880 are 2 days.
    const auto hours = minutes / 60, days = hours / 24;
    // Also catches a time ahead of this clock, where the minutes are negative.
    if (minutes < 1) m_time->Populate("S[PLAYED_JUST_NOW]");
    else if (hours < 1) m_time->Populate("S[PLAYED_MINUTES_AGO]", {minutes});
    else if (days < 1) m_time->Populate("S[PLAYED_HOURS_AGO]", {hours});
    else if (days < 2) m_time->Populate("S[PLAYED_A_DAY_AGO]");
    else m_time->Populate("S[PLAYED_DAYS_AGO]", {days});
}

}  // namespace Velmora
