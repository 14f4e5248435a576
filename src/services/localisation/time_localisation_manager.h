#pragma once

#include <functional>
#include <string>

#include "core/utils/date_time.h"
#include "services/localisation/languages.h"

namespace Velmora::Core::Localisation {

enum class TimeFormatType {
    Default,  // the same as LongVariable
    CompactMinuteSecond,
    CompactVariable,
    LongHourMinuteSecond,
    LongMinuteSecond,
    LongVariable,
    Custom
};
DESCRIBE_ENUM(TimeFormatType, Default, CompactMinuteSecond, CompactVariable, LongHourMinuteSecond, LongMinuteSecond,
              LongVariable, Custom)

// Durations in the words of the current language.
class TimeLocalisationManager {
public:
    // Makes the text for TimeFormatType::Custom.
    std::function<std::string(TimeSpan)> CustomTimeSpanDel;

    void LoadAssets(const Language& language) { m_localisationStrings = language->GetTimeSpanFormatStrings(); }
    std::string LocaliseTimeSpan(TimeSpan duration, TimeFormatType format = TimeFormatType::LongVariable) const;

private:
    std::string LocaliseLongVariable(TimeSpan duration) const;
    // A text that is missing or does not fit is reported, and its key shown.
    std::string FormatKey(const std::string& key, const std::vector<engine::JsonValue>& values) const;

    StringTable m_localisationStrings;
};

}  // namespace Velmora::Core::Localisation
