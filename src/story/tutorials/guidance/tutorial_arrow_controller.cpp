/*
 * Keeps arrows beside objects that requests name and at preset places that components register.
 * For a request, the finder's callbacks and the update of each frame both lead to Follow, which
 * creates the arrow when its conditions are met and then moves it along with the object. Preset
 * arrows are shown or dismissed in UpdatePresetArrows and moved in Update. Both kinds get their
 * arrows from CreateArrow and share its canvas, so viewport positions are converted to that canvas
 * before an arrow is placed.
 */
#include "story/tutorials/guidance/tutorial_arrow_controller.h"

#include <algorithm>

#include "engine/scene/scene.h"
#include "engine/scene/template.h"

namespace Velmora::Tutorial {

REGISTER_COMPONENT(PresetArrowComponent);

TutorialArrowController::TutorialArrowController(ObjectFinderSystem& objectFinder, UpdateController& updateController)
    : m_objectFinderSystem(objectFinder), m_updateController(&updateController) {
    updateController.RegisterCallback({this, &TutorialArrowController::Update});
    engine::Scenes::ActiveChangedEvent().Add(this, &TutorialArrowController::DismissArrows);
}

void TutorialArrowController::Dispose() {
    // The reference doubles as the mark that cleaning up is done, since the destructor calls
    // Dispose again after an explicit call.
    if (!m_updateController) return;
    m_updateController->RemoveCallback({this, &TutorialArrowController::Update});
    m_updateController = nullptr;
    engine::Scenes::ActiveChangedEvent().RemoveAll(this);
    m_requests.clear();
    m_canvas.reset();
}

void TutorialArrowController::AddArrowRequest(const std::string& request, engine::Vec2 offset,
                                              TutorialArrowDirection direction, float startDelay) {
    auto added =
        std::make_unique<ArrowRequest>(ArrowRequest{std::make_unique<SoughtObject>(m_objectFinderSystem, request, this),
                                                    offset, direction, engine::Time::Now() + startDelay, nullptr});
    // The object stays where it is on the heap when the owning pointer moves into the list, so
    // this reference remains valid.
    SoughtObject& target = *added->target;
    m_requests.push_back(std::move(added));
    // Seeking comes last because OnObjectBecomesAvailable looks the request up in m_requests; an
    // object reported during this call would otherwise not be matched.
    target.Seek();
}

void TutorialArrowController::OnObjectBecomesAvailable(ObjectRequest& request) {
    for (const auto& entry : m_requests) {
        if (entry->target.get() == &request) Follow(*entry);
    }
}

void TutorialArrowController::OnObjectBecomesUnavailable(ObjectRequest& request) {
    for (const auto& entry : m_requests) {
        if (entry->target.get() != &request || !entry->arrow) continue;
        entry->arrow->DismissAndDestroy();
        // The old arrow plays out and destroys itself. Forgetting it here lets Follow create a new
        // one if the object comes back.
        entry->arrow = nullptr;
    }
}

// Things may still be on their way to where they stay.
void TutorialArrowController::Follow(ArrowRequest& request) {
    const engine::Camera* camera = engine::Camera::Main();
    // Leaving early loses nothing, as Update tries again in the next frame. A request made at
    // second 10 with a delay of 2 has showsAt 12 and gets no arrow before then, even if its object
    // is found at 10.5.
    if (!camera || !request.target->Available() || engine::Time::Now() < request.showsAt) return;
    const auto rects = request.target->PositionProvider()->GetViewportRects(*camera);
    if (rects.empty()) return;
    if (!request.arrow) request.arrow = CreateArrow();
    if (!request.arrow) return;
    request.arrow->SetPositionWithOffsetAndDirection(m_canvas->ToCanvas(rects.front().Rect), request.offset,
                                                     request.direction);
    // Reached every frame while the object can be followed; an arrow that is already presented
    // ignores it.
    request.arrow->Present();
}

void TutorialArrowController::Update() {
    for (const auto& request : m_requests) Follow(*request);
    const engine::Camera* camera = engine::Camera::Main();
    for (const PresetArrow& entry : m_presetArrows) {
        // Dismissed arrows are moved too, so they stay at their place while they animate out.
        if (!entry.arrow || !entry.preset || !camera || !m_canvas) continue;
        const engine::Vec2 point = entry.preset->Position(*camera);
        // ToCanvas converts rectangles, so the point travels as the corner of one and is read back
        // with Min.
        entry.arrow->SetDirectPosition(m_canvas->ToCanvas({point.x, point.y, 0, 0}).Min(), entry.preset->Direction());
    }
}

TutorialArrow* TutorialArrowController::CreateArrow() {
    if (!m_canvas) m_canvas = std::make_unique<GuidanceCanvas>("Tutorial/Prefabs/TutorialArrowCanvas");
    // Callers must expect null and go on without an arrow.
    if (!m_canvas->Get()) return nullptr;
    return engine::Instantiate<TutorialArrow>("Tutorial/Prefabs/TutorialArrow", m_canvas->Get());
}

void TutorialArrowController::DismissArrows() {
    // The list is emptied before the arrows are dismissed. The requests end with this loop, while
    // their arrows live on until their animations are over.
    for (const auto& request : std::exchange(m_requests, {})) {
        if (request->arrow) request->arrow->DismissAndDestroy();
    }
}

// --- preset ones

void TutorialArrowController::SetPresetArrowsDisabled(bool areDisabled) {
    if (std::exchange(m_presetArrowsDisabled, areDisabled) != areDisabled) UpdatePresetArrows();
}

void TutorialArrowController::UpdatePresetArrows() {
    for (PresetArrow& entry : m_presetArrows) {
        if (!entry.preset) continue;
        // Both the preset's own flag and the common switch must allow it. A Show while presets are
        // disabled is only remembered, and the arrow appears when they are enabled.
        if (entry.preset->ShouldShow() && !m_presetArrowsDisabled) {
            if (!entry.arrow) entry.arrow = CreateArrow();
            if (entry.arrow) entry.arrow->Present();
        } else if (entry.arrow) {
            // Dismissed but not destroyed, so the next Present can use the same arrow again.
            entry.arrow->Dismiss();
        }
    }
}

void TutorialArrowController::RegisterPresetArrow(PresetArrowComponent& preset) {
    m_presetArrows.push_back({&preset, nullptr});
}

void TutorialArrowController::DeregisterPresetArrow(PresetArrowComponent& preset) {
    // The predicate also sends the arrow away, because erasing the entry drops only the reference
    // to it.
    std::erase_if(m_presetArrows, [&preset](const PresetArrow& entry) {
        if (entry.preset.Get() != &preset) return false;
        if (entry.arrow) entry.arrow->DismissAndDestroy();
        return true;
    });
}

void PresetArrowComponent::OnCreated() {
    if (auto* controller = m_tutorialArrowController.Find()) controller->RegisterPresetArrow(*this);
}
void PresetArrowComponent::OnDestroyed() {
    if (auto* controller = m_tutorialArrowController.Find()) controller->DeregisterPresetArrow(*this);
}
void PresetArrowComponent::SetShown(bool isShown) {
    // Repeated calls with the same value stop here and don't make the controller go through its
    // presets.
    if (std::exchange(m_shouldShow, isShown) == isShown) return;
    if (auto* controller = m_tutorialArrowController.Find()) controller->UpdatePresetArrows();
}

}  // namespace Velmora::Tutorial
