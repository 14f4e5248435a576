#pragma once

#include <memory>
#include <string>

#include "core/finder/sought_object.h"
#include "story/tutorials/guidance/guidance_canvas.h"
#include "ui/masks/ui_screen_mask.h"

namespace Velmora {

// Darkens the screen around the things that a tutorial speaks of. The holes follow them. It uses the scene's own mask
// when there is one, and otherwise brings one.
class ScreenMaskingSystem : public UI::IScreenMaskingSystem, public engine::Tracked, public engine::IDisposable {
public:
    enum class MaskState { Off, Auto /* while something is to be seen */, On };

    ScreenMaskingSystem(ObjectFinderSystem& objectFinder, UpdateController& updateController);
    ~ScreenMaskingSystem() override { Dispose(); }
    void Dispose() override;

    // Each thing once. One that isn't there yet gets its hole when it comes.
    void AddUnmaskedObjectRequest(const std::string& request);
    void RemoveUnmaskedObjectRequest(const std::string& request);
    // Touches are caught by the darkness again, whatever was said before.
    void ClearUnmaskedObjectRequests();
    void ToggleInputConsumption(bool consumesInput);
    // Only what lies in the light can be touched.
    bool CatchesTouches() const { return m_isShowing && m_consumesInput; }
    bool IsEverythingCovered() const { return CatchesTouches() && !m_hasCutOuts; }
    void SetState(MaskState state) { m_maskState = state; }
    void SetAlpha(float alpha) { m_alpha = alpha; }

    void RegisterUIScreenMask(UI::UIScreenMask& mask) override;
    void DeregisterUIScreenMask(UI::UIScreenMask& mask) override;
    void Update();

private:
    static constexpr const char* k_screenMaskCanvasResourcePath = "Prefabs/UI/ScreenMaskCanvas";

    bool ShouldShowMask() const;
    void UpdateInstantiatedScreenMaskCanvasAvailability();
    void ApplyInputConsumption() const;

    ObjectFinderSystem& m_objectFinderSystem;
    engine::Ref<UpdateController> m_updateController;
    engine::OrderedMap<std::string, std::shared_ptr<SoughtObject>> m_unmaskedObjectRequests;
    std::unique_ptr<Tutorial::GuidanceCanvas> m_instantiatedCanvas;
    engine::Ref<UI::UIScreenMask> m_UIScreenMask;
    MaskState m_maskState = MaskState::Auto;
    float m_alpha = 1;
    bool m_consumesInput = true;
    // A mask that others show is not ours to hide.
    bool m_isShowing = false;
    bool m_hasCutOuts = false;
};

// Says how much of an object stays in the light, when that isn't its picture.
class MaskableObject : public engine::Component {
public:
    // The rectangle's place is its middle.
    engine::Rect WorldMaskingRectangle() const;
    float CornerFraction() const { return m_cornerFraction; }

private:
    engine::Rect m_maskingRectangle;
    float m_cornerFraction = RectDefinition::DefaultCornerFraction;
    DESCRIBE(MaskableObject, (engine::Component), m_maskingRectangle, m_cornerFraction)
};

class MaskableObjectPositionProvider final : public ObjectPositionProvider {
public:
    using ObjectPositionProvider::ObjectPositionProvider;

protected:
    std::vector<RectDefinition> GetViewportRectsForObject(engine::Object& object,
                                                          const engine::Camera& camera) const override;
    bool CanHandleSceneObject(const engine::Object& object) const override;
};

}  // namespace Velmora
