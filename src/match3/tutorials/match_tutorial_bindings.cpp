/*
 * Registers with the container what tutorials need from matches: the bridge through which they
 * reach parts of the match view, and a prerequisite that ties a tutorial to one level. The
 * prerequisite combines the chosen level's configuration with the tutorials' own record of whether
 * the match is over.
 */
#include "match3/tutorials/match_tutorial_bindings.h"

#include "match3/levels/level_configuration_data_provider.h"
#include "match3/view/match_tutorial_bridge.h"
#include "progression/prerequisite_provider.h"
#include "story/tutorials/tutorial_state_providers.h"

namespace Velmora::MatchThree {

namespace {

// The level is chosen or played, and not over yet.
class TutorialPrerequisiteMatchGameLevelID
    : public PrerequisiteOf<TutorialPrerequisiteMatchGameLevelID, PrerequisiteType::MatchGameLevel> {
public:
    bool IsMet(const PrerequisiteEvaluationService& context) override {
        // Either provider may be missing, and the prerequisite is then simply not met.
        const auto* levels = context.Resolve<LevelConfigurationDataProvider>();
        const auto* state = context.Resolve<TutorialMatchThreeStateProvider>();
        // A league plays the same levels, but teaches nothing.
        return levels && state && levels->Request().kind == LevelKind::Standard && levels->LevelID() == LevelID &&
               !state->HasFinishedMatchThreeLevel;
    }
    MentionedNames Mentions() const override { return {{NamedThing::MatchLevel, LevelID}}; }

private:
    std::string LevelID;
    DESCRIBE(TutorialPrerequisiteMatchGameLevelID, (), LevelID)
};

}  // namespace

void BindMatchTutorials(engine::Container& container) {
    container.Single<MatchTutorialBridge>([](engine::Container&) { return std::make_unique<MatchTutorialBridge>(); });
    // The container must be able to supply the PrerequisiteProvider by now.
    container.Get<PrerequisiteProvider>().Add<TutorialPrerequisiteMatchGameLevelID>();
}

}  // namespace Velmora::MatchThree
