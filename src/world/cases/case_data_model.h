#pragma once

#include <memory>
#include <string>
#include <vector>

#include "economy/inventory/item_information.h"
#include "engine/base/json_mapping.h"
#include "progression/mentioned_names.h"
#include "world/cases/case_progress_models.h"

// The story's cases as their author wrote them: a file for each in "CASE/DATA", and perhaps one with its rewards.

namespace Velmora {

enum class CaseReleaseStatus { Released, ComingSoon, Hidden };
DESCRIBE_ENUM(CaseReleaseStatus, Released, ComingSoon, Hidden)

enum class ClueContentWidgetType { Text, Image, Audio, Spacer };
DESCRIBE_ENUM(ClueContentWidgetType, Text, Image, Audio, Spacer)

// One piece of what a clue shows; a clue's notes are a column of them.
struct ClueContentWidgetDataModel {
    virtual ~ClueContentWidgetDataModel() = default;
    virtual ClueContentWidgetType WidgetType() const = 0;
};
struct ClueContentTextWidgetDataModel : ClueContentWidgetDataModel {
    ClueContentWidgetType WidgetType() const override { return ClueContentWidgetType::Text; }

    std::string TextID;
    DESCRIBE(ClueContentTextWidgetDataModel, (), TextID)
};
struct ClueContentImageWidgetDataModel : ClueContentWidgetDataModel {
    ClueContentWidgetType WidgetType() const override { return ClueContentWidgetType::Image; }

    std::string ThumbnailImageID;  // a picture, "props/log"
    float ThumbnailScale = 1;
    float ThumbnailRotation = 0;  // degrees
    std::string LargeImageID;
    float LargeImageScale = 1;
    float LargeImageRotation = 0;
    DESCRIBE(ClueContentImageWidgetDataModel, (), ThumbnailImageID, ThumbnailScale, ThumbnailRotation, LargeImageID,
             LargeImageScale, LargeImageRotation)
};
struct ClueContentAudioWidgetDataModel : ClueContentWidgetDataModel {
    ClueContentWidgetType WidgetType() const override { return ClueContentWidgetType::Audio; }

    std::string AudioID;
    std::string AudioName;  // key of its title
    float ClipLengthSeconds = 0;
    DESCRIBE(ClueContentAudioWidgetDataModel, (), AudioID, AudioName, ClipLengthSeconds)
};
struct ClueContentSpacerWidgetDataModel : ClueContentWidgetDataModel {
    ClueContentWidgetType WidgetType() const override { return ClueContentWidgetType::Spacer; }

    float Size = 0;
    DESCRIBE(ClueContentSpacerWidgetDataModel, (), Size)
};

// In data "RawWidgets", a list of {"type": "Text", "data": {"TextID": "I[...]"}}.
struct ClueContent {
    std::vector<std::shared_ptr<const ClueContentWidgetDataModel>> Widgets;
};

// What a clue shows from the moment on at which a task is complete.
struct ClueContentForTask {
    std::string TaskID;
    ClueContent Content;
    DESCRIBE(ClueContentForTask, (), TaskID, Content)
};

struct CaseClueDataModel {
    std::string ID;
    std::string Name;
    std::string ButtonImageID;                         // a picture, "props/feather"
    std::vector<ClueContentForTask> ContentForTaskID;  // in the story's order; the last one that is reached holds
    DESCRIBE(CaseClueDataModel, (), ID, Name, ButtonImageID, ContentForTaskID)
};

struct CaseDataModel {
    std::string ID;
    std::string Name;
    std::string ListImageID;  // a picture, "cases/dark_lamp"
    CaseReleaseStatus ReleaseStatus = CaseReleaseStatus::Released;
    std::vector<std::string> NarrativeTaskIDs;
    std::string RestorationPlotID;
    std::vector<std::string> RestorationTaskIDs;
    std::string RestorationEditButtonEnabledAfterTaskID;
    std::vector<std::string> HiddenObjectMasterySceneIDs;
    std::vector<CaseClueDataModel> Clues;

    MentionedNames Mentions() const;
    DESCRIBE(CaseDataModel, (), ID, Name, ListImageID, ReleaseStatus, NarrativeTaskIDs, RestorationPlotID,
             RestorationTaskIDs, RestorationEditButtonEnabledAfterTaskID, HiddenObjectMasterySceneIDs, Clues)
};

struct CaseRewardDataModel {
    std::string ID;  // of the case
    std::vector<ItemInformation> Rewards;
    DESCRIBE(CaseRewardDataModel, (), ID, Rewards)
};

}  // namespace Velmora

template <>
struct engine::JsonConverter<Velmora::ClueContent> {
    static void Read(Velmora::ClueContent& value, const JsonValue& json, JsonReader& reader);
    static void Write(const Velmora::ClueContent& value, JsonValue& json, JsonWriter& writer);
};
