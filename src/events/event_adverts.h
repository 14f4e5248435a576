#pragma once

#include <algorithm>
#include <vector>

namespace engine {
class Object;
}

namespace Velmora {

// A live event's invitation, for screens that have room for one.
class IEventAdvert {
public:
    virtual ~IEventAdvert() = default;
    virtual int AdvertPriority() const = 0;  // the lowest number is shown
    virtual bool HasAdvert() const = 0;
    virtual engine::Object* GetAdvertObject() = 0;
};

// Chooses among the invitations of all live events. Whoever registers one takes it back before it is destroyed.
class EventAdvertProvider {
public:
    void RegisterAdvert(IEventAdvert& advert) {
        if (std::ranges::find(m_eventAdverts, &advert) == m_eventAdverts.end()) m_eventAdverts.push_back(&advert);
    }
    void UnRegisterAdvert(const IEventAdvert& advert) { std::erase(m_eventAdverts, &advert); }
    // None when no event has one now. Of equal ones the first counts.
    engine::Object* TryGetEventAdvertObject() const {
        IEventAdvert* chosen = nullptr;
        for (IEventAdvert* advert : m_eventAdverts) {
            if (advert->HasAdvert() && (!chosen || advert->AdvertPriority() < chosen->AdvertPriority()))
                chosen = advert;
        }
        return chosen ? chosen->GetAdvertObject() : nullptr;
    }

private:
    std::vector<IEventAdvert*> m_eventAdverts;
};

}  // namespace Velmora
