/*
 * Builds a menu with a button for each dialogue script, film and language. A dialogue goes to the
 * director and a film to a player made by the cinematic factory. The menu is hidden while one of
 * them runs, and the callback at the end brings it back. A film's player is also destroyed at its
 * end.
 */
#include "story/test_scene/dialogue_test_scene.h"

#include "content/content_abstraction_system.h"
#include "content/content_bindings.h"
#include "engine/base/resources.h"
#include "engine/scene/scene.h"
#include "engine/scene/template.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "ui/text/localisation_utils.h"

namespace Velmora {

REGISTER_COMPONENT(DialogueTestScene);

void DialogueTestScene::OnStart() {
    engine::Container& services = GetObject().GetScene().GetContainer();
    auto& content = services.Get<Content::ContentAbstractionSystem>();
    // The usual start does this on its way here.
    if (!content.GetResourceNamesAtPath("CINEMATICS", {})) Content::MountShippedPacks(services);

    using DialogueSystem::CutSceneParser;
    for (const std::string& path : engine::Resources::List(CutSceneParser::k_folder)) {
        // The character library lies in the same folder as the scripts but is no dialogue.
        if (path == DialogueSystem::DialogueCharacterLibrary::k_path) continue;
        // The label is what follows the last slash: "a/b.txt" gives "b.txt". Without a slash,
        // rfind gives npos, adding 1 wraps to 0, and the whole path is used.
        AddButton(path.substr(path.rfind('/') + 1), [this, path] { PlayDialogue(path); });
    }
    // Asked anew, because the packs may have been mounted since the first question.
    const auto films = content.GetResourceNamesAtPath("CINEMATICS", {});
    for (const std::string& file : films.value_or(std::vector<std::string>{})) {
        // Cut at the first dot, so "intro.a.b" gives "intro"; a name without a dot stays whole.
        const std::string name = file.substr(0, file.find('.'));
        AddButton("Film " + name, [this, name] { PlayCinematic(name); });
    }
    AddLanguages();
}

void DialogueTestScene::AddButton(const std::string& text, std::function<void()> action) {
    auto* button = engine::Instantiate<engine::Button>("Controls/YellowButton", m_list);
    if (!button) return;
    button->GetObject().GetInChildren<engine::Label>()->SetText(text);
    button->ClickEvent().Add(this, std::move(action));
}

void DialogueTestScene::AddLanguages() {
    for (const std::string& code : LocalisationUtils::GetAvailableLanguageOptionCodes()) {
        auto* button = engine::Instantiate<engine::Button>("Controls/BlueButton", m_languages);
        if (!button) return;
        button->GetObject().SetSize({130, 80});
        button->GetObject().GetInChildren<engine::Label>()->SetText(code);
        button->ClickEvent().Add(this, [code] { LocalisationUtils::ChangeLanguage(code); });
    }
}

void DialogueTestScene::PlayDialogue(const std::string& path) {
    // What was changed in the meantime counts: sets, and what is said.
    engine::Template::Forget();
    LocalisationUtils::ChangeLanguage(LocalisationUtils::GetCurrentLocaleCode());
    m_menu->SetActive(false);
    // The callback holds its own reference to the menu and tests it, as the menu may be gone when
    // the dialogue ends.
    m_director->StartScene({path}, true, [menu = m_menu](bool) {
        if (menu) menu->SetActive(true);
    });
}

void DialogueTestScene::PlayCinematic(const std::string& name) {
    auto* factory = GetObject().GetScene().GetContainer().Find<CinematicEngine::CinematicPlayer::Factory>();
    // Without a factory or a player the method leaves before the menu is hidden, so the tester
    // isn't stranded.
    m_player = factory ? factory->Create(name) : nullptr;
    if (!m_player) return;
    m_menu->SetActive(false);
    // Added before playing starts, so that even an immediate end is heard.
    m_player->OnSequenceFinished.Add(this, &DialogueTestScene::EndCinematic);
    m_player->PlaySequences();
}

void DialogueTestScene::EndCinematic() {
    if (m_player) m_player->GetObject().Destroy();
    m_menu->SetActive(true);
}

}  // namespace Velmora
