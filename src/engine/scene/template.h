#pragma once

#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/json_mapping.h"
#include "engine/base/log.h"
#include "engine/scene/object.h"

namespace engine {

// A thing that designers describe in a file and the game makes copies of: a button, a popup, a board piece.
//
//     {
//       "extends": "Controls/GreenButton",             // begin with another template
//       "name": "PlayButton", "at": [0, -80], "size": [420, 130],
//       "Button": {"onClick": "StartScreen.OnPlay"},     // a component and its fields
//       "parts": {"Label": {"Label": {"text": "B[PLAY]"}}},   // change parts of the other template by their path
//       "children": [ ... ]
//     }
//
// Names with a capital are components ("Image#2" for a second of a kind), others belong to the object:
// name, active, at, depth, size, anchor, pivot, rotation, scale, extends, parts, children.
// "anchor" is a word ("top left", "stretch", "stretch x", "bottom"), or [minX, minY, maxX, maxY].
// A component field that refers to a part names it: the nearest part of that name is meant.
class Template {
public:
    // Null, with an error in the log, when the template is missing or broken. Loaded templates are kept.
    static const Template* Load(std::string_view path);
    static bool Exists(std::string_view path);
    // Makes one from JSON at hand: scenes and tests do.
    static std::unique_ptr<Template> FromJson(const JsonValue& json, std::string source);
    static void Forget();

    // Makes the objects; they have come to life when the call returns, but have not had their first frame.
    // `prepare` may set fields before that.
    Object& Instantiate(Object* parent = nullptr, const std::function<void(Object&)>& prepare = {}) const;

    // The first component of a kind with its fields, but without an object: for reading settings off the template.
    template <class T>
    std::unique_ptr<T> Peek() const {
        const JsonValue* fields = FindFields(m_root, ComponentTypeOf<T>());
        if (!fields) return nullptr;
        auto component = std::make_unique<T>();
        JsonReader(m_source).ReadFields(component.get(), TypeOf<T>(), *fields);
        return component;
    }

    const std::string& Source() const { return m_source; }

private:
    friend class Scenes;
    struct ComponentNode {
        std::string name;
        const ComponentType* type;
        bool isEnabled;
        JsonValue fields;
    };
    struct Node {
        std::string name;
        bool isActive = true;
        Placement place;
        std::vector<ComponentNode> components;
        std::vector<Node> children;
    };

    Node BuildNode(const JsonValue& json, const std::string& defaultName) const;
    static const JsonValue* FindFields(const Node& node, const ComponentType& type);
    static Object& Build(const Node& node, Object* parent, Scene& scene);
    static void Fill(const Node& node, Object& object, JsonReader& reader);
    // The three steps of instantiating; a scene takes each of them for all its objects before the next.
    Object& Build(Object* parent, Scene& scene) const { return Build(m_root, parent, scene); }
    void Fill(Object& object) const;
    static void Wake(Object& object);

    std::string m_source;
    Node m_root;
    mutable std::set<std::string> m_told;  // problems that stand in the log
};

// A template named in a component's field: `TemplateLink m_row;` with "row": "Controls/LeaderboardRow" in data.
// Loaded when first used.
class TemplateLink {
public:
    TemplateLink() = default;
    explicit TemplateLink(std::string path) : m_path(std::move(path)) {}
    const std::string& Path() const { return m_path; }
    explicit operator bool() const { return !m_path.empty(); }
    const Template* Get() const { return m_path.empty() ? nullptr : Template::Load(m_path); }
    // An empty object stands in for a missing template, so that the game goes on.
    Object& Instantiate(Object* parent = nullptr, const std::function<void(Object&)>& prepare = {}) const;

private:
    std::string m_path;
};

template <>
struct JsonConverter<TemplateLink> {
    static void Read(TemplateLink& value, const JsonValue& json, JsonReader& reader) {
        std::string path;
        reader.Read(path, json);
        value = TemplateLink(path);
    }
    static void Write(const TemplateLink& value, JsonValue& json, JsonWriter&) { json = value.Path(); }
};

// Makes the objects of a template and gives one of their components.
template <class T>
T* Instantiate(std::string_view path, Object* parent = nullptr, const std::function<void(T&)>& prepare = {}) {
    const Template* found = Template::Load(path);
    if (!found) return nullptr;
    T* component = nullptr;
    Object& object = found->Instantiate(parent, [&](Object& made) {
        component = made.GetInChildren<T>(true);
        if (component && prepare) prepare(*component);
    });
    if (!component) {
        Log::Error("{}: the template has no {}", path, TypeNameOf(typeid(T)));
        object.Destroy();
    }
    return component;
}

}  // namespace engine
