/*
 * Walks through the JSON data, the source code and the templates, and checks that the names in
 * them lead to something that exists. The constructor first gathers the known texts, resources and
 * pictures; CheckAll then goes down through a file and hands each string to CheckValue, which
 * judges by key and shape what kind of name it is. Problems are collected in m_problems with the
 * file in m_file, so a test must set m_file before it checks, and one run lists everything.
 */
#include <regex>
#include <set>

#include "core/audio/middleware_audio_service.h"
#include "core/popups/popup_manager.h"
#include "engine/base/resources.h"
#include "engine/graphics/picture_library.h"
#include "engine/scene/template.h"
#include "played_game.h"
#include "services/haptics/haptic_events.h"
#include "services/localisation/languages.h"

namespace Velmora {
namespace {

using engine::JsonValue;
using engine::Resources;

// Everything that data names must exist: a method, a picture, a sound, a text, another file. A wrong name shows nowhere
// else but to the player, as something that does nothing.
class NamesInData : public PlayedGame {
protected:
    NamesInData() {
        for (const char* language : {"en", "de", "fr", "es", "it"}) {
            m_texts[language] = m_languages.GetLanguageWithCode(language)->GetLocalisationStrings();
        }
        // Events bring texts of their own.
        for (const std::string& event : Resources::List("LiveEvents/")) {
            // An event's text is added to each language under its rel. A text that is already
            // there stays, since emplace doesn't overwrite.
            for (const JsonValue& own : Resources::Json(event)->value("LocaleText", JsonValue::array())) {
                for (auto& [language, texts] : m_texts) texts.emplace(own["rel"], own["text"]);
            }
        }
        for (const std::string& path : Resources::List("")) m_resources.insert(path);
        for (const auto& file : engine::Files::ListBelow("assets/pictures")) {
            std::string name = file.lexically_relative("assets/pictures").replace_extension().string();
            // For board/kelp_edge_top the folder is board. The loop below then enters
            // board/kelp_edge_top, board/kelp_edge and board/kelp, and ends at board, which has no
            // slash left.
            m_pictureFolders.insert(name.substr(0, name.find('/')));
            // Sets of pictures are named by what their names have in common: "board/kelp" of "board/kelp_edge_top".
            for (; name.find('/') != std::string::npos; name.resize(name.find_last_of("/_"))) m_pictures.insert(name);
        }
    }

    void Report(const std::string& what) { m_problems.push_back(m_file + ": " + what); }

    // A key must exist in each of the five languages, so one missing everywhere gives five
    // reports.
    void CheckText(const std::string& key) {
        for (const auto& [language, texts] : m_texts) {
            if (!texts.contains(key)) Report("there is no text " + key + " in " + language);
        }
    }
    void CheckSound(const std::string& name) {
        const auto settings = Resources::Record<AudioEventSettings>("Settings/AudioEvents");
        const auto* event = settings->events.Find(name);
        // The name may be an event of the audio settings or a sound file itself. An event that
        // names no sound also falls back to its own name.
        const std::string sound = event && !event->sound.empty() ? event->sound : name;
        if (!std::filesystem::exists("assets/sounds/" + sound + ".json")) Report("there is no sound " + name);
    }
    void CheckHaptic(const std::string& name) {
        if (!Resources::Record<HapticEvents>(HapticEvents::k_path)->Events.contains(name))
            Report("nothing can be felt as " + name);
    }
    // "QuitPopup.OnQuit": the class must have the method; the method alone, some class.
    void CheckCall(const std::string& call) {
        const auto dot = call.rfind('.');
        if (dot == std::string::npos) return;
        const auto* type = engine::ComponentTypes::Find(call.substr(0, dot));
        // A type may come without info, which is tested before it is called; such a type counts as
        // not answering.
        if (!type || !type->info || !type->info().FindMethod(call.substr(dot + 1)))
            Report("nothing answers to " + call);
    }

