/*
 * Builds the palette once at the start, one object per library folder with its entries inside, and
 * hands a clicked entry to the editor.
 */
#include "match3/editor/palette_panel.h"

#include "engine/ui/button.h"

namespace Velmora::LevelEditor {

REGISTER_COMPONENT(PalettePanel);

void PalettePanel::OnStart() {
    for (const EntityLibraryData::Folder& folder : m_editor->Library().children) {
        engine::Object& object = m_folder.Instantiate(m_content);
        object.FindChild("Title")->Get<engine::Label>()->SetText(folder.name);
        for (const EntityLibraryData::Entity& entry : folder.entries) AddEntry(entry, *object.FindChild("Entries"));
    }
}

void PalettePanel::AddEntry(const EntityLibraryData::Entity& entry, engine::Object& folder) {
    engine::Object& object = m_entry.Instantiate(&folder);
    object.FindChild("Name")->Get<engine::Label>()->SetText(entry.name);
    auto* picture = object.FindChild("Picture")->Get<engine::Image>();
    // An entry without a picture hides the image and is known by its name alone.
    if (const engine::SpriteRef sprite = m_editor->PictureOf(entry)) picture->SetSprite(sprite);
    else picture->GetObject().SetActive(false);
    object.FindChild("Badge")->SetActive(!entry.badge.empty());
    if (!entry.badge.empty()) object.FindChild("Badge")->Get<engine::Image>()->SetSprite(entry.badge);
    // The handler keeps references to the entry and its object, so the library's entries must stay
    // in place as long as the buttons can be clicked.
    object.Get<engine::Button>()->ClickEvent().Add(this, [this, &entry, &object] {
        Mark(object);
        m_editor->ChoosePaletteEntry(entry);
    });
}

void PalettePanel::Mark(engine::Object& entry) {
    // Nothing is marked before the first click.
    if (m_marked) m_marked->SetActive(false);
    m_marked = entry.FindChild("Mark");
    m_marked->SetActive(true);
}

}  // namespace Velmora::LevelEditor
