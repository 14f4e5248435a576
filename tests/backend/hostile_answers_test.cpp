/*
 * Feeds damaged answers to the models and to DataStore and expects each to be read or refused with
 * a DataError. A default model is turned into JSON, ForEachChange puts one bad value at a time
 * into each place of it, and the resulting text goes the way of a real answer. The typed test
 * repeats this for the listed models.
 */
#include <gmock/gmock.h>

#include "backend/models/clan_models.h"
#include "backend/models/consent_models.h"
#include "backend/models/content_models.h"
#include "backend/models/gift_models.h"
#include "backend/models/inventory_models.h"
#include "backend/models/leaderboard_models.h"
#include "backend/models/player_state_models.h"
#include "backend/models/session_models.h"
#include "backend/transport/data_store.h"

namespace Velmora {
namespace {

using engine::JsonValue;

// Puts each of the values into each place of the answer, one at a time.
void ForEachChange(JsonValue& answer, JsonValue& place, const std::vector<JsonValue>& values,
                   const std::function<void()>& act) {
    // Works from the whole answer down to its parts. With 14 values, {"a": 1, "b": [2]} has four
    // places and gives 4 * 14 = 56 calls. `act` must not throw, because the old value is put back
    // only after it returns.
    for (const JsonValue& value : values) {
        const JsonValue before = std::exchange(place, value);
        act();
        place = before;
    }
    for (JsonValue& part : place) {
        // Iterating over a single value yields that value itself, so without this check the
        // recursion would not end.
        if (place.is_structured()) ForEachChange(answer, part, values, act);
    }
}

// A model in the list must be default-constructible, convertible by ToJson and have a
// k_contentType.
template <class Model>
class HostileAnswersTest : public testing::Test {};
using Models = testing::Types<SessionModel, LoginModel, PlayerModel, InventoryModel, InventoryDefinitionModel,
                              ConsentsListModel, PlayerStateGetModel, PlayerScoresModel, LeaderboardRanksModel,
                              FlushingLeaderboardModel, ClanListModel, ClanAssignmentModel, ClanLeaderboardsModel,
                              GameDLCManifestResponse, GiftAssignmentsListResponse, GetPlayerProfileResponse>;
TYPED_TEST_SUITE(HostileAnswersTest, Models);

// Whatever comes is either read or refused with words.
TYPED_TEST(HostileAnswersTest, EndAsDataErrorsAtWorst) {
    // A null inside 150 nested arrays, to try how deep nesting is handled.
    JsonValue deep;
    for (int i = 0; i < 150; ++i) deep = JsonValue::array({std::move(deep)});
    // The second date is valid in form but falls before year 1 in UTC: 00:00 less 23:59 is 00:01
    // on the day before. The string with the NUL needs its length of 6, or it would end up empty.
    const std::vector<JsonValue> values{nullptr,
                                        true,
                                        -1,
                                        1e300,
                                        std::numeric_limits<std::uint64_t>::max(),
                                        std::numeric_limits<std::int64_t>::min(),
                                        "",
                                        "9999-99-99T99:99:99Z",
                                        "0001-01-01T00:00:00+23:59",
                                        std::string("\0\xff%s{}", 6),
                                        JsonValue::array(),
                                        JsonValue::array({nullptr, 1, "a"}),
                                        JsonValue::object(),
                                        deep};
    JsonValue answer = engine::ToJson(TypeParam{});
    for (auto& [name, member] : answer.items()) {
        // Empty arrays would offer no place for an element, so each gets one object.
        if (member.is_array()) member.push_back(JsonValue::object());
    }
    answer["links"] = {{{"rel", "self"}, {"href", "https://a.test"}}};
    DataStore store;
    int read = 0;
    ForEachChange(answer, answer, values, [&] {
        const std::string text = engine::FormatJson(answer, false);
        // Other exceptions are not caught and fail the test. The store is the same for all
        // answers, so each meets what earlier ones left there.
        try {
            Json::Deserialize<TypeParam>(text);
            store.HandleResponse(TypeParam::k_contentType, text, {});
            ++read;
        } catch (const engine::DataError& error) { EXPECT_FALSE(std::string(error.what()).empty()); }
    });
    // Guards against a test that passes because everything was refused.
    EXPECT_GT(read, 0);
}

}  // namespace
}  // namespace Velmora
