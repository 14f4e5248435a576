/*
 * Checks that bad words are masked with one dash per letter, whatever their case, while names that
 * merely contain one stay.
 */
#include "services/support/bad_word_filter.h"

#include "support/game_folders.h"

namespace Velmora {
namespace {

using BadWords = GameFoldersTest;

TEST_F(BadWords, BecomeDashesWhereTheyAreWholeWords) {
    const BadWordFilter filter;
    EXPECT_EQ(filter.FilterText("Shit"), "----");
    // ß takes two bytes but gives one dash.
    EXPECT_EQ(filter.FilterText("Old SCHEIßE!"), "Old -------!");
    EXPECT_EQ(filter.FilterText("Miststück"), "---------");
    for (const char* name : {"Dickens", "Constanze", "Zorra", "Zoë d’Arc", "", "..."})
        EXPECT_EQ(filter.FilterText(name), name);
}

}  // namespace
}  // namespace Velmora
