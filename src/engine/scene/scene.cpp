#include "engine/scene/scene.h"

#include <algorithm>
#include <map>

#include "engine/app/frame_diary.h"
#include "engine/base/log.h"
#include "engine/base/resources.h"
#include "engine/scene/expected_pictures.h"
#include "engine/scene/template.h"
#include "engine/scene/world.h"

namespace engine {

namespace {

struct SceneState {
    Container* project = nullptr;
    std::vector<SpriteRef> laterPictures;  // kept at hand for the scene
    std::vector<std::unique_ptr<Scene>> loaded;
    std::unique_ptr<Scene> kept;
    Scene* active = nullptr;
    Event<Scene&, SceneMode> loadedEvent;
    Event<const std::string&> unloadedEvent;
    Event<Scene*, Scene&> activeChangedEvent;
};

SceneState& State() {
    static SceneState state;
    return state;
}

// By their name, and the functions by theirs.
using InstallerMap = std::map<std::string, std::map<std::string, Installer>, std::less<>>;

InstallerMap& Installers() {
    static InstallerMap installers;
    return installers;
}

// What popups and the like will show some time. First comes what the scene shows at once.
Task<> ReadLater(std::string scene, JsonValue pictures) {
    constexpr float k_firstFrames = 0.1f;
    co_await Seconds(k_firstFrames);
    const auto shown = Until([] { return !Texture::IsAnyMissing(); });
    co_await shown;
    if (State().active && State().active->ResourcePath() == scene)
        State().laterPictures = ExpectPictures(PictureNamesIn(pictures));
}

std::string NameOfPath(std::string_view path) { return std::string(path.substr(path.rfind('/') + 1)); }

}  // namespace

Scene::Scene(std::string name, std::string path, Container* parent)
    : m_name(std::move(name)), m_path(std::move(path)), m_container("the scene " + m_name, parent) {}

Scene::~Scene() {
    // The objects' last hooks may still use the scene's services.
    while (!m_roots.empty()) {
        for (Object* root : std::vector<Object*>(m_roots)) root->Destroy();
        World::CarryOutDestructions();
    }
}

Object* Scene::FindRoot(std::string_view name) const {
    for (Object* root : m_roots) {
        if (root->Name() == name) return root;
    }
    return nullptr;
}

void Scenes::SetProject(Container* project) {
    UnloadAll();
    State().project = project;
}

Event<Scene&, SceneMode>& Scenes::LoadedEvent() { return State().loadedEvent; }
Event<const std::string&>& Scenes::UnloadedEvent() { return State().unloadedEvent; }
Event<Scene*, Scene&>& Scenes::ActiveChangedEvent() { return State().activeChangedEvent; }
const std::vector<std::unique_ptr<Scene>>& Scenes::Loaded() { return State().loaded; }

Scene* Scenes::Find(std::string_view name) {
    for (const auto& scene : State().loaded) {
        if (scene->Name() == name) return scene.get();
    }
    return nullptr;
}

Scene& Scenes::Kept() {
    auto& kept = State().kept;
    if (!kept) kept = std::make_unique<Scene>("Kept", "", State().project);
    return *kept;
}

Scene& Scenes::Active() { return State().active ? *State().active : Kept(); }

bool Scenes::SetActive(Scene& scene) {
    Scene* previous = State().active;
    if (previous == &scene) return false;
    State().active = &scene;
    State().activeChangedEvent.Raise(previous, scene);
    return true;
}

bool Scenes::RegisterInstaller(const char* name, const char* function, Installer installer) {
    Installers()[name][function] = installer;
    return true;
}

bool Scenes::Install(const std::string& name, Container& container) {
    const auto found = Installers().find(name);
    if (found == Installers().end()) return false;
    for (const auto& [function, install] : found->second) install(container);
    return true;
}

std::shared_ptr<SceneLoad> Scenes::Load(std::string_view path, SceneMode mode,
                                        std::function<void(Container&)> install) {
    auto load = std::make_shared<SceneLoad>();
    LoadSteps(std::string(path), mode, std::move(install), load).Forget();
    return load;
}

Task<> Scenes::LoadSteps(std::string path, SceneMode mode, std::function<void(Container&)> install,
                         std::shared_ptr<SceneLoad> load) {
    const auto parsing = OnWorker([path] { return Resources::Json(path, "scene"); });
    const std::optional<JsonValue> content = co_await parsing;
    if (!content) {
        Log::Error("{}: the scene is missing or broken", path);
        load->m_progress = 1;
        co_return;
    }
    const auto naming =
        OnWorker([objects = content->value("objects", JsonValue())] { return PictureNamesIn(objects); });
    const auto pictures = std::make_shared<std::vector<SpriteRef>>(ExpectPictures(co_await naming));
    const auto reading = Until([pictures] { return AreRead(*pictures); });
    co_await reading;
    load->m_progress = 0.9f;
    co_await NextFrame();
    const auto loading = Until([load] { return !load->m_isHeld; });
    co_await loading;
    Begin(path, mode, install, *content);
    load->m_progress = 1;
    if (mode == SceneMode::Single && content->contains("pictures")) ReadLater(path, content->at("pictures")).Forget();
}

// A scene file: {"installer": "MatchGame", "objects": [templates' nodes], "pictures": ["gifts/box_red"]}; the pictures
// are those that the objects don't name, and that it will show all the same.
void Scenes::Begin(std::string path, SceneMode mode, const std::function<void(Container&)>& install,
                   const JsonValue& content) {
    const FrameDiary::Work work("scene", path);
    FrameDiary::NoteScene();
    auto made = std::make_unique<Scene>(NameOfPath(path), path, State().project);
    Scene& scene = *made;
    if (mode == SceneMode::Single) {
        // The old scenes' services end before the new ones begin; objects without a home go to the kept scene
        // meanwhile.
        // Their pictures go first: whoever makes room at the end of a scene must find them unused.
        State().laterPictures.clear();
        while (!State().loaded.empty()) Unload(State().loaded.back()->Name());
    }
    State().loaded.push_back(std::move(made));

    const std::string installer = content.value("installer", std::string());
    if (!installer.empty() && !Install(installer, scene.GetContainer()))
        Log::Error("{}: there is no installer \"{}\"", path, installer);
    if (install) install(scene.GetContainer());

    // All objects are there before the first one is filled: fields may name any of them.
    std::vector<std::pair<std::unique_ptr<Template>, Object*>> objects;
    for (const JsonValue& node : content.value("objects", JsonValue::array())) {
        if (auto found = Template::FromJson(node, path)) {
            Object& object = found->Build(nullptr, scene);
            objects.emplace_back(std::move(found), &object);
        }
    }
    for (const auto& [description, object] : objects) description->Fill(*object);
    Scene* previous = State().active;
    if (mode == SceneMode::Single) State().active = &scene;
    scene.GetContainer().Start();
    // All objects are made before the first one wakes, and all wake before the first has its first frame.
    for (const auto& [description, object] : objects) Template::Wake(*object);
    if (mode == SceneMode::Single) State().activeChangedEvent.Raise(previous, scene);
    State().loadedEvent.Raise(scene, mode);
    FrameDiary::NoteMoment(scene.Name() + " stands");
}

void Scenes::Unload(std::string_view name) {
    auto& loaded = State().loaded;
    const auto found =
        std::find_if(loaded.begin(), loaded.end(), [&](const auto& scene) { return scene->Name() == name; });
    if (found == loaded.end()) return;
    const std::string path = (*found)->ResourcePath();
    const FrameDiary::Work work("the end of", path);
    std::unique_ptr<Scene> ending = std::move(*found);
    loaded.erase(found);
    for (Object* root : std::vector<Object*>(ending->m_roots)) root->Destroy();
    World::CarryOutDestructions();
    if (State().active == ending.get()) State().active = loaded.empty() ? nullptr : loaded.front().get();
    // Its services may hold pictures, which whoever hears of the end gives back.
    ending = nullptr;
    State().unloadedEvent.Raise(path);
}

void Scenes::UnloadAll() {
    while (!State().loaded.empty()) Unload(State().loaded.back()->Name());
    State().kept.reset();
    State().laterPictures.clear();
    State().active = nullptr;
}

void Scenes::Update() {
    for (std::size_t i = 0; i < State().loaded.size(); ++i) State().loaded[i]->GetContainer().Update();
}

void Scenes::LateUpdate() {
    for (std::size_t i = 0; i < State().loaded.size(); ++i) State().loaded[i]->GetContainer().LateUpdate();
}

}  // namespace engine
