/*
 * Lets the designer start, open and save levels from the panel. Dropping unsaved changes or
 * replacing another level takes a second press, remembered in m_wasWarned and m_replaced. The name
 * field follows the current file only when that file changes.
 */
#include "match3/editor/files_panel.h"

#include "engine/ui/button.h"

namespace Velmora::LevelEditor {

REGISTER_COMPONENT(FilesPanel);

void FilesPanel::OnStart() {
    m_editor->OnLevelChangedEvent.Add(this, &FilesPanel::Refresh);
    ProposeName();
}

// A name that the designer has chosen stays, whatever he does to the level.
void FilesPanel::Refresh() {
    // Any change of the level makes both earlier warnings void, so the next press warns again.
    m_wasWarned = false;
    m_replaced.clear();
    if (m_namedFile != m_editor->CurrentFilePath()) ProposeName();
}

void FilesPanel::ProposeName() {
    m_namedFile = m_editor->CurrentFilePath();
    m_name->SetTextSilently(LevelFiles::GetSaveFilename(m_namedFile));
}

bool FilesPanel::MayDropChanges() {
    // The flag is set only when there are unsaved changes. The first press finds false and warns,
    // the next finds true and passes, even if it is on another button.
    if (!m_editor->HasUnsavedChanges() || std::exchange(m_wasWarned, true)) return true;
    m_editor->Tell("This level has changes that are not saved. Press again to drop them.");
    return false;
}

void FilesPanel::OnNewPressed() {
    if (!MayDropChanges()) return;
    m_editor->SetUpNewLevel();
    ProposeName();
}

void FilesPanel::OnOpenPressed() {
    m_list->SetActive(!m_list->IsActive());
    // Rows are destroyed on closing as well as on opening, so each opening reads the folder
    // afresh.
    for (const auto& row : std::exchange(m_rows, {})) {
        if (row) row->Destroy();
    }
    if (!m_list->IsActive()) return;
    const engine::Path folder = m_settings->levelFolder;
    for (const engine::Path& path : engine::Files::ListBelow(folder)) {
        // Levels in deeper folders are left out.
        if (path.parent_path() == folder && path.extension() == ".json") AddFile(path);
    }
}

void FilesPanel::AddFile(const engine::Path& path) {
    engine::Object& row = m_row.Instantiate(m_content);
    m_rows.emplace_back(&row);
    row.FindChild("Label")->Get<engine::Label>()->SetText(path.stem().string());
    // The path is captured by value, because the handler runs long after the loop that supplied
    // it.
    row.Get<engine::Button>()->ClickEvent().Add(this, [this, path] {
        if (!MayDropChanges()) return;
        m_list->SetActive(false);
        m_editor->LoadLevelFile(path.string());
        // Has to follow the loading, since the name is taken from the editor's current file.
        ProposeName();
    });
}

void FilesPanel::OnSavePressed() {
    // A name, not a way to another folder.
    const std::string name = engine::Path(m_name->Text()).filename().string();
    // A text that ends in a slash, such as "other/", has no filename part and is refused here too.
    if (name.empty()) return m_editor->Tell("The level needs a name.");
    const engine::Path path = engine::Path(m_settings->levelFolder) / (name + ".json");
    if (MayReplace(path)) m_editor->SaveLevel(path.string());
}

// A level may always take its own place.
bool FilesPanel::MayReplace(const engine::Path& path) {
    // Both paths are normalised, so "a/./b.json" and "a/b.json" count as the same file.
    const bool isOwn = path.lexically_normal() == engine::Path(m_editor->CurrentFilePath()).lexically_normal();
    // The exchange stores this path and compares the one before: a second press with the same name
    // passes, while another existing name warns first.
    if (isOwn || !std::filesystem::exists(path) || std::exchange(m_replaced, path) == path) return true;
    m_editor->Tell(fmt::format("There is another level called {}. Press again to replace it.", path.stem().string()));
    return false;
}

}  // namespace Velmora::LevelEditor
