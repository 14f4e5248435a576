/*
 * Steers how the game fetches its remote content and copies that content to the clipboard as JSON.
 * Fetched data is held apart as staging data until a tester takes it over, so the two can be
 * copied and compared. Below the controls comes what the base page shows.
 */
#include "debug/pages/entries_page.h"
#include "engine/platform/desktop.h"

namespace Velmora {

namespace {

// What the operators offer this player, and how the game asks for it.
class ContentEnginePage : public EntriesPage {
public:
    explicit ContentEnginePage(ContentEngineService& contentEngine) : m_contentEngine(contentEngine) {}

    void Populate(DebugMenuItems& items) override {
        items.BeginRow();
        items.AddText([this] { return fmt::format("Queued Requests: {}", m_contentEngine.QueuedRequestsCount()); });
        items.AddText([this] { return fmt::format("Active Requests: {}", m_contentEngine.ActiveRequestsCount()); });
        items.AddMultiStepItem(
            "seconds between two fetches", {10, 100}, [this] { return m_contentEngine.RefreshCooldownSeconds; },
            [this](int step) {
                // Widened to signed 64 bits before adding, because the field is unsigned: 30 with
                // a step of -100 would wrap to 4294967226. Here it becomes -70, and the next line
                // raises that to 0.
                const std::int64_t seconds = std::int64_t{m_contentEngine.RefreshCooldownSeconds} + step;
                m_contentEngine.RefreshCooldownSeconds = static_cast<std::uint32_t>(std::max<std::int64_t>(0, seconds));
            });
        items.BeginGrid();
        items.AddButton("Fetch", [this] { m_contentEngine.RequestRemoteContentData(); });
        // The page is rebuilt only when the update returns true; otherwise what it shows stays as
        // it is.
        items.AddButton("Take what was fetched", [this, &items] {
            if (m_contentEngine.UpdateContentDataAndNotify()) items.Rebuild();
        });
        items.AddToggle(
            "Fetch by itself", [this] { return m_contentEngine.IsAutomaticRefreshEnabled(); },
            [this](bool isEnabled) {
                if (isEnabled) m_contentEngine.EnableAutomaticRefresh();
                else m_contentEngine.DisableAutomaticRefresh();
            });
        // Nothing here waits for the task, so the page does not learn when the switch is done.
        items.AddRiskyButton("Begin as another player", [this] { m_contentEngine.SwitchUser().Forget(); });
        items.AddRiskyButton("Delete what is stored", [] { ContentCatalogManager::DeleteContentDataStore(); });
        AddCopy(items, "Copy what was fetched",
                [this] { return Json::Serialize(m_contentEngine.StagingContentData()); });
        AddCopy(items, "Copy what counts", [this] { return Json::Serialize(m_contentEngine.ContentData()); });
        AddCopy(items, "Copy experiment ids",
                [this] { return Json::Serialize(m_contentEngine.ContentData().GetAnalyticsIds()); });
        AddCopy(items, "Copy experiment labels",
                [this] { return Json::Serialize(m_contentEngine.ContentData().GetExperimentLabels()); });
        // Called last so that the base's part stands under the buttons made here.
        EntriesPage::Populate(items);
    }

protected:
    // Both groups are put together from the service at each call; nothing is stored in the page.
    Groups Read() const override {
        return {{"Events", DownloadReport::Events(m_contentEngine)},
                {"Over the air", DownloadReport::OverTheAir(m_contentEngine)}};
    }

private:
    // Takes a function instead of a finished string. The data is serialised when the button is
    // pressed, so the clipboard gets the state of that moment and filling the page costs no
    // serialising.
    static void AddCopy(DebugMenuItems& items, const char* label, DebugMenuItems::Text text) {
        items.AddButton(label, [text = std::move(text)] { engine::Desktop::CopyText(text()); });
    }

    ContentEngineService& m_contentEngine;
};
REGISTER_DEBUG_PAGE(ContentEnginePage);

}  // namespace

}  // namespace Velmora
