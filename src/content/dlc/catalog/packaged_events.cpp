/*
 * Turns the event files that ship with the game into a content catalogue and keeps each event's
 * personal period in step with the clock. MakeCatalog builds the entries anew from the resources
 * and takes only the start and the period from the known catalogue. Enter and Leave then change a
 * single entry in place. An event without a period has the latest possible date as its end, and
 * Enter relies on that very text to tell which events still wait.
 */
#include "content/dlc/catalog/packaged_events.h"

#include "engine/base/resources.h"

namespace Velmora {

namespace {

constexpr const char* k_folder = "LiveEvents/";

std::string UtcText(DateTime time) { return time.WithKind(DateTime::Kind::Utc).ToText(); }
std::string Never() { return UtcText(DateTime::k_max); }

std::optional<PersonalPeriod> Begin(DateTime now, TimeSpan length) {
    PersonalPeriod period;
    period.Begin(now, length);
    return period;
}

// Earlier versions of the game have stored only when it ends.
std::optional<PersonalPeriod> PeriodOf(const EventModel& met, TimeSpan length) {
    const auto end = DateTime::FromText(met.EndAt);
    // A stored period wins. Otherwise the start is worked back from the end: a length of 42 days
    // and an end on 12 February give a period that begins on 1 January.
    if (met.Period || !end || met.EndAt == Never() || length == TimeSpan::zero()) return met.Period;
    return Begin(*end - length, length);
}

void HeedClock(EventModel& event, DateTime now) {
    if (event.Period) event.Period->HeedClock(now);
    event.EndAt = event.Period ? UtcText(event.Period->GetEnd(now)) : Never();
}

// Later times were written while the clock was ahead, and would come only when it gets there again.
std::string Earlier(const std::string& written, DateTime latest) {
    const auto time = DateTime::FromText(written);
    return time && *time <= latest ? written : UtcText(latest);
}

}  // namespace

ContentCatalogModel PackagedEvents::MakeCatalog(const ContentCatalogModel& known, DateTime now) {
    ContentCatalogModel catalog(known.UserId);
    catalog.DataSource = ContentCatalogModel::Source::Remote;
    for (const std::string& path : engine::Resources::List(k_folder)) {
        const auto packaged = engine::Resources::Record<PackagedEvent>(path);
        // The copy keeps only the EventModel part; length and beginsWhenEntered are read from the
        // packaged record.
        EventModel event = *packaged;
        event.ContentId = path.substr(path.rfind('/') + 1);
        const bool isOpenEnded = packaged->beginsWhenEntered || packaged->length == TimeSpan::zero();
        event.StartAt = UtcText(now);
        if (const EventModel* met = known.EventCatalog.Catalog.Find(event.ContentId)) {
            event.StartAt = Earlier(met->StartAt, now);
            event.Period = PeriodOf(*met, packaged->length);
        } else if (!isOpenEnded) {
            event.Period = Begin(now, packaged->length);
        }
        HeedClock(event, now);
        catalog.EventCatalog.Catalog.emplace(event.ContentId, std::move(event));
    }
    return catalog;
}

bool PackagedEvents::Enter(EventModel& event, DateTime now) {
    if (event.EndAt != Never() || !engine::Resources::Text(k_folder + event.ContentId)) return false;
    const auto packaged = engine::Resources::Record<PackagedEvent>(k_folder + event.ContentId);
    if (!packaged->beginsWhenEntered || packaged->length == TimeSpan::zero()) return false;
    event.Period = Begin(now, packaged->length);
    HeedClock(event, now);
    return true;
}

bool PackagedEvents::Leave(EventModel& event, DateTime now) {
    // The end is reported once: as soon as HasRunOut is set, later calls stop here.
    if (!event.Period || event.Period->HasRunOut) return false;
    HeedClock(event, now);
    return event.Period->HasRunOut;
}

}  // namespace Velmora
