#pragma once

#include <string>
#include <string_view>

#include "core/popups/popup_manager.h"

namespace Velmora::UI {

// What many screens do with rectangles and popups.
class UIUtils {
public:
    // Makes a part that was measured for 1920x1080 as large as it must be for another resolution; the uniform ones keep
    // its shape and go by the width.
    static void ScaleUIObjectToResolution(engine::Object& object, engine::Vec2 resolution);
    static void ScaleUIObjectToMatchUniformResolution(engine::Object& object, engine::Vec2 resolution);
    static engine::Vec2 ScaleVectorToMatchResolutionUniform(engine::Vec2 vector, engine::Vec2 resolution);
    // Scales a part until it covers another one. Throws when one of them has no width or height.
    static void ScaleUIObjectToMatchAnother(engine::Object& object, const engine::Object& other);
    static void ScaleUIObjectToMatchAnotherUniform(engine::Object& object, const engine::Object& other);

    static engine::Routine WaitForUserToClosePopup(engine::Ref<AbstractPopupController> popup);
    static engine::Routine PushPopupAndWaitForPreviousPopupToHide(engine::Ref<AbstractPopupController> popup,
                                                                  engine::Ref<PopupManager> popupManager);
};

// What the object tree does not do by itself.
class TransformExtension {
public:
    // The whole of a child is searched before the next child. None when there is no part of that name.
    static engine::Object* FindChildRecursive(const engine::Object& parent, std::string_view name);
    static int ChildCountActiveSelves(const engine::Object& object);
    // "Root/Panel/Title"; from the top of the scene when the object is not below the root.
    static std::string GetPath(const engine::Object& object, const engine::Object* root);
    // Puts all parts where parts of the same name and number stand below the source.
    static void CopyHierarchyTransformSettings(engine::Object& target, const engine::Object& source);
};

}  // namespace Velmora::UI
