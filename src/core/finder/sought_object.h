#pragma once

#include "core/finder/object_finder_system.h"

namespace Velmora {

// An object request that is looked for as long as it lives.
class SoughtObject : public ObjectRequest {
public:
    // Begins with Seek, so that a listener already knows whose object it hears of.
    SoughtObject(ObjectFinderSystem& finder, std::string_view request, IObjectRequestListener* listener = nullptr)
        : ObjectRequest(request, listener), m_finder(finder) {}
    ~SoughtObject() override { m_finder.RemoveRequest(*this); }
    SoughtObject(const SoughtObject&) = delete;
    SoughtObject& operator=(const SoughtObject&) = delete;

    void Seek() { m_finder.AddRequest(*this); }

private:
    ObjectFinderSystem& m_finder;
};

}  // namespace Velmora
