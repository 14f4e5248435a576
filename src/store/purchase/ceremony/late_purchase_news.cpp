#include "core/scenes/tutorial_watch.h"
#include "engine/scene/scene.h"
#include "store/purchase/ceremony/iap_ceremony_controller.h"
#include "world/choices/world_builder_pending_choices_ui_controller.h"
#include "world/ui/lesson_moment.h"
#include "world/ui/scene_entry_sequencer.h"

namespace Velmora {

namespace {

// Shows the player at home what he has got without hearing of it: purchases that the platform reported only after a
// restart, or when nobody waited for them any more. He hears of them when he comes home, or as soon as nothing else has
// the screen.
class LatePurchaseNews : public engine::Tracked, public engine::IUpdatable {
public:
    LatePurchaseNews(SceneEntrySequencer& sequencer, GameIapService& purchases, IAPCeremonyController& ceremony,
                     const LessonMoment& moment)
        : m_sequencer(sequencer), m_purchases(purchases), m_ceremony(ceremony), m_moment(moment) {
        sequencer.PlanningEvent.Add(this, &LatePurchaseNews::OnPlanning);
        // Before the counters are drawn, so that they can count up.
        purchases.LatePurchaseEvent.Add(this, [this](const std::string&) { Update(); });
    }

    void Update() override {
        if (m_purchases.Untold().empty() || m_sequencer.IsBusy() || !m_moment.IsPlayerFree()) return;
        if (m_tutorials && m_tutorials->HasActiveTutorial()) return;
        ShowNext([this] {
            if (m_world->AreItemsQueuedForWorldBuilder())
                engine::RoutineRunner::Start(m_world->ProcessAllQueuedWorldBuilderItems(), &*m_world);
        });
    }

private:
    void OnPlanning(SceneEntryPlan& plan) {
        if (m_purchases.Untold().empty()) return;
        plan.Add({.type = SequenceTaskType::LatePurchases,
                  .body =
                      [this](const SceneEntryTask::Pointer& task) {
                          task->MarkPopupShown();
                          ShowNext([task] { task->Complete(); });
                      },
                  .waitsForTransition = true,
                  .isPopup = true});
    }
    void ShowNext(std::function<void()> onAllShown) {
        const auto& untold = m_purchases.Untold();
        // When the scene ends all popups close. Who hasn't seen the next one yet hears of it at his next visit.
        const auto* popups = m_popups.Find();
        if (untold.empty() || !popups || popups->GetObject().IsDestroyed()) return onAllShown();
        const UntoldPurchase next = *m_purchases.TakeUntold(std::string(untold.front().ProductID));
        m_ceremony.PresentPurchase(next, [this, onAllShown] { ShowNext(onAllShown); });
    }

    const SceneEntrySequencer& m_sequencer;
    GameIapService& m_purchases;
    IAPCeremonyController& m_ceremony;
    const LessonMoment& m_moment;
    engine::Inject<PopupManager> m_popups;
    engine::Inject<ITutorialWatch> m_tutorials;
    engine::Inject<WorldBuilderPendingChoicesUIController> m_world;
};

void BindLatePurchaseNews(engine::Container& container) { container.Single<LatePurchaseNews>().AtStart(); }
REGISTER_INSTALLER(WorldBuilder, BindLatePurchaseNews);

}  // namespace

}  // namespace Velmora
