#pragma once

#include <functional>
#include <string>

#include "engine/ui/alignment.h"

// What scripts can lay over the whole picture of a dialogue.
namespace Velmora::DialogueSystem {

class IDialogueEffect {
public:
    virtual ~IDialogueEffect() = default;
    // Told when the effect is seen from now on, or not any more.
    std::function<void(bool)> ActivenessChanged;
};

// Something that grows visible and vanishes.
class IFadeEffect : public IDialogueEffect {
public:
    virtual void SetFadeLevel(float alpha) = 0;
    // Takes the place of a fade that is still going on. Without a duration the end is there at once.
    virtual void Fade(float startAlpha, float endAlpha, float duration, std::function<void()> onComplete) = 0;
};

struct TextFormattingOptions {
    float TextSize = 0;  // 0 keeps the size it has
    engine::Alignment Alignment = engine::Alignment::Center;
};

// A text over the whole picture: "Three weeks earlier".
class ITextEffect : public IFadeEffect {
public:
    virtual void SetText(const std::string& text, const TextFormattingOptions& options) = 0;
};

// The light in which everything is seen, by a preset such as "Settings/Tints/Night".
class ITintEffect : public IDialogueEffect {
public:
    virtual bool IsEnabled() const = 0;
    virtual void SetEnabled(bool isEnabled) = 0;
    virtual void SetTintPreset(const std::string& presetPath) = 0;
};

}  // namespace Velmora::DialogueSystem
