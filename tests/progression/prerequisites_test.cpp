/*
 * Sends conditions written as JSON through the prerequisites service and checks how they are
 * built, evaluated and combined. The fixture binds the progression code, registers a level
 * condition made for these tests and offers a level with index 20, which the condition looks up
 * when it is evaluated. A static count of constructed level conditions shows how much work a list
 * causes. Other tests cover a type registered by name, a context that the caller supplies, and
 * texts for ranges.
 */
#include "progression/prerequisites_service.h"

#include <gmock/gmock.h>

#include "engine/base/log.h"
#include "progression/prerequisite_logging_utils.h"
#include "progression/progression_bindings.h"

namespace Velmora {
namespace {

struct Level {
    int index;
};

struct LevelPrerequisite : Prerequisite<LevelPrerequisite> {
    int MinLevelIndex = 0;
    // Counts calls of the default constructor; copies made by the implicit copy constructor don't
    // raise it.
    static inline int s_made = 0;

    LevelPrerequisite() { ++s_made; }
    std::string PrerequisiteType() const override { return "MatchGameLevelIndex"; }
    bool IsMet(const PrerequisiteEvaluationService& context) override {
        // Without a Level in the context the condition is simply not met. The bound is inclusive:
        // index 20 satisfies a minimum of 20.
        const auto* level = context.Resolve<Level>();
        return level && level->index >= MinLevelIndex;
    }
    DESCRIBE(LevelPrerequisite, (), MinLevelIndex)
};

// Brings its own type name instead of one of the listed types. It needs no context: 3 is still
// met, 4 is not.
struct TidePrerequisite : NamedPrerequisite<TidePrerequisite> {
    static constexpr const char* k_name = "Tide";
    int AtLeast = 0;
    bool IsMet(const PrerequisiteEvaluationService&) override { return AtLeast <= 3; }
    DESCRIBE(TidePrerequisite, (), AtLeast)
};

class Prerequisites : public testing::Test {
protected:
    Prerequisites() {
        BindProgression(m_container);
        m_container.Instance(m_level);
        auto group = std::make_unique<PrerequisiteGroup>();
        group->AddCopyable<LevelPrerequisite>(PrerequisiteType::MatchGameLevelIndex);
        m_container.Get<PrerequisiteProvider>().AddProvider(std::move(group));
        // The count is static and outlives each test, so it starts anew here, after the
        // registration, which must not be counted.
        LevelPrerequisite::s_made = 0;
    }
    static RawPrerequisite Raw(const char* json) {
        return engine::FromJson<RawPrerequisite>(engine::ParseJson(json, "test"));
    }
    bool IsMet(const char* json) { return Service().IsPrerequisiteMet(Raw(json)); }
    KZRPrerequisitesService& Service() { return m_container.Get<KZRPrerequisitesService>(); }

