#pragma once

#include <vector>

#include "engine/base/ref.h"

namespace engine {

class Component;
class Object;

// Calls the hooks of all working components, in the order of their execution numbers and then of their coming to life,
// and carries out destructions at the end of the frame.
class World {
public:
    static void Update();
    static void LateUpdate();
    static void CarryOutDestructions();
    // Counts the living, for the debug tools and for tests that look for leaks.
    static int CountObjects();

    // Makes an object's components come to life, with all that lies below it: first every created hook, then the
    // enabled ones.
    static void Awaken(Object& top);

private:
    friend class Component;
    friend class Object;
    friend class Scene;

    static void List(Component& component);
    static void SetWorking(Component& component, bool isWorking);
    // Marks it as destroyed, with all that lies below.
    static void Condemn(Object& top);
    static void Bury(Object& object);
    static void Bury(Component& component);
    static void EndComponents(Object& object);
    static void EndComponent(Component& component);
};

}  // namespace engine
