#include "content/dlc/catalog/packaged_events.h"

#include "engine/base/resources.h"

namespace Velmora {

namespace {

constexpr const char* k_folder = "LiveEvents/";

std::string UtcText(DateTime time) { return time.WithKind(DateTime::Kind::Utc).ToText(); }
std::string Never() { return UtcText(DateTime::k_max); }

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
        EventModel event = *packaged;
        event.ContentId = path.substr(path.rfind('/') + 1);
        const bool isOpenEnded = packaged->beginsWhenEntered || packaged->length == TimeSpan::zero();
        event.StartAt = UtcText(now);
        event.EndAt = isOpenEnded ? Never() : UtcText(now + packaged->length);
        if (const EventModel* met = known.EventCatalog.Catalog.Find(event.ContentId)) {
            event.StartAt = Earlier(met->StartAt, now);
            const bool hasEnd = met->EndAt != Never() && packaged->length != TimeSpan::zero();
            event.EndAt = hasEnd ? Earlier(met->EndAt, now + packaged->length) : met->EndAt;
        }
        catalog.EventCatalog.Catalog.emplace(event.ContentId, std::move(event));
    }
    return catalog;
}

bool PackagedEvents::Enter(EventModel& event, DateTime now) {
    if (event.EndAt != Never() || !engine::Resources::Text(k_folder + event.ContentId)) return false;
    const auto packaged = engine::Resources::Record<PackagedEvent>(k_folder + event.ContentId);
    if (!packaged->beginsWhenEntered || packaged->length == TimeSpan::zero()) return false;
    event.EndAt = UtcText(now + packaged->length);
    return true;
}

}  // namespace Velmora
