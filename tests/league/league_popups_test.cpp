/*
 * Tests which places a league popup lists, which rows stay pinned while the list scrolls, and
 * whether the texts fit in five languages. The choice of places is checked as plain numbers
 * without a scene. The other tests build the popups on the canvas and play a moment before they
 * look at them.
 */
#include <gmock/gmock.h>

#include "events/league/zeve_popup.h"
#include "events/league/zeve_small_popups.h"
#include "ui/game_with_player.h"

namespace Velmora {
namespace {

TEST(LeaguePopup, ShowsTheFirstPlacesAndThoseAroundThePlayer) {
    const auto places = [](int count, int player) {
        std::string text;
        // Starting at -1 makes place 0 count as following on. Any jump in the numbers is written
        // as dots.
        int last = -1;
        for (const int place : ZeVEPopup::PlacesToShow(count, player, 3, 2)) {
            text += fmt::format("{}{}", place == last + 1 ? " " : " ... ", place);
            last = place;
        }
        return text;
    };
    EXPECT_EQ(places(40, 0), " 0 1 2 3 4 5 6 7");
    // The first three places and a window of five, two on either side of the player. The window
    // begins no earlier than place 3, which gives eight places even for player 0, and it is pushed
    // back at the end of the list.
    EXPECT_EQ(places(40, 5), " 0 1 2 3 4 5 6 7");
    EXPECT_EQ(places(40, 20), " 0 1 2 ... 18 19 20 21 22");
    EXPECT_EQ(places(40, 39), " 0 1 2 ... 35 36 37 38 39");
    EXPECT_EQ(places(7, 6), " 0 1 2 3 4 5 6");
    EXPECT_EQ(places(1, 0), " 0");
}

struct LeaguePopups : GameWithPlayer {
    // The rows that wait at the edges.
    std::string Pinned() {
        std::vector<std::pair<float, std::string>> rows;
        for (const engine::Object* row : board->GetObject().FindChild("Pinned")->Children()) {
            // The height is negated, so that sorting puts the topmost row first.
            if (row->IsActive())
                rows.emplace_back(-row->WorldPosition().y, row->FindChild("Place")->Get<engine::Label>()->Text());
        }
        std::ranges::sort(rows);
        std::string text;
        for (const auto& [y, place] : rows) text += place + " ";
        return text;
    }
    void ScrollTo(float position) {
        board->GetObject().FindChild("View")->Get<engine::ScrollView>()->SetNormalizedPosition({0, position});
        Play(0.1);
    }
    engine::Ref<LeaderBoardViewController> board;
};

TEST_F(LeaguePopups, KeepTheFirstPlaceAndThePlayerInSight) {
    board = engine::Instantiate<LeaderBoardViewController>(ZeVEPopup::PopupPath, canvas);
    // The last argument marks the rows that may be pinned, here 1 and 15. A marked row is pinned
    // only while its own place in the list is out of sight.
    for (int place = 1; place <= 30; ++place)
        board->AddEntry({.Position = place, .Name = "Marit", .IsCurrentPlayer = place == 15},
                        place == 1 || place == 15);
    board->CentreViewOnPosition(15);
    Play(0.1);
    EXPECT_EQ(Pinned(), "1 ");
    // Position 1 is the top of the list and 0 the bottom.
    ScrollTo(1);
    EXPECT_EQ(Pinned(), "15 ");
    ScrollTo(0);
    EXPECT_EQ(Pinned(), "1 15 ");
    board->Clear();
    EXPECT_EQ(Pinned(), "");
}

TEST_F(LeaguePopups, HaveRoomForEveryLanguage) {
    for (const char* language : {"en", "de", "fr", "es", "it"}) {
        Speak(language);
        for (const char* path : {ZeVEInfoPopup::PopupPath, ZeVEEndOfMatchContentPopup::PopupPath}) {
            engine::Object& popup = engine::Template::Load(path)->Instantiate(canvas);
            Play(0.5);
            EXPECT_EQ(FindTextsThatDoNotFit(), "") << path << " " << language;
            // Destroyed before the next one is made, so that its texts are not searched again.
            popup.Destroy();
        }
    }
}

}  // namespace
}  // namespace Velmora
