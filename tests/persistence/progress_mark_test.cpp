/*
 * Checks that ProgressMark changes with real progress only. Each model is put into a save under
 * its type name, and marks taken before and after are compared; the way a model is registered
 * decides whether it counts.
 */
#include "core/persistence/player_state/progress_mark.h"

#include <gtest/gtest.h>

#include "core/persistence/serialization/saved_models.h"

namespace Velmora {

struct ShellsFound : DataModel<ShellsFound> {
    int count = 0;
    DESCRIBE(ShellsFound, (), count)
};
REGISTER_SAVED_MODEL(ShellsFound);

struct TidesSeen : DataModel<TidesSeen> {
    int count = 0;
    DESCRIBE(TidesSeen, (), count)
};
// Registered as a trace, so its count may change without changing the mark.
REGISTER_SAVED_MODEL(TidesSeen, SavedAs::Trace);

namespace {

template <class Model>
void Put(PlayerDataObj& save, int count) {
    Model model;
    model.count = count;
    save.m_typesDictionary[engine::TypeName<Model>()] = engine::ToJson(model);
}

TEST(ProgressMarks, DifferWhenThePlayerHasGotOnAndNotWhenHeWasOnlyThere) {
    PlayerDataObj save;
    const auto atFirst = ProgressMark::Of(save);
    // A count of 0 is the model's default and must weigh no more than a model that is absent.
    Put<ShellsFound>(save, 0);
    Put<TidesSeen>(save, 2);
    EXPECT_EQ(ProgressMark::Of(save), atFirst);
    Put<ShellsFound>(save, 1);
    const auto withShell = ProgressMark::Of(save);
    EXPECT_NE(withShell, atFirst);
    Put<TidesSeen>(save, 3);
    EXPECT_EQ(ProgressMark::Of(save), withShell);
    // A type this program doesn't know counts as progress, even when it is empty.
    save.m_typesDictionary["Velmora.FromTheNextVersion"] = engine::JsonValue::object();
    EXPECT_NE(ProgressMark::Of(save), withShell) << "nobody knows what it is worth";
}

}  // namespace
}  // namespace Velmora
