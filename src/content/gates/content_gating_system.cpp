/*
 * Holds a coroutine up until the packs that it needs are on the device, one gate at a time. Open
 * waits for its turn, then asks the gate each frame for its progress and lets it show itself while
 * something is missing. The gate resolves the needs as soon as the catalog can, raises their
 * priority and watches the packs that weren't there yet. Its flag in the system makes the other
 * calls of Open wait, and its destructor clears that flag however the stay ends.
 */
#include "content/gates/content_gating_system.h"

#include "analytics/performance_monitor.h"
#include "analytics/signals/play_signals.h"
#include "engine/base/frame_time.h"

namespace Velmora::Content {

namespace {

constexpr float k_lastingError = 10;  // seconds; most troubles are over by then

}  // namespace

// One stay before a closed gate. It takes its interface along, whatever ends the stay.
class ContentGatingSystem::Gate {
public:
    Gate(ContentGatingSystem& system, VirtualContentDependency needs, Presentation presentation, bool allowsCancel)
        : m_system(system), m_needs(std::move(needs)), m_presentation(presentation), m_allowsCancel(allowsCancel) {
        m_system.m_isActive = true;
    }
    ~Gate() {
        m_system.m_isActive = false;
        if (m_ui) m_ui->End();
        if (m_wasSeen) m_system.m_loads.StopAddingUp(PerformanceDefs::k_dlcWaitTime);
    }
    Gate(const Gate&) = delete;
    Gate& operator=(const Gate&) = delete;

    // True when all is there.
    bool Progress() {
        // Tried anew in each frame until it succeeds, and not again after that. Show reads the
        // status set here, so this has to run first.
        if (!m_content) Resolve();
        m_status = m_system.m_downloader.GetAvailability(m_content ? &*m_content : nullptr);
        return m_content && m_status.WorstState() == AvailabilityState::Available;
    }
    bool IsCancelled() const { return m_isCancelled; }

    void Show() {
        // Only trouble without a break counts: a single frame without an error starts again from
        // 0. Unscaled time goes on even when the game's time is halted.
        m_secondsOfError = m_status.HasError() ? m_secondsOfError + engine::Time::UnscaledDelta() : 0;
        const bool isLasting = m_secondsOfError >= k_lastingError;
        const bool isSeen = m_presentation == Presentation::Information || isLasting;
        // Empty at first, but also when the scene took the interface along or none could be made;
        // the next frame in which the gate is to be seen tries again. Once made, it stays up even
        // if the error goes away.
        if (isSeen && !m_ui) m_ui = MakeUI();
        // It lives in its scene.
        if (m_ui) m_ui->SetStatus(m_status, m_content.has_value());
        // The exchange is reached only when the gate is seen, so the clock starts once, and the
        // destructor stops it only if it was started.
        if (isSeen && !std::exchange(m_wasSeen, true)) m_system.m_loads.StartAddingUp(PerformanceDefs::k_dlcWaitTime);
        const bool isDownloading = m_content && !m_status.HasError() && m_status.Progress() < 1;
        if ((isSeen || isDownloading) && !std::exchange(m_wasTold, true)) Tell();
        // Who does nothing comes in by himself once the connection is back.
        const bool canPass = !m_content || m_status.HasErrorOfType(DLCFile::ErrorType::DownloadFailure);
        if (!isLasting || !canPass) return;
        // Without this, each further frame of the same error would try again; so it happens about
        // every 10 seconds. Other errors of known packs wait for the player's own retry.
        m_secondsOfError = 0;
        TryAgain();
    }

private:
    void Resolve() {
        m_content = m_system.m_catalog.TryResolve(m_needs);
        if (!m_content) return;
        // Comes before the packs that are there already are dropped from the list, so that the
        // priority is set for the whole dependency.
        m_system.m_priorities.SetDependencyPriority(*m_content, PriorityLevels::k_local);
        // The player waits only for the others, and wants to see how far those are.
        std::erase_if(m_content->Packs, [this](const PackDependency& pack) {
            return m_system.m_downloader.GetPackAvailability(pack.Name()).State == AvailabilityState::Available;
        });
    }
    KZRContentGateUI* MakeUI() {
        KZRContentGateUI* ui = KZRContentGateUI::Create(m_allowsCancel);
        if (!ui) return nullptr;
        ui->OnUserRequestedCancel.Add(this, [this] { m_isCancelled = true; });
        ui->OnRequestedRetry.Add(this, [this] { TryAgain(); });
        return ui;
    }
    void TryAgain() const {
        if (!m_content) m_system.m_downloader.RefreshCatalog();
        for (const auto& [pack, status] : m_status.Packs) m_system.m_downloader.ClearPackError(pack);
    }
    void Tell() const {
        // With 80 bytes in all and a quarter of them here, the signal carries 60 still to come and
        // 80 in total.
        const std::int64_t total = m_status.TotalBytes();
        m_system.m_signalBus.Fire(DlcBlockedSignal{m_needs.Name(), total - m_status.ProgressBytes(), total});
    }

    ContentGatingSystem& m_system;
    const VirtualContentDependency m_needs;
    const Presentation m_presentation;
    const bool m_allowsCancel;
    std::optional<ContentDependency> m_content;  // once it is known
    AggregateAvailabilityStatus m_status;
    engine::Ref<KZRContentGateUI> m_ui;
    double m_secondsOfError = 0;
    bool m_wasSeen = false, m_wasTold = false, m_isCancelled = false;
};

engine::Routine ContentGatingSystem::TryPass(std::string dependency, std::shared_ptr<Outcome> outcome) {
    return Open(m_needs.Find(dependency), Presentation::Information, std::move(outcome));
}

engine::Routine ContentGatingSystem::Open(VirtualContentDependency needs, Presentation presentation,
                                          std::shared_ptr<Outcome> outcome) {
    // Called before the wait, so also for a gate that has to queue behind another.
    OnTryOpenGate(needs.Name());
    const auto isFree = engine::Until([this] { return !m_isActive; });
    co_await isFree;
    // Cancelling is offered only if there is an outcome to write it to. If all is there at once,
    // the loop is skipped and nothing is shown.
    Gate gate(*this, std::move(needs), presentation, outcome != nullptr);
    while (!gate.Progress()) {
        gate.Show();
        co_await engine::NextFrame();
        // Looked at before the next Progress, so a cancel counts even if the last pack arrives in
        // the same frame.
        if (!gate.IsCancelled()) continue;
        *outcome = Outcome::Cancelled;
        co_return;
    }
    if (outcome) *outcome = Outcome::Passed;
}

// False also while the needs can't be resolved yet. Unlike a gate, this changes no priorities.
bool ContentGatingSystem::IsThere(const std::string& dependency) {
    const auto content = m_catalog.TryResolve(m_needs.Find(dependency));
    return content && m_downloader.GetAvailability(&*content).WorstState() == AvailabilityState::Available;
}

// False means that the needs couldn't be resolved and no priority was set, so the caller has to
// ask again later for it to take hold.
bool ContentGatingSystem::Prioritize(const VirtualContentDependency& needs, float priority) {
    const auto content = m_catalog.TryResolve(needs);
    if (content) m_priorities.SetDependencyPriority(*content, priority);
    return content.has_value();
}

}  // namespace Velmora::Content