    // The first rule that fits decides, so the order matters: a text key is checked as a text even
    // under a key such as sound, and the general test for paths comes last.
    void CheckValue(const std::string& key, const std::string& value) {
        // Static, because building a regex is slow and this runs for each string in the data. The
        // whole value must match, so a sentence that merely contains a slash isn't taken for a
        // path.
        static const std::regex textKey(R"([A-Z]\[[A-Z0-9_]+\])"), path(R"([A-Za-z0-9_]+(/[A-Za-z0-9_ ]+)+)"),
            method(R"([A-Z]\w*\.[A-Z]\w*)");
        if (value.empty()) return;
        if (std::regex_match(value, textKey)) return CheckText(value);
        if (key == "sound" || key == "AudioID" || key.ends_with("Sound") || key.ends_with("SoundKey"))
            return CheckSound(value);
        if (key.ends_with("aptic") || key == "HapticEvent") return CheckHaptic(value);
        if ((key == "call" || key.starts_with("on")) && std::regex_match(value, method)) return CheckCall(value);
        if (!std::regex_match(value, path)) return;
        const std::string folder = value.substr(0, value.find('/'));
        // Pictures and resources may share a folder name, so a resource that exists is accepted
        // first. A value whose folder is known to neither side is taken for ordinary text and
        // passes.
        if (m_pictureFolders.contains(folder) && !m_resources.contains(value)) {
            if (!m_pictures.contains(value)) Report("there is no picture " + value);
        } else if (std::filesystem::is_directory("assets/resources/" + folder) && !m_resources.contains(value)) {
            Report("there is no file " + value);
        }
    }
    void CheckAll(const std::string& key, const JsonValue& json) {
        if (json.is_string()) return CheckValue(key, json.get<std::string>());
        if (json.is_object()) {
            // Here the key argument doesn't tell that its value is a haptic event; only the call
            // beside it does, so the object is looked at as a whole before its members.
            if (json.value("call", JsonValue()) == "FireHapticEvent") CheckHaptic(json.value("argument", ""));
            for (const auto& [name, member] : json.items()) CheckAll(name, member);
        } else if (json.is_array()) {
            // Entries keep the key of their array: in "sound": ["a", "b"] both are checked as
            // sounds.
            for (const JsonValue& entry : json) CheckAll(key, entry);
        }
    }

    const Core::Localisation::KZRLanguageProvider m_languages;
    std::map<std::string, Core::Localisation::StringTable> m_texts;
    std::set<std::string> m_resources, m_pictureFolders, m_pictures;
    std::string m_file;
    std::vector<std::string> m_problems;
};

TEST_F(NamesInData, Exist) {
    for (const char* folder : {"assets/resources", "assets/content"}) {
        for (const auto& file : engine::Files::ListBelow(folder)) {
            m_file = file.string();
            if (file.extension() != ".json" || m_file.find("/Database/") != std::string::npos) continue;
            CheckAll("", engine::ParseJson(*engine::Files::Read(file), m_file));
        }
    }
    EXPECT_THAT(m_problems, testing::IsEmpty()) << testing::PrintToString(m_problems);
}

// Texts that code asks for by their keys.
TEST_F(NamesInData, HaveTheTextsThatCodeAsksFor) {
    // Matches only a key that fills a whole string literal, and the group leaves out the quotes.
    // Comments are cut first, so a key mentioned there needs no text.
    const std::regex key(R"re("([A-Z]\[[A-Z0-9_]+\])")re"), comment("//[^\n]*");
    for (const auto& file : engine::Files::ListBelow("src")) {
        m_file = file.string();
        const std::string code = std::regex_replace(engine::Files::Read(file).value(), comment, "");
        // The iterator refers to code and key without copying them, so both must be named
        // variables that outlive the loop.
        for (std::sregex_iterator found(code.begin(), code.end(), key), end; found != end; ++found) {
            CheckText((*found)[1]);
        }
    }
    EXPECT_THAT(m_problems, testing::IsEmpty()) << testing::PrintToString(m_problems);
}

// Unknown components, fields, parts and words are reported when a template is filled; below an inactive parent nothing
// comes to life.
TEST_F(NamesInData, FillEveryTemplate) {
    engine::Object& parent = engine::Object::Create("Asleep");
    parent.SetActive(false);
    // The one part of scenes that templates name.
    engine::Object::Create("Popups", &parent).Add<PopupManager>();
    for (const std::string& path : Resources::List("")) {
        if (!engine::Template::Exists(path)) continue;
        // A new capture for each template, so that a message is reported with the path it belongs
        // to.
        engine::LogCapture log;
        if (const auto* found = engine::Template::Load(path)) found->Instantiate(&parent).Destroy();
        EXPECT_THAT(log.Entries(), testing::IsEmpty()) << path;
    }
    parent.Destroy();
}

}  // namespace
}  // namespace Velmora
