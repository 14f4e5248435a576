/*
 * Checks how log entries are broken into lines of limited width, filtered and finally dropped.
 * Entries are added whole, while counting and reading go by line, so one entry can account for
 * several.
 */
#include "debug/diagnostics/log_lines.h"

#include <gmock/gmock.h>

namespace Velmora {
namespace {

std::vector<std::string> Shown(const LogLines& lines) {
    std::vector<std::string> shown;
    for (std::size_t i = 0; i < lines.Count(); ++i) shown.push_back(lines.Line(i));
    return shown;
}

TEST(LogLines, FitLongEntriesIntoTheirWidth) {
    LogLines lines;
    // The 200 letters split into 78, 78 and 44. A cut line ends in dots, and a line break in the
    // text starts a new line.
    lines.Add(std::string(200, 'a') + "\nbehind");
    EXPECT_THAT(Shown(lines),
                testing::ElementsAre("> " + std::string(78, 'a') + "...", "  " + std::string(78, 'a') + "...",
                                     "  " + std::string(44, 'a'), "  behind"));
    lines.Clear();
    // No letter is cut in two.
    lines.Add(std::string(77, 'a') + "\xC3\xA9" + std::string(5, 'b'));
    // The two bytes of é are the 78th and 79th, so the cut moves forward and takes the letter to
    // the next line.
    EXPECT_THAT(Shown(lines), testing::ElementsAre("> " + std::string(77, 'a') + "...",
                                                   "  \xC3\xA9"
                                                   "bbbbb"));
}

TEST(LogLines, FindWholeEntries) {
    LogLines lines;
    lines.Add("The boat sinks\nat the jetty");
    lines.Add("The gulls are fed");
    lines.SetFilter("jetty");
    EXPECT_THAT(Shown(lines), testing::ElementsAre("> The boat sinks", "  at the jetty"));
    // Matches counts entries, though two lines are shown.
    EXPECT_EQ(lines.Matches(), 1);
    lines.Add("Nobody is at the jetty");
    EXPECT_EQ(lines.Matches(), 2);
    lines.SetFilter("");
    EXPECT_EQ(lines.Count(), 4u);
}

TEST(LogLines, ForgetTheOldest) {
    LogLines lines;
    for (int i = 0; i <= 50000; ++i) lines.Add(std::to_string(i));
    // The entry past 50000 makes the oldest 1000 go at once: 50001 - 1000 = 49001.
    EXPECT_EQ(lines.Count(), 49001u);
    EXPECT_EQ(lines.Line(0), "> 1000");
}

}  // namespace
}  // namespace Velmora
