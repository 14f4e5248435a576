#pragma once

#include <deque>
#include <functional>
#include <string>

#include "engine/animation/animator.h"
#include "engine/scene/template.h"
#include "engine/ui/image.h"
#include "ui/text/localised_text.h"

namespace Velmora::UI {

// One thing that a toast says.
struct ToastMessage {
    std::string text;  // a key
    engine::SpriteRef picture;
    DESCRIBE(ToastMessage, (), text, picture)
};

// The banner over the board that says one thing after another, and is gone after the last.
// Its clip calls OnToastPresented when a message has arrived, and OnAnimationComplete when it has left.
class ToastViewController : public engine::Component {
public:
    std::function<void()> onToastPresentedDelegate;
    std::function<void()> onCeremonyFinishedDelegate;

    void Initialise(std::deque<ToastMessage> messages);
    // False when nothing is left to say.
    bool PresentNextMessage();
    void OnToastPresented();
    void OnAnimationComplete();

private:
    engine::Ref<engine::Animator> animator;
    engine::Ref<LocalisedText> m_text;
    engine::Ref<engine::Image> m_picture;
    std::deque<ToastMessage> m_pendingToasts;
    DESCRIBE(ToastViewController, (engine::Component), animator, m_text, m_picture, OnToastPresented,
             OnAnimationComplete)
};

// Makes the toasts that the board needs, as Settings/Toasts.json words them.
class ToastViewFactory {
public:
    struct Settings {
        static constexpr const char* k_path = "Settings/Toasts";
        engine::TemplateLink toastViewTemplate;
        ToastMessage outOfMoves;
        ToastMessage shuffle;
        ToastMessage noMatches;
        DESCRIBE(Settings, (), toastViewTemplate, outOfMoves, shuffle, noMatches)
    };
    explicit ToastViewFactory(Settings settings) : m_settings(std::move(settings)) {}

    // Nothing can be moved, and shuffling did not help. None, with an error in the log, when the template is broken.
    ToastViewController* LaunchOutOfMoves(engine::Object& parent) const;
    ToastViewController* LaunchShuffleCeremony(engine::Object& parent) const;

private:
    ToastViewController* Launch(engine::Object& parent, std::deque<ToastMessage> messages) const;
    Settings m_settings;
};

}  // namespace Velmora::UI
