/*
 * Turns JSON descriptions into trees of live objects. The JSON is first flattened, so that bases
 * and changes to parts are merged into one tree, which is then read into nodes that all later
 * objects are made from. Making objects takes three steps in a fixed order: Build creates objects
 * and components, Fill reads the fields into them by index, and Wake ends the building and lets
 * them become active. What Load reads is kept by path, failures included, until Forget. Wrong
 * shapes throw and cost the whole template, while unknown names are logged and skipped.
 */
#include "engine/scene/template.h"

#include <cctype>
#include <unordered_map>

#include "engine/app/frame_diary.h"
#include "engine/base/log.h"
#include "engine/base/resources.h"
#include "engine/scene/references.h"
#include "engine/scene/scene.h"

namespace engine {

namespace {

std::unordered_map<std::string, std::unique_ptr<Template>>& Loaded() {
    static std::unordered_map<std::string, std::unique_ptr<Template>> loaded;
    return loaded;
}

// Which part of its parent's rectangle an object holds on to, in words.
bool ReadAnchorWords(std::string_view words, Placement& place) {
    // An axis that no word names stays in the middle: "top" gives 0.5 to 0.5 in x and 1 to 1 in y.
    place.anchorMin = place.anchorMax = {0.5f, 0.5f};
    while (!words.empty()) {
        const auto space = words.find(' ');
        const std::string_view word = words.substr(0, space);
        // The rest is cut off before the word is compared, because "stretch" looks at what follows
        // it. In "bottom stretch x" it sees the "x" and does nothing, so y stays at 0 and "x"
        // widens only x: the anchors become {0, 0} and {1, 0}. Alone it fills both axes.
        words = space == std::string_view::npos ? std::string_view{} : words.substr(space + 1);
        if (word == "left") place.anchorMin.x = place.anchorMax.x = 0;
        else if (word == "right") place.anchorMin.x = place.anchorMax.x = 1;
        else if (word == "bottom") place.anchorMin.y = place.anchorMax.y = 0;
        else if (word == "top") place.anchorMin.y = place.anchorMax.y = 1;
        else if (word == "x") place.anchorMin.x = 0, place.anchorMax.x = 1;
        else if (word == "y") place.anchorMin.y = 0, place.anchorMax.y = 1;
        else if (word == "stretch" && words.starts_with('x')) continue;
        else if (word == "stretch" && words.starts_with('y')) continue;
        else if (word == "stretch") place.anchorMin = {0, 0}, place.anchorMax = {1, 1};
        else if (word != "center") return false;
    }
    return true;
}

void ReadAnchor(Placement& place, const JsonValue& json, JsonReader& reader) {
    if (json.is_string()) {
        if (!ReadAnchorWords(json.get_ref<const std::string&>(), place)) {
            reader.Expected("words such as \"top left\", \"stretch\", \"bottom stretch x\"", json);
        }
        return;
    }
    std::array<float, 4> numbers{};
    reader.Read(numbers, json);
    // The four numbers are left, bottom, right and top, as fractions of the parent's rectangle.
    place.anchorMin = {numbers[0], numbers[1]};
    place.anchorMax = {numbers[2], numbers[3]};
}

// A capital first letter sets components apart from an object's own properties. The cast is needed
// because isupper is undefined for negative values of char.
bool NamesComponent(std::string_view key) { return !key.empty() && std::isupper(static_cast<unsigned char>(key[0])); }

// Looks at direct children only, and the first of a name wins. The pointer leads into the node's
// list, so adding a child there may invalidate it.
JsonValue* FindChildNode(JsonValue& node, std::string_view name) {
    if (!node.contains("children")) return nullptr;
    for (JsonValue& child : node["children"]) {
        if (child.value("name", std::string()) == name) return &child;
    }
    return nullptr;
}

// Lays one description over another: fields of the upper win, children of the same name are merged, others are added.
void Merge(JsonValue& lower, const JsonValue& upper) {
    for (const auto& [key, value] : upper.items()) {
        if (key == "children") {
            for (const JsonValue& child : value) {
                // A child without a name matches nothing and is added. One list can also match
                // itself: its second child of a name is merged into the first, which is in the
                // lower list by then.
                JsonValue* same =
                    child.contains("name") ? FindChildNode(lower, child.value("name", std::string())) : nullptr;
                if (same) Merge(*same, child);
                else lower["children"].push_back(child);
            }
        } else if (NamesComponent(key) && value.is_object() && lower.contains(key) && lower[key].is_object()) {
            // Components merge field by field, one level deep. {"text": "B"} over {"text": "A",
            // "size": 3} gives "B" and 3, but a list or object inside a field is replaced whole.
            for (const auto& [field, content] : value.items()) lower[key][field] = content;
        } else {
            lower[key] = value;
        }
    }
}

// Throws with the place when something else stands there than what every description is made of.
void CheckShape(const JsonValue& node, const JsonReader& place) {
    // The steps after this one read these members without asking for their type. Only this node is
    // checked, as Flatten comes here again for each child, base and changed part.
    const auto refuse = [&place](std::string_view member, std::string_view expected) {
        throw DataError(fmt::format("{}: {} is expected for \"{}\"", place.Place(), expected, member));
    };
    if (!node.is_object()) throw DataError(place.Place() + ": expected an object for each part");
    for (const auto& [key, value] : node.items()) {
        if (key == "name" || key == "extends") {
            if (!value.is_string()) refuse(key, "a text");
        } else if (key == "children") {
            if (!value.is_array()) refuse(key, "a list");
        } else if (key == "parts" || NamesComponent(key)) {
            if (!value.is_object()) refuse(key, "an object");
            if (const auto enabled = value.find("enabled"); enabled != value.end() && !enabled->is_boolean())
                refuse(key + ".enabled", "true or false");
        }
    }
}

// Replaces "extends" and "parts" by what they stand for, throughout the tree. The reader knows the place.
JsonValue Flatten(const JsonValue& node, JsonReader& reader, int depth) {
    // The check must come first, since the code below takes "extends" as a text and "children" as
    // a list.
    CheckShape(node, reader);
    // Children and changed parts count towards the depth as well as bases, so this also limits how
    // deep a tree may go.
    if (depth > 16) throw DataError(reader.Place() + ": templates extend each other in a circle");
    JsonValue result = JsonValue::object();
    if (const auto base = node.find("extends"); base != node.end()) {
        const auto& path = base->get_ref<const std::string&>();
        const auto json = Resources::Json(path, "template");
        if (!json) throw DataError(fmt::format("{}: extends \"{}\", which is missing or broken", reader.Place(), path));
        JsonReader baseReader(path);
        // The base gets a reader of its own, so that its errors name the base's path and not that
        // of the template which extends it.
        result = Flatten(*json, baseReader, depth + 1);
    }
    JsonValue own = JsonValue::object();
    for (const auto& [key, value] : node.items()) {
        // Both are used up here. If they stayed, BuildNode would report them as unknown
        // properties.
        if (key == "extends" || key == "parts") continue;
        if (key != "children") {
            own[key] = value;
            continue;
        }
        own[key] = JsonValue::array();
        const JsonReader::Step list(reader, key);
        for (std::size_t i = 0; i < value.size(); ++i) {
            const JsonReader::Step step(reader, i);
            own[key].push_back(Flatten(value[i], reader, depth + 1));
        }
    }
    // Children are already flat at this point, because Merge only copies "extends" and "parts" and
    // doesn't resolve them.
    Merge(result, own);
    if (!node.contains("parts")) return result;
    const JsonReader::Step list(reader, "parts");
    for (const auto& [path, changes] : node["parts"].items()) {
        // Parts are looked up after the merge, so a path may lead to a child from the base or from
        // this node. "Panel/Title" finds "Panel" first, then "Title" among its children.
        JsonValue* part = &result;
        std::string_view rest = path;
        while (part && !rest.empty()) {
            const auto slash = rest.find('/');
            part = FindChildNode(*part, rest.substr(0, slash));
            rest = slash == std::string_view::npos ? std::string_view{} : rest.substr(slash + 1);
        }
        if (!part) throw DataError(fmt::format("{}: there is no part \"{}\"", reader.Place(), path));
        const JsonReader::Step step(reader, path);
        // The changes are flattened too, so a part can itself extend a template or change parts
        // further down.
        Merge(*part, Flatten(changes, reader, depth + 1));
    }
    return result;
}

// Starts the search for a name at the object whose fields are being read. It holds only a
// reference, so the object must outlive it.
class NearestParts final : public PartFinder {
public:
    explicit NearestParts(Object& object) : m_object(object) {}
    Object* FindPart(std::string_view path) override { return m_object.FindNearest(path); }

private:
    Object& m_object;
};

}  // namespace

const Template* Template::Load(std::string_view path) {
    const std::string key(path);
    // A null found here is a load that failed before; it is returned without another attempt or
    // message.
    if (const auto found = Loaded().find(key); found != Loaded().end()) return found->second.get();
    const FrameDiary::Work work("template", path);
    std::unique_ptr<Template> made;
    if (const auto json = Resources::Json(path, "template")) made = FromJson(*json, key);
    else Log::Error("{}: there is no such template", path);
    // The map holds pointers, so a template keeps its address when the map grows.
    return (Loaded()[key] = std::move(made)).get();
}

// Tells only that the JSON can be read. A missing base shows up in Load.
bool Template::Exists(std::string_view path) { return Resources::Json(path, "template").has_value(); }

// Destroys the templates that Load handed out, so pointers to them must not be used afterwards.
void Template::Forget() { Loaded().clear(); }

std::unique_ptr<Template> Template::FromJson(const JsonValue& json, std::string source) {
    auto made = std::make_unique<Template>();
    made->m_source = std::move(source);
    try {
        JsonReader reader(made->m_source);
        // The root is named after the last piece of the path unless it has a name: "popups/Shop"
        // gives "Shop". Without a slash, rfind returns npos, and adding 1 wraps to 0, which takes
        // the whole text.
        made->m_root = made->BuildNode(Flatten(json, reader, 0), made->m_source.substr(made->m_source.rfind('/') + 1));
    } catch (const std::exception& error) {
        Log::Error("{}", error.what());
        return nullptr;
    }
    return made;
}

Template::Node Template::BuildNode(const JsonValue& json, const std::string& defaultName) const {
    Node node;
    node.name = defaultName;
    JsonReader reader(m_source);
    const std::string name = json.value("name", defaultName);
    const JsonReader::Step step(reader, name);
    // Anchors first: the size of a stretched part means the margin that is left.
    if (json.contains("anchor")) ReadAnchor(node.place, json["anchor"], reader);
    for (const auto& [key, value] : json.items()) {
        const JsonReader::Step inside(reader, key);
        if (NamesComponent(key)) {
            // What follows '#' only keeps keys apart, so that an object can have two components of
            // a type: "Label#2" is a Label.
            const ComponentType* type = ComponentTypes::Find(std::string_view(key).substr(0, key.find('#')));
            if (!type) {
                reader.Problem("there is no component of this name");
                continue;
            }
            node.components.push_back({key, type, value.value("enabled", true), value});
            // The flag belongs to every component and is kept in the node, so it must not reach
            // ReadFields as a field.
            node.components.back().fields.erase("enabled");
        } else if (key == "name") reader.Read(node.name, value);
        else if (key == "active") reader.Read(node.isActive, value);
        else if (key == "at") reader.Read(node.place.position, value);
        else if (key == "depth") reader.Read(node.place.depth, value);
        else if (key == "size") reader.Read(node.place.size, value);
        else if (key == "pivot") reader.Read(node.place.pivot, value);
        else if (key == "rotation") reader.Read(node.place.rotation, value);
        else if (key == "scale") {
            // A single number scales both axes: 0.5 becomes {0.5, 0.5}.
            float both = 1;
            if (value.is_number()) reader.Read(both, value), node.place.scale = {both, both};
            else reader.Read(node.place.scale, value);
        } else if (key == "children") {
            for (const JsonValue& child : value) node.children.push_back(BuildNode(child, "Part"));
        } else if (key != "anchor" && key != "note") {
            reader.Problem("objects have no such property");
        }
    }
    reader.LogProblems();
    return node;
}

Object& Template::Build(const Node& node, Object* parent, Scene& scene) {
    Object& object = *new Object(node.name, scene);
    // Set before anything is attached or added, and cleared only by Wake.
    object.m_isBeingBuilt = true;
    object.m_isActive = node.isActive;
    object.m_place = node.place;
    object.Attach(parent, ~std::size_t{0});
    // Fill pairs components and children with their nodes by index, so both must be made in the
    // node's order.
    for (const ComponentNode& component : node.components) object.Add(*component.type);
    for (const Node& child : node.children) Build(child, &object, scene);
    return object;
}

void Template::Fill(const Node& node, Object& object, JsonReader& reader) {
    const JsonReader::Step step(reader, node.name);
    NearestParts parts(object);
    for (std::size_t i = 0; i < node.components.size(); ++i) {
        const ComponentNode& from = node.components[i];
        // Applies to components without fields too, hence before the check below.
        object.m_components[i]->m_isEnabled = from.isEnabled;
        if (from.fields.empty()) continue;
        const JsonReader::Step inside(reader, from.name);
        // The finder lives in this call, and each child's call sets its own before it reads
        // fields.
        reader.SetScope(&parts);
        object.m_components[i]->ReadFields(from.fields, reader);
    }
    for (std::size_t i = 0; i < node.children.size(); ++i) Fill(node.children[i], *object.m_children[i], reader);
}

void Template::Fill(Object& object) const {
    JsonReader reader(m_source);
    reader.RefuseUnknownMembers().ReplaceLists();
    Fill(m_root, object, reader);
    // A level may use it a hundred times.
    for (const std::string& problem : reader.Problems()) {
        // The set lasts as long as the template, so a problem is logged at the first object only.
        if (m_told.insert(problem).second) Log::Error("{}", problem);
    }
}

void Template::Wake(Object& object) {
    const auto finish = [](Object& built, const auto& self) -> void {
        built.m_isBeingBuilt = false;
        for (Object* child : built.m_children) self(*child, self);
    };
    // The flag is cleared in the whole tree before anything becomes active, so no object wakes
    // among parts still marked as being built.
    finish(object, finish);
    object.UpdateActive();
}

const JsonValue* Template::FindFields(const Node& node, const ComponentType& type) {
    // Own components come before those of children, and the first match in depth wins.
    for (const ComponentNode& component : node.components) {
        if (component.type == &type) return &component.fields;
    }
    for (const Node& child : node.children) {
        if (const JsonValue* found = FindFields(child, type)) return found;
    }
    return nullptr;
}

Object& Template::Instantiate(Object* parent, const std::function<void(Object&)>& prepare) const {
    const FrameDiary::Work work("objects of", m_source);
    // Without a parent the object joins the active scene, or the kept one when none is active.
    Object& object = Build(parent, parent ? parent->GetScene() : Scenes::Active());
    Fill(object);
    // The caller's changes come after the fields, so they win, and before the object wakes.
    if (prepare) prepare(object);
    Wake(object);
    return object;
}

Object& TemplateLink::Instantiate(Object* parent, const std::function<void(Object&)>& prepare) const {
    if (const Template* found = Get()) return found->Instantiate(parent, prepare);
    if (m_path.empty())
        Log::Error("A template is wanted below {}, but none is named", parent ? parent->Path() : "the scene");
    // The caller gets an object in any case, and its name shows which template was wanted.
    Object& standIn = Object::Create("Missing " + m_path, parent);
    if (prepare) prepare(standIn);
    return standIn;
}

}  // namespace engine
