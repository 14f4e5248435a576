/*
 * Turns tweaks from content data into objects that restyle a view. The kind's name picks a maker
 * from a table, the maker fills the tweak's fields from JSON, and Apply later changes the object
 * or its label. Tweaks whose Apply is short have it in their header; the longer ones follow here.
 */
#include <functional>

#include "core/tweaks/object_tweaks.h"
#include "core/tweaks/rich_text_tweaks.h"
#include "core/utils/log_utils.h"

namespace Velmora {

namespace {

using Maker = std::function<std::unique_ptr<PropertyTweak>(const engine::JsonValue& data, const std::string& type)>;

// Null data leaves the tweak at its default values. Problems in the data are logged, and the tweak
// is returned all the same.
template <class Tweak>
Maker MakerOf() {
    return [](const engine::JsonValue& data, const std::string& type) {
        auto tweak = std::make_unique<Tweak>();
        engine::JsonReader reader("a tweak of type " + type);
        if (!data.is_null()) reader.Read(*tweak, data).LogProblems();
        return tweak;
    };
}

// The keys are the names that content data uses, so renaming one breaks existing data. A new kind
// of tweak can't be made until it has an entry here.
const engine::OrderedMap<std::string, Maker>& Makers() {
    static const engine::OrderedMap<std::string, Maker> makers{
        {"ObjectActive", MakerOf<ObjectActiveTweak>()},
        {"ObjectTransformLocalPosition", MakerOf<ObjectTransformLocalPositionTweak>()},
        {"ObjectTransformLocalRotation", MakerOf<ObjectTransformLocalRotationTweak>()},
        {"ObjectTransformUniformLocalScale", MakerOf<ObjectTransformUniformLocalScaleTweak>()},
        {"RichTextColour", MakerOf<RichTextColourTweak>()},
        {"RichTextColourGradient", MakerOf<RichTextColourGradientTweak>()},
        {"RichTextMaterial", MakerOf<RichTextMaterialTweak>()},
    };
    return makers;
}

}  // namespace

std::unique_ptr<PropertyTweak> PropertyTweakProvider::CreateFromRaw(const RawPropertyTweak& raw) const {
    const Maker* maker = Makers().Find(raw.type);
    return maker ? (*maker)(raw.data, raw.type) : nullptr;
}

// Unknown kinds are left out, so the result can be shorter than the input and positions in the two
// needn't match.
std::vector<std::unique_ptr<PropertyTweak>> PropertyTweakProvider::CreateFromRaw(
    const std::vector<RawPropertyTweak>& raws) const {
    std::vector<std::unique_ptr<PropertyTweak>> tweaks;
    for (const RawPropertyTweak& raw : raws) {
        if (auto tweak = CreateFromRaw(raw)) tweaks.push_back(std::move(tweak));
    }
    return tweaks;
}

void ObjectTransformLocalPositionTweak::Apply(engine::Object& object) const {
    if (!Relative) return object.SetLocalPosition(Vector());
    // Turns the offset with the object but leaves its scale out: at a quarter turn, X = 10 moves
    // it 10 along the parent's vertical axis, whatever its size. Z is added unturned.
    const engine::Vec2 turned = engine::Affine::From({}, object.Rotation(), {1, 1}).Vector({X, Y});
    object.SetLocalPosition(object.LocalPosition() + engine::Vec3(turned, Z));
}

// A relative red of 0.5 on a text with 0.8 gives 0.4. Alpha starts at 0, so data that leaves A out
// makes the text fully transparent, relative or not.
void RichTextColourTweak::Apply(engine::Label& label) const {
    const engine::Color colour{R, G, B, A};
    label.SetColor(Relative ? label.FullStyle().color * colour : colour);
}

void RichTextColourGradientTweak::Apply(engine::Label& label) const {
    if (!Enabled) return label.SetGradient(std::nullopt);
    const engine::TextStyle style = label.FullStyle();
    // A text without a gradient starts from its plain colour in all four corners, so corners that
    // get no choice look as before.
    engine::TextGradient gradient =
        style.gradient.value_or(engine::TextGradient{style.color, style.color, style.color, style.color});
    // Takes the first choice that is given and ignores the rest. With Top and Left set, the top
    // left corner gets Top alone, and the bottom left one gets Left unless Bottom is set too.
    const auto change = [this](engine::Color& corner, const auto&... choices) {
        for (const auto* choice : {&choices...}) {
            if (!*choice) continue;
            corner = Relative ? corner * (*choice)->Colour() : (*choice)->Colour();
            return;
        }
    };
    change(gradient.topLeft, Top, Left, TopLeft);
    change(gradient.topRight, Top, Right, TopRight);
    change(gradient.bottomLeft, Bottom, Left, BottomLeft);
    change(gradient.bottomRight, Bottom, Right, BottomRight);
    label.SetGradient(gradient);
}

// These colours replace the old ones, as there is no relative form. An unknown name is only warned
// about, and the others still apply.
void RichTextMaterialTweak::Apply(engine::Label& label) const {
    for (const auto& [name, colour] : Colours) {
        if (name == "color") label.SetTint(colour.Colour());
        else if (name == "outlineColor") label.SetOutline(colour.Colour());
        else LogUtils::WarningLog(fmt::format("texts have no colour called \"{}\"", name));
    }
}

}  // namespace Velmora
