/*
 * Turns the state of downloads, events and settings into finished text for a debug view. File
 * describes a single file and lets DrawBar choose its bar, ServiceStats sums up the files by
 * state, and the remaining methods list names with their JSON. Nothing is kept between calls, so
 * each result shows the services as they are at that moment.
 */
#include "content/dlc/debug/download_report.h"

namespace Velmora {

namespace {

// Whole units only, rounded down: 1023 bytes read as 0 Kb and 1536 bytes as 1 Kb.
std::string KilobytesOf(std::int64_t size) { return fmt::format("{} Kb", size / 1024); }

void DrawBar(DownloadReport::FileRow& row, const DLCFile& file, std::optional<float> progress) {
    using State = DLCFile::FSMState;
    // The drawn share and the share in the text are set apart, because some states fill the whole
    // bar while the text stays at 0%.
    const auto draw = [&row](float filled, float fraction, const char* colour, bool canUninstall) {
        row.filled = filled;
        row.fraction = fraction;
        row.colour = colour;
        row.canUninstall = canUninstall;
    };
    switch (file.State()) {
        case State::Initialise: return draw(1, 0, "gold", false);
        // With a known progress of 0.42 the bar is drawn to 42% and says so. Without one it is
        // full in another colour and says 0%.
        case State::Downloading: return progress ? draw(*progress, *progress, "leaf", true) : draw(1, 0, "sky", true);
        case State::ReadyToInstall:
        case State::Installing: return draw(1, 1, "gold", true);
        case State::Installed: return draw(1, 1, "leaf", true);
        case State::CriticalError: return draw(1, 0, "coral", true);
        // ReadyToDownload, Uninstalling, ReadyToPurge and None end here with an empty bar.
        default: return draw(0, 0, "stone", false);
    }
}

template <class Catalog>
DownloadReport::Entries EntriesOf(const Catalog& catalog) {
    DownloadReport::Entries entries;
    for (const auto& [id, entry] : catalog)
        entries.emplace_back(id, Json::Serialize(entry, true, Json::Settings().NameEnumerations().OmitDefaults()));
    return entries;
}

}  // namespace

// The cast cuts off instead of rounding, so 0.999 reads as 99%.
std::string DownloadReport::FileRow::Percentage() const { return fmt::format("{}%", static_cast<int>(fraction * 100)); }

DownloadReport::FileRow DownloadReport::File(const DLCService& service, const DLCFile& file) {
    // A size of 0 in the manifest is shown as unknown, not as 0 Kb.
    FileRow row{.id = file.Id(),
                .state = fmt::format("Status: {}", engine::EnumName(file.State())),
                .error = fmt::format("Error: {}", engine::EnumName(file.Error())),
                .uninstallRequested = fmt::format("Uninstall Requested: {}", file.UninstallRequested()),
                .priority = fmt::format("Priority: {}", file.DownloadPriority()),
                .size = "Size: " + (file.DownloadSize() ? KilobytesOf(file.DownloadSize()) : "Unknown"),
                .canReset = file.State() == DLCFile::FSMState::CriticalError};
    DrawBar(row, file, service.GetDownloadProgressForFile(file.Id()));
    return row;
}

std::vector<std::string> DownloadReport::ServiceStats(const DLCService& service) {
    using State = DLCFile::FSMState;
    std::vector<std::string> lines{fmt::format("Total files: {}", service.GetDLCFiles().size())};
    // Initialise, Uninstalling and ReadyToPurge have no line here, so these counts can add up to
    // less than the total above.
    for (const State state : {State::ReadyToDownload, State::Downloading, State::ReadyToInstall, State::Installing,
                              State::Installed, State::CriticalError})
        lines.push_back(fmt::format("Files {}: {}", engine::EnumName(state), service.GetDLCFiles({}, state).size()));
    // The label brings its own trailing space, as the format has none after it: "Installed "
    // becomes "Total Installed Size: ...".
    const auto size = [&](const char* which, std::optional<State> state) {
        lines.push_back(fmt::format("Total {}Size: {}", which,
                                    KilobytesOf(DLCService::GetDownloadSizeOf(service.GetDLCFiles({}, state)))));
    };
    size("Download ", {});
    size("ReadyToDownload ", State::ReadyToDownload);
    size("Installed ", State::Installed);
    return lines;
}

std::vector<std::string> DownloadReport::GameContentManifestInfo(const DLCService& service) {
    const GameContentManifestProvider& provider = service.GameContent();
    const auto& last = provider.LastRemoteRefreshResult();
    return {"Version: " + provider.CurrentContentVersion,
            fmt::format("Source: {}", engine::EnumName(provider.ManifestSource())),
            fmt::format("Status Code: {}", last.StatusCode), fmt::format("Was Error: {}", last.WasError),
            "Error Message: " + last.ErrorMessage};
}

DownloadReport::Entries DownloadReport::Events(const ContentEngineService& service) {
    return EntriesOf(service.ContentData().EventCatalog.Catalog);
}

DownloadReport::Entries DownloadReport::OverTheAir(const ContentEngineService& service) {
    return EntriesOf(service.ContentData().OtaCatalog.Catalog);
}

DownloadReport::Entries DownloadReport::Settings(const RemoteSettingsService& service) {
    Entries entries;
    // The copy is held in a local so that it lives as long as the loop over its models.
    const GameSettingsDataModelProvider models = service.GetSettingsDataModelProviderCopy();
    // Only what follows the last dot is shown: "a.b.Shop" becomes "Shop". Without a dot, npos + 1
    // wraps round to 0 and the whole name stays.
    for (const auto& [name, model] : models.DataModels())
        entries.emplace_back(name.substr(name.rfind('.') + 1), engine::FormatJson(model->WriteJson(), true));
    return entries;
}

}  // namespace Velmora
