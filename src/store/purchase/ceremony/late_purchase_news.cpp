#include "engine/scene/scene.h"
#include "store/purchase/ceremony/iap_ceremony_controller.h"
#include "world/ui/scene_entry_sequencer.h"

namespace Velmora {

namespace {

// Shows the player at home what has come meanwhile: purchases that the platform reported only after a restart, or when
// nobody waited for them any more.
class LatePurchaseNews : public engine::Tracked {
public:
    LatePurchaseNews(SceneEntrySequencer& sequencer, GameIapService& purchases, IAPCeremonyController& ceremony)
        : m_purchases(purchases), m_ceremony(ceremony) {
        sequencer.PlanningEvent.Add(this, &LatePurchaseNews::OnPlanning);
    }

private:
    void OnPlanning(SceneEntryPlan& plan) {
        if (!m_purchases.HasLatePurchases()) return;
        plan.Add({.type = SequenceTaskType::LatePurchases,
                  .body = [this](const auto& task) { Show(m_purchases.TakeLatePurchases(), task); },
                  .waitsForTransition = true,
                  .isPopup = true});
    }
    void Show(std::vector<std::string> products, const SceneEntryTask::Pointer& task) {
        if (products.empty()) return task->Complete();
        task->MarkPopupShown();
        const std::string product = products.back();
        products.pop_back();
        m_ceremony.PresentPurchase(product, [this, products, task] { Show(products, task); });
    }

    GameIapService& m_purchases;
    IAPCeremonyController& m_ceremony;
};

void BindLatePurchaseNews(engine::Container& container) { container.Single<LatePurchaseNews>().AtStart(); }
REGISTER_INSTALLER(WorldBuilder, BindLatePurchaseNews);

}  // namespace

}  // namespace Velmora
