#pragma once

#include <string>

#include "progression/prerequisite.h"

// How far the player has come in the story. Letter case doesn't matter in these ids.

namespace Velmora {

bool AreEqualIgnoringCase(const std::string& a, const std::string& b);

class TaskCompletePrerequisite : public PrerequisiteOf<TaskCompletePrerequisite, PrerequisiteType::TaskComplete> {
public:
    bool IsMet(const PrerequisiteEvaluationService& context) override;
    MentionedNames Mentions() const override { return {{NamedThing::Task, LevelID, true}}; }

private:
    std::string LevelID;  // of the task
    DESCRIBE(TaskCompletePrerequisite, (), LevelID)
};

// The same as tutorials ask for it: exactly this id.
class TutorialPrerequisiteIsTaskCompleted
    : public PrerequisiteOf<TutorialPrerequisiteIsTaskCompleted, PrerequisiteType::IsTaskComplete> {
public:
    bool IsMet(const PrerequisiteEvaluationService& context) override;
    MentionedNames Mentions() const override { return {{NamedThing::Task, TaskID}}; }

private:
    std::string TaskID;
    DESCRIBE(TutorialPrerequisiteIsTaskCompleted, (), TaskID)
};

// Begun or complete. The id is that of the chapter's record: "E01-E01C02".
class ChapterReachedPrerequisite : public PrerequisiteOf<ChapterReachedPrerequisite, PrerequisiteType::ChapterReached> {
public:
    bool IsMet(const PrerequisiteEvaluationService& context) override;
    MentionedNames Mentions() const override { return {{NamedThing::Chapter, LevelID, true}}; }

private:
    std::string LevelID;
    DESCRIBE(ChapterReachedPrerequisite, (), LevelID)
};

class EpisodeReachedPrerequisite : public PrerequisiteOf<EpisodeReachedPrerequisite, PrerequisiteType::EpisodeReached> {
public:
    bool IsMet(const PrerequisiteEvaluationService& context) override;
    MentionedNames Mentions() const override { return {{NamedThing::Episode, LevelID, true}}; }

private:
    std::string LevelID;
    DESCRIBE(EpisodeReachedPrerequisite, (), LevelID)
};

}  // namespace Velmora
