#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/base/container.h"

namespace Velmora {

class DebugMenuItems;

// What a page of the debug menu shows and does. It is made from the services of the scene that is open whenever the
// page opens, and is gone when the page closes; so it names what it needs in its constructor like any service.
//
//     class HarbourPage : public DebugPage {
//     public:
//         explicit HarbourPage(Harbour& harbour) : m_harbour(harbour) {}
//         void Populate(DebugMenuItems& items) override {
//             items.AddButton("Ring the bell", [this] { m_harbour.Ring(); });
//         }
//     };
//     REGISTER_DEBUG_PAGE(HarbourPage);    // in the .cpp; a page's template names it among its "contents"
//
// One that makes sense in a single scene says so: `static constexpr const char* k_scene = "WorldBuilderScene";`
class DebugPage : public engine::Tracked {
public:
    virtual void Populate(DebugMenuItems& items) = 0;
    // The tester leaves the page. Not called when the scene ends under it.
    virtual void OnClosed() {}
};

// All kinds of pages, by the names of their classes.
class DebugPages {
public:
    struct Kind {
        std::function<std::unique_ptr<DebugPage>(engine::Container&)> make;
        std::string scene;  // the only one in which it works; empty: all
    };

    static const Kind* Find(const std::string& name);
    template <class Page>
    static bool Register(const std::string& name) {
        Kind kind{[](engine::Container& scene) -> std::unique_ptr<DebugPage> { return scene.Make<Page>(); }, {}};
        if constexpr (requires { Page::k_scene; }) kind.scene = Page::k_scene;
        return Add(name, std::move(kind));
    }

private:
    static bool Add(const std::string& name, Kind kind);
};

#define REGISTER_DEBUG_PAGE(Class) \
    [[maybe_unused]] static const bool k_debugPage##Class = ::Velmora::DebugPages::Register<Class>(#Class)

}  // namespace Velmora
