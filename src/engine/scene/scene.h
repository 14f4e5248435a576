#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/container.h"
#include "engine/base/event.h"
#include "engine/base/task.h"
#include "engine/scene/object.h"

namespace engine {

class Template;

// A loaded scene: its objects, and the services that live as long as it does.
class Scene : public Tracked {
public:
    Scene(std::string name, std::string path, Container* parent);
    ~Scene() override;

    const std::string& Name() const { return m_name; }
    // The path it was loaded from.
    const std::string& ResourcePath() const { return m_path; }
    Container& GetContainer() { return m_container; }
    const std::vector<Object*>& Roots() const { return m_roots; }
    Object* FindRoot(std::string_view name) const;

private:
    friend class Object;
    friend class Scenes;

    std::string m_name;
    std::string m_path;
    Container m_container;
    std::vector<Object*> m_roots;  // owned
};

// Binds services of one kind of scene. Every part of the game may add an installer of its own to a scene, so that the
// scene needs to know none of them:
//
//     REGISTER_INSTALLER(MatchGame, BindBoosts);   // in a .cpp; the scene's file says {"installer": "MatchGame", ...}
//
// Where services must be made in a certain order, whoever binds them, give them an Order (see Container).
using Installer = void (*)(Container& container);

#define REGISTER_INSTALLER(Name, Function)                            \
    [[maybe_unused]] static const bool k_installer_##Name##Function = \
        ::engine::Scenes::RegisterInstaller(#Name, #Function, Function)

// A scene on its way. It can be held back until the screen is covered.
class SceneLoad {
public:
    // 0.9 while everything is read and only the activation is missing; 1 at the end.
    float Progress() const { return m_progress; }
    bool IsDone() const { return m_progress >= 1; }
    void Hold() { m_isHeld = true; }
    void Release() { m_isHeld = false; }

private:
    friend class Scenes;
    float m_progress = 0;
    bool m_isHeld = false;
};

enum class SceneMode { Single, Additive };

// Loads scenes from resources and ends them. A single load ends all other scenes first; objects that are kept
// across scenes stay. The objects of a new scene are all made, then its services start, then the objects come to life.
class Scenes {
public:
    // Below these hang the containers of all scenes, and objects that are kept across scenes.
    static void SetProject(Container* project);

    // `install` may add services of its own behind those that the scene's installer binds.
    static std::shared_ptr<SceneLoad> Load(std::string_view path, SceneMode mode = SceneMode::Single,
                                           std::function<void(Container&)> install = {});
    static void Unload(std::string_view name);
    static void UnloadAll();
    static Scene* Find(std::string_view name);
    static const std::vector<std::unique_ptr<Scene>>& Loaded();

    // Where new objects without a parent go, and whose camera is the main one.
    static Scene& Active();
    static bool SetActive(Scene& scene);
    // Home of objects that survive scene loads.
    static Scene& Kept();

    static Event<Scene&, SceneMode>& LoadedEvent();
    static Event<const std::string& /* path */>& UnloadedEvent();
    static Event<Scene*, Scene&>& ActiveChangedEvent();

    // Installers of one name run in the alphabetical order of their functions.
    static bool RegisterInstaller(const char* name, const char* function, Installer installer);
    // Runs them for a container that belongs to no scene, such as the project's. False when there are none.
    static bool Install(const std::string& name, Container& container);

    // For the main loop: lets the services of all scenes have their frame.
    static void Update();
    static void LateUpdate();

private:
    static Task<> LoadSteps(std::string path, SceneMode mode, std::function<void(Container&)> install,
                            std::shared_ptr<SceneLoad> load);
    static void Begin(std::string path, SceneMode mode, const std::function<void(Container&)>& install,
                      const JsonValue& content);
};

}  // namespace engine
