/*
 * Sizes and scales interface parts, waits for popups, and searches or copies object trees, with no
 * state of its own. Sizing for a resolution multiplies the present size, while matching another
 * part sets a scale worked out from both sizes. The popup routines wait on a condition that they
 * give to engine::Until. The tree helpers call themselves, downwards for a search or a copy and
 * upwards for a path.
 */
#include "ui/layout/ui_utils.h"

#include <algorithm>
#include <stdexcept>

namespace Velmora::UI {

namespace {

constexpr engine::Vec2 k_referenceResolution = engine::Canvas::k_referenceSize;

engine::Vec2 ScaleToCover(const engine::Object& object, const engine::Object& other) {
    const engine::Vec2 own = object.Size(), wanted = other.Size();
    if (own.x == 0 || own.y == 0 || wanted.x == 0 || wanted.y == 0) {
        throw std::invalid_argument(
            fmt::format("{} can't be scaled to {}: one has no width or height", object.Path(), other.Path()));
    }
    // Axis by axis: a part of 200x100 and a target of 400x300 give (2, 3).
    return wanted / own;
}

}  // namespace

void UIUtils::ScaleUIObjectToResolution(engine::Object& object, engine::Vec2 resolution) {
    // Starts from the present size, so a second call scales again: at 3840 wide, 100 becomes 200,
    // then 400.
    object.SetSize(object.Size() * (resolution / k_referenceResolution));
}

void UIUtils::ScaleUIObjectToMatchUniformResolution(engine::Object& object, engine::Vec2 resolution) {
    object.SetSize(ScaleVectorToMatchResolutionUniform(object.Size(), resolution));
}

engine::Vec2 UIUtils::ScaleVectorToMatchResolutionUniform(engine::Vec2 vector, engine::Vec2 resolution) {
    return vector * (resolution.x / k_referenceResolution.x);
}

void UIUtils::ScaleUIObjectToMatchAnother(engine::Object& object, const engine::Object& other) {
    object.SetScale(ScaleToCover(object, other));
}

void UIUtils::ScaleUIObjectToMatchAnotherUniform(engine::Object& object, const engine::Object& other) {
    object.SetScale(ScaleToCover(object, other).x);
}

// A popup that is closed is destroyed in the same frame, whoever closed it.
engine::Routine UIUtils::WaitForUserToClosePopup(engine::Ref<AbstractPopupController> popup) {
    const auto untilClosed = engine::Until([popup] { return !popup; });
    co_await untilClosed;
}

engine::Routine UIUtils::PushPopupAndWaitForPreviousPopupToHide(engine::Ref<AbstractPopupController> popup,
                                                                engine::Ref<PopupManager> popupManager) {
    // Shared with the callback, which may outlive this routine and must still have somewhere to
    // write.
    const auto isPushed = std::make_shared<bool>(false);
    popupManager->PushPopup(*popup, [isPushed] { *isPushed = true; });
    // Once the manager is gone the callback may never come, so its loss ends the wait, too.
    const auto untilPushed = engine::Until([isPushed, popupManager] { return *isPushed || !popupManager; });
    co_await untilPushed;
}

engine::Object* TransformExtension::FindChildRecursive(const engine::Object& parent, std::string_view name) {
    for (engine::Object* child : parent.Children()) {
        // A child's own name counts before anything below it; the parent's is not looked at.
        if (child->Name() == name) return child;
        if (engine::Object* found = FindChildRecursive(*child, name)) return found;
    }
    return nullptr;
}

int TransformExtension::ChildCountActiveSelves(const engine::Object& object) {
    return static_cast<int>(std::count_if(object.Children().begin(), object.Children().end(),
                                          [](const engine::Object* child) { return child->IsActive(); }));
}

std::string TransformExtension::GetPath(const engine::Object& object, const engine::Object* root) {
    // The root's own name is part of the path: Title below Panel gives "Panel/Title" when Panel is
    // the root.
    if (&object == root || !object.Parent()) return object.Name();
    return GetPath(*object.Parent(), root) + "/" + object.Name();
}

void TransformExtension::CopyHierarchyTransformSettings(engine::Object& target, const engine::Object& source) {
    const std::size_t count = std::min(target.Children().size(), source.Children().size());
    for (std::size_t i = 0; i < count; ++i) {
        engine::Object& child = *target.Children()[i];
        const engine::Object& model = *source.Children()[i];
        // A different name at the same number leaves out that child with all that is below it.
        if (child.Name() != model.Name()) continue;
        child.SetRotation(model.Rotation());
        child.SetScale(model.Scale());
        child.SetLocalPosition(model.LocalPosition());
        CopyHierarchyTransformSettings(child, model);
    }
}

}  // namespace Velmora::UI
