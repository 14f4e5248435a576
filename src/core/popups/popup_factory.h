#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "core/popups/abstract_popup_controller.h"
#include "engine/base/container.h"
#include "engine/scene/template.h"

namespace Velmora {

// One step of finishing a new popup; what it returns stays with the popup.
using PopupPostProcess = std::function<std::unique_ptr<BasePopupExtension>(AbstractPopupController&)>;

// The steps that all popups share: each gets a canvas group, and is locked while it closes.
class SharedExtendedPopupFactory {
public:
    static std::vector<PopupPostProcess> PostProcessActions();
    static void PostProcess(const std::vector<PopupPostProcess>& actions, AbstractPopupController& popup);
};

// Makes popups of one class from their template. Arguments go to the popup's Construct before it comes to life:
//
//     ExtendedPopupFactory<QuitLevelPopup, const Objectives&> factory(container, "Prefabs/UI/Popups/QuitLevelPopup");
//     popups.EnqueuePopup(*factory.Create(objectives));
template <class Popup, class... Arguments>
class PostProcessPopupInjectionFactory {
public:
    PostProcessPopupInjectionFactory(engine::Container& container, std::string templatePath)
        : m_container(container), m_templatePath(std::move(templatePath)) {}
    virtual ~PostProcessPopupInjectionFactory() = default;

    // None, with an error in the log, when the template is missing or holds no such popup.
    Popup* Create(Arguments... arguments) const {
        const engine::Container::Scope scope(m_container);
        Popup* popup = engine::Instantiate<Popup>(m_templatePath, nullptr, [&]([[maybe_unused]] Popup& made) {
            if constexpr (sizeof...(Arguments) > 0) made.Construct(arguments...);
        });
        if (popup) SharedExtendedPopupFactory::PostProcess(PostProcessActions(), *popup);
        return popup;
    }

    virtual std::vector<PopupPostProcess> PostProcessActions() const { return m_postProcessActions; }
    void SetPostProcessActions(std::vector<PopupPostProcess> actions) { m_postProcessActions = std::move(actions); }

private:
    engine::Container& m_container;
    std::string m_templatePath;
    std::vector<PopupPostProcess> m_postProcessActions;
};

// The usual factory, with the steps that all popups share.
template <class Popup, class... Arguments>
class ExtendedPopupFactory : public PostProcessPopupInjectionFactory<Popup, Arguments...> {
public:
    using PostProcessPopupInjectionFactory<Popup, Arguments...>::PostProcessPopupInjectionFactory;
    std::vector<PopupPostProcess> PostProcessActions() const override {
        return SharedExtendedPopupFactory::PostProcessActions();
    }
};

}  // namespace Velmora
