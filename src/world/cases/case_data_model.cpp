/*
 * Lists the names of tasks and levels that a case refers to, and converts clue contents from and
 * to JSON. Reading goes from each raw record's type to the matching widget class and keeps the
 * result as a pointer to the common base; writing asks the widget for its type and goes the
 * opposite way. Both switches must know the same kinds for a clue to survive the round trip.
 */
#include "world/cases/case_data_model.h"

#include "core/utils/raw_data_with_type.h"

namespace Velmora {

MentionedNames CaseDataModel::Mentions() const {
    // The edit button's task is listed without a check, even when the case names none and the ID
    // is empty.
    MentionedNames names{{NamedThing::Task, RestorationEditButtonEnabledAfterTaskID}};
    for (const auto* tasks : {&NarrativeTaskIDs, &RestorationTaskIDs}) {
        for (const std::string& taskID : *tasks) names.push_back({NamedThing::Task, taskID});
    }
    for (const std::string& levelID : HiddenObjectMasterySceneIDs)
        names.push_back({NamedThing::HiddenObjectLevel, levelID});
    // Each clue can have several contents, and all their tasks are listed, including repeated
    // ones.
    for (const CaseClueDataModel& clue : Clues) {
        for (const ClueContentForTask& content : clue.ContentForTaskID)
            names.push_back({NamedThing::Task, content.TaskID});
    }
    return names;
}

}  // namespace Velmora

namespace {

using namespace Velmora;

template <class Widget>
std::shared_ptr<const ClueContentWidgetDataModel> ReadWidget(const engine::JsonValue& data,
                                                             engine::JsonReader& reader) {
    // Made as the concrete class, so that the reader fills its own fields; the shared pointer
    // still destroys it correctly when held as the base.
    auto widget = std::make_shared<Widget>();
    reader.Read(*widget, data);
    return widget;
}

std::shared_ptr<const ClueContentWidgetDataModel> ReadWidget(const RawDataWithType<ClueContentWidgetType>& record,
                                                             engine::JsonReader& reader) {
    // The class in angle brackets selects the template above instead of calling this function
    // again.
    switch (record.type) {
        case ClueContentWidgetType::Text: return ReadWidget<ClueContentTextWidgetDataModel>(record.data, reader);
        case ClueContentWidgetType::Image: return ReadWidget<ClueContentImageWidgetDataModel>(record.data, reader);
        case ClueContentWidgetType::Audio: return ReadWidget<ClueContentAudioWidgetDataModel>(record.data, reader);
        case ClueContentWidgetType::Spacer: return ReadWidget<ClueContentSpacerWidgetDataModel>(record.data, reader);
    }
    // Reached only when the type holds a value outside the listed kinds. It is reported, and the
    // null result tells the caller to leave the widget out.
    reader.Expected("a kind of widget", static_cast<int>(record.type));
    return nullptr;
}

template <class Widget>
engine::JsonValue WriteWidget(const ClueContentWidgetDataModel& widget, engine::JsonWriter& writer) {
    // The cast isn't checked at run time, so WidgetType has to name the widget's real class.
    return writer.Write(static_cast<const Widget&>(widget));
}

engine::JsonValue WriteWidget(const ClueContentWidgetDataModel& widget, engine::JsonWriter& writer) {
    switch (widget.WidgetType()) {
        case ClueContentWidgetType::Text: return WriteWidget<ClueContentTextWidgetDataModel>(widget, writer);
        case ClueContentWidgetType::Image: return WriteWidget<ClueContentImageWidgetDataModel>(widget, writer);
        case ClueContentWidgetType::Audio: return WriteWidget<ClueContentAudioWidgetDataModel>(widget, writer);
        case ClueContentWidgetType::Spacer: break;
    }
    // Spacers end up here, and so would a new kind without a case of its own above.
    return WriteWidget<ClueContentSpacerWidgetDataModel>(widget, writer);
}

}  // namespace

void engine::JsonConverter<ClueContent>::Read(ClueContent& value, const JsonValue& json, JsonReader& reader) {
    // Anything but an object gives end() too, so one test below covers a wrong type and a missing
    // key.
    const auto records = json.is_object() ? json.find("RawWidgets") : json.end();
    if (records == json.end() || !records->is_array()) return reader.Expected("an object with \"RawWidgets\"", json);
    for (std::size_t i = 0; i < records->size(); ++i) {
        const JsonReader::Step step(reader, i);
        RawDataWithType<ClueContentWidgetType> record;
        reader.Read(record, (*records)[i]);
        // A widget that can't be made is skipped and the rest still load: if the second of three
        // fails, the first and third remain in order.
        if (auto widget = ReadWidget(record, reader)) value.Widgets.push_back(std::move(widget));
    }
}

void engine::JsonConverter<ClueContent>::Write(const ClueContent& value, JsonValue& json, JsonWriter& writer) {
    // Set even when there are no widgets, because Read insists on finding an array under this key.
    json["RawWidgets"] = JsonValue::array();
    for (const auto& widget : value.Widgets) {
        json["RawWidgets"].push_back(
            {{"type", std::string(EnumName(widget->WidgetType()))}, {"data", WriteWidget(*widget, writer)}});
    }
}
