#pragma once

#include "world/choices/preview_and_apply_world_builder_choices_from_store_controller.h"
#include "world/scene/world_builder_scene.h"

namespace Velmora {

// Knows when a visit to the store is really over: not while its goods are shown in the world or find their places
// there.
class WorldBuliderStoreSequenceTracker : public engine::Tracked {
public:
    WorldBuliderStoreSequenceTracker(IWorldBuilderScene& scene,
                                     PreviewAndApplyWorldBuilderChoicesFromStoreController& applyFromStore)
        : m_scene(scene), m_applyFromStore(applyFromStore) {}
    ~WorldBuliderStoreSequenceTracker() override { UnsubscribeFromServices(); }

    // Subscribe when the store opens, before anything in it can be pressed. One handler for each owner.
    void SubscribeToStoreSequenceCompleteEvent(const void* owner, std::function<void()> handler);
    void UnsubscribeFromStoreSequenceCompleteEvent(const void* owner);

private:
    void SubscribeToServices();
    void UnsubscribeFromServices();
    void OnPreviewOrApplyBegan(bool isApply) { (isApply ? m_choiceApplyActive : m_choicePreviewActive) = true; }
    void OnPreviewOrApplyEnded(bool isApply);
    void OnStoreClosed();

    IWorldBuilderScene& m_scene;
    PreviewAndApplyWorldBuilderChoicesFromStoreController& m_applyFromStore;
    engine::Event<> OnStoreSequenceComplete;
    bool m_choicePreviewActive = false;
    bool m_choiceApplyActive = false;
};

}  // namespace Velmora
