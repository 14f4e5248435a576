#include "match3/editor/files_panel.h"

#include "engine/ui/button.h"

namespace Velmora::LevelEditor {

REGISTER_COMPONENT(FilesPanel);

void FilesPanel::OnStart() {
    m_editor->OnLevelChangedEvent.Add(this, &FilesPanel::Refresh);
    Refresh();
}

void FilesPanel::Refresh() {
    m_wasWarned = false;
    // A name that the designer is about to choose stays while he works.
    if (m_name->Text().empty() || !m_editor->HasUnsavedChanges())
        m_name->SetTextSilently(LevelFiles::GetSaveFilename(m_editor->CurrentFilePath()));
}

bool FilesPanel::MayDropChanges() {
    if (!m_editor->HasUnsavedChanges() || std::exchange(m_wasWarned, true)) return true;
    m_editor->Tell("This level has changes that are not saved. Press again to drop them.");
    return false;
}

void FilesPanel::OnNewPressed() {
    if (MayDropChanges()) m_editor->SetUpNewLevel();
}

void FilesPanel::OnOpenPressed() {
    m_list->SetActive(!m_list->IsActive());
    for (const auto& row : std::exchange(m_rows, {})) {
        if (row) row->Destroy();
    }
    if (!m_list->IsActive()) return;
    const engine::Path folder = m_settings->levelFolder;
    for (const engine::Path& path : engine::Files::ListBelow(folder)) {
        if (path.parent_path() == folder && path.extension() == ".json") AddFile(path);
    }
}

void FilesPanel::AddFile(const engine::Path& path) {
    engine::Object& row = m_row.Instantiate(m_content);
    m_rows.emplace_back(&row);
    row.FindChild("Label")->Get<engine::Label>()->SetText(path.stem().string());
    row.Get<engine::Button>()->ClickEvent().Add(this, [this, path] {
        if (!MayDropChanges()) return;
        m_list->SetActive(false);
        m_editor->LoadLevelFile(path.string());
    });
}

void FilesPanel::OnSavePressed() {
    // A name, not a way to another folder.
    const std::string name = engine::Path(m_name->Text()).filename().string();
    if (name.empty()) return m_editor->Tell("The level needs a name.");
    m_editor->SaveLevel((engine::Path(m_settings->levelFolder) / (name + ".json")).string());
}

}  // namespace Velmora::LevelEditor
