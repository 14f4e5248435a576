/*
 * Checks how request strings become keys with parameters, and how those parameters, which are
 * text, are matched against an event's typed values. Two small arithmetic helpers are tested
 * beside them.
 */
#include <gtest/gtest.h>

#include "core/utils/math_utils.h"
#include "core/utils/request_utils.h"
#include "engine/base/log.h"

namespace Velmora {
namespace {

TEST(RequestUtils, ReadsKeysAndParameters) {
    // Semicolons part the requests and the blank one is dropped. A parameter without a value gets
    // an empty one, while a question mark with nothing behind it stays in the key.
    const auto requests = RequestUtils::ParseAllRequestInfoFromString("A?x=1&y; ;B?;C");
    ASSERT_EQ(requests.size(), 3u);
    EXPECT_EQ(requests[0].Key, "A");
    EXPECT_EQ(requests[0].Parameters, (StringDictionary{{"x", "1"}, {"y", ""}}));
    EXPECT_EQ(requests[1].Key, "B?");
    EXPECT_EQ(requests[1].Parameters, std::nullopt);
    EXPECT_THROW(RequestUtils::ParseRequestInfoFromString("A?x=1&x=2"), std::invalid_argument);

    engine::LogCapture log;
    EXPECT_TRUE(RequestUtils::ParseRequestInfoFromString("A?=1")->Parameters->empty());
    EXPECT_TRUE(log.Has("malformed query part =1"));
}

TEST(RequestUtils, MatchesEventsByTheTypeOfTheirValues) {
    const ObjectDictionary event{{"level", 12}, {"speed", 1.5f}, {"won", true}, {"colour", std::string("red")}};
    const auto matches = [&event](const char* request) {
        const auto wanted = RequestUtils::ParseRequestInfoFromString(request);
        // Dereferences the parameters, so each request passed in needs a query.
        return RequestUtils::CompareStringDictionaryToObjectDictionary(&*wanted->Parameters, &event);
    };
    EXPECT_TRUE(matches("E?level=12&speed=1.5&won=True&colour=red"));
    // Floats match within a tolerance: as a float, this text is the next value above 1.5.
    EXPECT_TRUE(matches("E?speed=1.5000001"));
    EXPECT_FALSE(matches("E?colour=Red"));
    EXPECT_FALSE(matches("E?absent=1"));
    engine::LogCapture log;
    EXPECT_FALSE(matches("E?level=12.0"));
    EXPECT_TRUE(log.Has("couldn't parse int from 12.0"));
}

TEST(MathUtils, WrapsAndInvertsSafely) {
    // The built-in remainder would be -1 here.
    EXPECT_EQ(MathUtils::BetterModulo(-1, 5), 4);
    EXPECT_EQ(MathUtils::BetterModulo(-5, 5), 0);
    EXPECT_EQ(MathExtensions::Reciprocal(0.0f), 0);
    EXPECT_EQ(MathExtensions::Reciprocal(2.0f), 0.5f);
}

}  // namespace
}  // namespace Velmora
