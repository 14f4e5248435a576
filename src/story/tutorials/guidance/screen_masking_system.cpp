/*
 * Keeps the objects that a tutorial wants seen and turns those present into holes in a dark mask.
 * Requests only change the set; Update, called by the update controller, decides whether the mask
 * shows, collects the rectangles from the position providers and rebuilds it. A mask comes in
 * through RegisterUIScreenMask, and while none is known and something is requested, a canvas is
 * made to bring one.
 */
#include "story/tutorials/guidance/screen_masking_system.h"

#include "core/utils/log_utils.h"

namespace Velmora {

REGISTER_COMPONENT(MaskableObject);

[[maybe_unused]] static const bool k_isRegistered =
    ObjectPositionProviderFactory::Register(10, [](engine::Object& object) -> std::unique_ptr<ObjectPositionProvider> {
        // Null for an object without the component, so this provider is made for maskable objects
        // alone.
        return object.Get<MaskableObject>() ? std::make_unique<MaskableObjectPositionProvider>(object) : nullptr;
    });

ScreenMaskingSystem::ScreenMaskingSystem(ObjectFinderSystem& objectFinder, UpdateController& updateController)
    : m_objectFinderSystem(objectFinder), m_updateController(&updateController) {
    updateController.RegisterCallback({this, &ScreenMaskingSystem::Update});
}

void ScreenMaskingSystem::Dispose() {
    // The empty reference also marks that disposal is done, as the destructor calls this again.
    if (!m_updateController) return;
    m_updateController->RemoveCallback({this, &ScreenMaskingSystem::Update});
    m_updateController = nullptr;
    m_unmaskedObjectRequests.clear();
    m_instantiatedCanvas.reset();
}

void ScreenMaskingSystem::AddUnmaskedObjectRequest(const std::string& request) {
    if (m_unmaskedObjectRequests.contains(request)) return;
    const auto sought = std::make_shared<SoughtObject>(m_objectFinderSystem, request);
    m_unmaskedObjectRequests[request] = sought;
    sought->Seek();
    UpdateInstantiatedScreenMaskCanvasAvailability();
}

void ScreenMaskingSystem::RemoveUnmaskedObjectRequest(const std::string& request) {
    if (m_unmaskedObjectRequests.erase(request) > 0) UpdateInstantiatedScreenMaskCanvasAvailability();
}

void ScreenMaskingSystem::ClearUnmaskedObjectRequests() {
    m_unmaskedObjectRequests.clear();
    UpdateInstantiatedScreenMaskCanvasAvailability();
    ToggleInputConsumption(true);
}

void ScreenMaskingSystem::ToggleInputConsumption(bool consumesInput) {
    m_consumesInput = consumesInput;
    if (m_isShowing) ApplyInputConsumption();
}

void ScreenMaskingSystem::ApplyInputConsumption() const {
    if (!m_UIScreenMask) return;
    for (auto* group : m_UIScreenMask->GetObject().GetAll<engine::CanvasGroup>())
        group->SetBlocksTouches(m_isShowing && m_consumesInput);
}

void ScreenMaskingSystem::RegisterUIScreenMask(UI::UIScreenMask& mask) {
    // The first mask stays in use until it deregisters; another that comes meanwhile is not taken.
    if (!m_UIScreenMask) m_UIScreenMask = &mask;
}

void ScreenMaskingSystem::DeregisterUIScreenMask(UI::UIScreenMask& mask) {
    if (m_UIScreenMask.Get() != &mask) return;
    m_UIScreenMask = nullptr;
    // Forgotten so that the next mask counts as a change in Update and is switched on.
    m_isShowing = false;
}

void ScreenMaskingSystem::UpdateInstantiatedScreenMaskCanvasAvailability() {
    // With nothing requested the canvas made here goes. With requests, one is made only as long as
    // no mask is registered.
    if (m_unmaskedObjectRequests.empty()) m_instantiatedCanvas.reset();
    else if (!m_UIScreenMask)
        m_instantiatedCanvas = std::make_unique<Tutorial::GuidanceCanvas>(k_screenMaskCanvasResourcePath);
}

bool ScreenMaskingSystem::ShouldShowMask() const {
    // On shows the mask even without requests, and then the whole screen is dark; Auto needs at
    // least one.
    return m_maskState == MaskState::On || (m_maskState == MaskState::Auto && !m_unmaskedObjectRequests.empty());
}

void ScreenMaskingSystem::Update() {
    // The scene with the mask may have gone, and the next one may have none.
    if (!m_UIScreenMask && !m_unmaskedObjectRequests.empty()) UpdateInstantiatedScreenMaskCanvasAvailability();
    const engine::Camera* camera = engine::Camera::Main();
    if (!m_UIScreenMask || !camera) return;
    const bool shouldShow = ShouldShowMask();
    // Stored before ApplyInputConsumption, which reads m_isShowing. The mask is switched only when
    // the answer changes.
    const bool wasShowing = std::exchange(m_isShowing, shouldShow);
    if (wasShowing != shouldShow) {
        ApplyInputConsumption();
        m_UIScreenMask->SetActive(shouldShow);
    }
    if (!shouldShow) return;
    std::vector<RectDefinition> cutOuts;
    for (const auto& [key, request] : m_unmaskedObjectRequests) {
        // Not found yet, or gone: no hole this frame, but the request stays.
        if (!request->Available()) continue;
        const auto rects = request->PositionProvider()->GetViewportRects(*camera);
        cutOuts.insert(cutOuts.end(), rects.begin(), rects.end());
    }
    // Kept for IsEverythingCovered. It isn't refreshed while the mask is hidden, but
    // CatchesTouches is false then.
    m_hasCutOuts = !cutOuts.empty();
    m_UIScreenMask->Rebuild(cutOuts);
    m_UIScreenMask->SetAlpha(m_alpha);
}

engine::Rect MaskableObject::WorldMaskingRectangle() const {
    const engine::Vec2 size = m_maskingRectangle.Size() * GetObject().WorldScale();
    // The rectangle's Min is read as its middle. With Min (0, 0), size 2 by 1 and scale 1, an
    // object at (5, 5) gives a rectangle from (4, 4.5), 2 wide and 1 high.
    const engine::Vec2 middle = GetObject().LocalToWorld(m_maskingRectangle.Min());
    return {middle.x - size.x / 2, middle.y - size.y / 2, size.x, size.y};
}

std::vector<RectDefinition> MaskableObjectPositionProvider::GetViewportRectsForObject(
    engine::Object& object, const engine::Camera& camera) const {
    const auto* maskable = object.Get<MaskableObject>();
    if (!maskable) {
        LogUtils::ErrorLog(fmt::format("{} has no maskable object", object.Path()));
        return {};
    }
    RectDefinition rect = Projected(maskable->WorldMaskingRectangle(), camera);
    rect.CornerFraction = maskable->CornerFraction();
    return {rect};
}

bool MaskableObjectPositionProvider::CanHandleSceneObject(const engine::Object& object) const {
    return object.Get<MaskableObject>() != nullptr;
}

}  // namespace Velmora
