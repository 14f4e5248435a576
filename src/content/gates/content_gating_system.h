#pragma once

#include <memory>
#include <optional>
#include <string>

#include "analytics/loading_monitor.h"
#include "content/content_gate.h"
#include "content/gates/kzr_content_downloader.h"
#include "content/gates/kzr_content_gate_ui.h"
#include "engine/base/signal_bus.h"

namespace Velmora::Content {

// Holds the player at places whose content is still on its way, one at a time. Meanwhile that content comes before
// everything else, and he sees how far it is.
class ContentGatingSystem : public IContentGate, public engine::Tracked {
public:
    // What he sees of it.
    enum class Presentation {
        Background,  // nothing, unless something is wrong for a while
        Information  // all of it, at once
    };

    // Somebody comes to a gate, open or not; by what he needs.
    engine::Event<const std::string&> OnTryOpenGate;

    ContentGatingSystem(const ContentNeeds& needs, const PackCatalog& catalog, KZRContentDownloader& downloader,
                        DependencyPriorityManager& priorities, LoadingMonitor& loads, engine::SignalBus& signalBus)
        : m_needs(needs),
          m_catalog(catalog),
          m_downloader(downloader),
          m_priorities(priorities),
          m_loads(loads),
          m_signalBus(signalBus) {}

    engine::Routine Pass(std::string dependency) override { return TryPass(std::move(dependency), nullptr); }
    engine::Routine TryPass(std::string dependency, std::shared_ptr<Outcome> outcome) override;
    void Leave(const std::string& dependency) override { m_priorities.RemoveDependency(dependency); }
    bool IsThere(const std::string& dependency) override;
    void Fetch(const std::string& dependency) override {
        Prioritize(m_needs.Find(dependency), PriorityLevels::k_local);
    }

    std::int64_t RemainingDownloadSize() const override { return m_downloader.GetRemainingDownloadSize().value_or(0); }

    // The player may give up when somebody wants to know the outcome.
    engine::Routine Open(VirtualContentDependency needs, Presentation presentation,
                         std::shared_ptr<Outcome> outcome = nullptr);
    // Has it fetched. False while nobody knows which packs that are.
    bool Prioritize(const VirtualContentDependency& needs, float priority);

private:
    class Gate;

    const ContentNeeds& m_needs;
    const PackCatalog& m_catalog;
    KZRContentDownloader& m_downloader;
    DependencyPriorityManager& m_priorities;
    LoadingMonitor& m_loads;
    engine::SignalBus& m_signalBus;
    bool m_isActive = false;
};

}  // namespace Velmora::Content
