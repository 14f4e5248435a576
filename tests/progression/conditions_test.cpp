/*
 * Checks three parts of the progression code by themselves: conditions on dates, texts with named
 * places for parameters, and the advisor that gathers advice for conditions. The date test sends
 * JSON through parsing and the bound prerequisites service, while the other two work directly on
 * objects they create. The tests share no state.
 */
#include <gmock/gmock.h>

#include "core/persistence/clock/server_synced_time_service.h"
#include "engine/base/frame_time.h"
#include "progression/constant_prerequisites.h"
#include "progression/parameter_provider.h"
#include "progression/prerequisite_advice.h"
#include "progression/progression_bindings.h"

namespace Velmora {
namespace {

TEST(Dates, CountOnlyBetweenTheirBounds) {
    struct NoPlayer : IPlayerProvider {
        // Dates have to be decided without a player, so a condition that asks for one throws here
        // and fails the test.
        IPlayer& Player() override { throw std::logic_error("nobody plays"); }
    } nobody;
    GameDataModelProvider models(nobody);
    ServerSyncedTimeService clock(models);
    engine::Container container("test");
    BindProgression(container);
    container.Instance(clock);
    const auto isMet = [&container](const char* json) {
        return container.Get<KZRPrerequisitesService>().IsPrerequisiteMet(
            engine::FromJson<RawPrerequisite>(engine::ParseJson(json, "test")));
    };
    EXPECT_TRUE(isMet(R"({"type": "DateIsBefore", "data": {"Date": "2999-01-01T00:00:00Z"}})"));
    EXPECT_FALSE(isMet(R"({"type": "DateIsBefore", "data": {"Date": "1999-01-01T00:00:00Z"}})"));
    EXPECT_TRUE(isMet(
        R"({"type": "BetweenTwoDates", "data": {"StartDate": "1999-01-01T00:00:00Z", "EndDate": "2999-01-01T00:00:00Z"}})"));
    // Both bounds lie ahead, so it is the start date that makes this false.
    EXPECT_FALSE(isMet(
        R"({"type": "BetweenTwoDates", "data": {"StartDate": "2998-01-01T00:00:00Z", "EndDate": "2999-01-01T00:00:00Z"}})"));
}

TEST(Parameters, TakeTheirPlacesInTexts) {
    ParameterProvider parameters;
    EXPECT_TRUE(parameters.TryAddStringParameter("ChoiceID", "LAMP"));
    // The first value under a name stays, and text and numbers share the same names: neither SIGN
    // nor 3 replaces LAMP.
    EXPECT_FALSE(parameters.TryAddStringParameter("ChoiceID", "SIGN"));
    EXPECT_FALSE(parameters.TryAddIntParameter("ChoiceID", 3));
    EXPECT_TRUE(parameters.TryAddIntParameter("Level", 12));
    // A place that nobody has filled keeps its braces, and a name that occurs twice is replaced
    // both times.
    EXPECT_EQ(parameters.InsertParameters("a.{ChoiceID}.{Other}.{ChoiceID} at {Level}"), "a.LAMP.{Other}.LAMP at 12");
    parameters.RemoveParameter("Level");
    EXPECT_FALSE(parameters.ParameterExists("Level"));
}

TEST(Advice, IsAskedOfWhoeverKnowsTheCondition) {
    KZRPrerequisiteAdvisor advisor;
    // The null entry has to be passed over without harm.
    const PrerequisiteList conditions{std::make_shared<NeverPrerequisite>(), nullptr,
                                      std::make_shared<TutorialPrerequisiteAlways>()};
    EXPECT_THAT(advisor.GetAdviceForPrerequisites(conditions), testing::IsEmpty());
    // Only Never gets a delegate, so the three entries yield a single piece of advice.
    advisor.SetAdviceDelegate(PrerequisiteType::Never, [](const auto& source, const auto*) {
        return PrerequisiteAdviceList{std::make_shared<KZRPrerequisiteAdvice>(source, "Wait")};
    });
    EXPECT_FALSE(advisor.CanAdviseOnPrerequisiteType(PrerequisiteType::Always));
    const auto advice = advisor.GetAdviceForPrerequisites(conditions);
    ASSERT_EQ(advice.size(), 1u);
    EXPECT_EQ(advice.front()->Message(), "Wait");
    EXPECT_EQ(advice.front()->ActionKey(), "NoAction");
    // Addresses are compared because the advice must point to the very condition in the list, not
    // to a copy.
    EXPECT_EQ(&advice.front()->SourcePrerequisite(), conditions.front().get());
}

}  // namespace
}  // namespace Velmora