    // Declared before the container, so it is built earlier and destroyed later than the container
    // that offers it.
    Level m_level{20};
    engine::Container m_container{"test"};
};

TEST_F(Prerequisites, AreBuiltFromDataOrFallBack) {
    EXPECT_TRUE(IsMet(R"({"type": "MatchGameLevelIndex", "data": {"MinLevelIndex": 20}})"));
    EXPECT_FALSE(IsMet(R"({"type": "22", "data": {"MinLevelIndex": 21}})"));
    // A value of the wrong kind in the data is an error and doesn't lead to a fallback.
    EXPECT_THROW(IsMet(R"({"type": "MatchGameLevelIndex", "data": {"MinLevelIndex": "soon"}})"), engine::DataError);

    engine::LogCapture log;
    // Type names are matched with their case, so this one is unknown and the fallback value
    // decides.
    EXPECT_TRUE(IsMet(R"({"type": "matchgamelevelindex", "fallbackValue": true})"));
    EXPECT_TRUE(log.Has("PrerequisiteType matchgamelevelindex does not exist, so fell back to Always"));
    // Here no provider can build the condition, which is logged differently, and without a
    // fallback value it isn't met.
    EXPECT_FALSE(IsMet(R"({"type": "OnceADayLimit"})"));
    EXPECT_TRUE(log.Has("Could not provide IPrerequisite for OnceADayLimit"));
    // The fallback type goes before the fallback value: level 20 is below 99, so the answer is
    // false although the value says true.
    EXPECT_FALSE(IsMet(
        R"({"type": "New", "fallbackType": "MatchGameLevelIndex", "fallbackData": {"MinLevelIndex": 99}, "fallbackValue": true})"));
}

TEST_F(Prerequisites, MayBeOfAKindThatOnePartBringsAlong) {
    auto group = std::make_unique<PrerequisiteGroup>();
    group->AddCopyable<TidePrerequisite>();
    m_container.Get<PrerequisiteProvider>().AddProvider(std::move(group));
    EXPECT_TRUE(IsMet(R"({"type": "Tide", "data": {"AtLeast": 3}})"));
    EXPECT_FALSE(IsMet(R"({"type": "Tide", "data": {"AtLeast": 4}})"));
    EXPECT_EQ(engine::ToJson(TidePrerequisite::k_type), "Tide");
    EXPECT_NE(TidePrerequisite::k_type, PrerequisiteType::GlobalFlagCheck);
    // Adding a name that already exists returns its existing type, so one name never stands for
    // two values.
    EXPECT_EQ(AddPrerequisiteType("GlobalFlagCheck"), PrerequisiteType::GlobalFlagCheck);
    EXPECT_TRUE(m_container.Get<PrerequisiteProvider>().TryGetPrerequisiteCopy(TidePrerequisite()));
}

TEST_F(Prerequisites, ListsStopAtTheOneThatDecides) {
    engine::LogCapture log;
    const auto list = engine::FromJson<std::vector<TypedPrerequisite>>(engine::ParseJson(
        R"([{"type": "OnceADayLimit"}, {"type": "MatchGameLevelIndex", "data": {"MinLevelIndex": 5}}, {"type": 42}, {"type": 22}])",
        "test"));
    EXPECT_FALSE(Service().AreAllPrerequisitesMet(list));
    // The level condition in second place has been constructed, so the entry before it didn't end
    // the evaluation.
    EXPECT_EQ(LevelPrerequisite::s_made, 1);
    EXPECT_TRUE(Service().IsAnyPrerequisiteMet(list));
    // The second call constructs exactly one more, so the object from the first call isn't reused.
    // Level 20 reaches the minimum of 5, which makes the answer true.
    EXPECT_EQ(LevelPrerequisite::s_made, 2);
    // An empty list counts as met for both questions, unless the caller passes false as the last
    // argument.
    EXPECT_TRUE(Service().AreAllPrerequisitesMet(std::vector<TypedPrerequisite>{}));
    EXPECT_TRUE(Service().IsAnyPrerequisiteMet(std::vector<TypedPrerequisite>{}));
    EXPECT_FALSE(Service().AreAllPrerequisitesMet(std::vector<RawPrerequisite>{}, nullptr, false));
    // A list that holds nothing but a null is not an empty list, so it isn't met.
    EXPECT_FALSE(Service().IsAnyPrerequisiteMet(PrerequisiteList{nullptr}));
}

TEST_F(Prerequisites, CallersAddToTheContext) {
    const auto raw = Raw(R"({"type": "MatchGameLevelIndex", "data": {"MinLevelIndex": 30}})");
    Level replayed{30};
    PrerequisiteEvaluationService own;
    // A context that is still empty falls back on the container's level, and 20 is below 30.
    EXPECT_FALSE(Service().IsPrerequisiteMet(raw, &own));
    own.AddDependency(replayed);
    // The caller's own level now goes before the container's: 30 reaches 30.
    EXPECT_TRUE(Service().IsPrerequisiteMet(raw, &own));
    // A second dependency of the same type is refused rather than put in place of the first.
    EXPECT_THROW(own.AddDependency(replayed), std::logic_error);
}

TEST(PrerequisiteTexts, TellRanges) {
    using Utils = PrerequisiteLoggingUtils;
    // The limits of int mean that a range is open at that end.
    constexpr int min = std::numeric_limits<int>::min(), max = std::numeric_limits<int>::max();
    EXPECT_EQ(Utils::GetRangeString(min, max), "unlimited");
    EXPECT_EQ(Utils::GetRangeString(min, 3), "3 or lower");
    EXPECT_EQ(Utils::GetRangeString(3, max), "3 or higher");
    EXPECT_EQ(Utils::GetRangeString(3, 3), "3 exactly");
    EXPECT_EQ(Utils::GetRangeString(3, 5), "between 3 and 5");
    EXPECT_EQ(Utils::GetPolarizedBoolString(false, false, true), "<color=#336633FF>FALSE</color>");
}

}  // namespace
}  // namespace Velmora
