#pragma once

#include <string>
#include <utility>
#include <vector>

#include "content/dlc/files/dlc_service.h"

namespace Velmora {

// What testers see of downloads, offers and settings, in plain English and ready to be shown. Whoever shows it asks
// again in every frame.
class DownloadReport {
public:
    // One line of the list of files, with its bar.
    struct FileRow {
        std::string id, state, error, uninstallRequested, priority, size;
        float filled = 0;    // the bar's share that is drawn
        float fraction = 0;  // what its text says
        const char* colour = "stone";
        bool canReset = false, canUninstall = false;

        std::string Percentage() const;
    };
    static FileRow File(const DLCService& service, const DLCFile& file);
    // How many files are on which part of their way, and their sizes.
    static std::vector<std::string> ServiceStats(const DLCService& service);
    static std::vector<std::string> GameContentManifestInfo(const DLCService& service);

    // Names, and the JSON to show when one is chosen.
    using Entries = std::vector<std::pair<std::string, std::string>>;
    static Entries Events(const ContentEngineService& service);
    static Entries OverTheAir(const ContentEngineService& service);
    static Entries Settings(const RemoteSettingsService& service);
};

}  // namespace Velmora
