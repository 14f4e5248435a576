/*
 * Turns tutorial files into libraries of playable tutorials. The loader parses the JSON text into
 * raw models and stamps each with its source; the library's constructor then runs a factory over
 * each raw model, which asks the provider for the condition or step that an entry names and lets
 * it fill itself from the entry's data. Trouble is graded: an unknown type throws and no library
 * comes about, a condition that can't be made drops its tutorial, and a step that can't be made
 * drops only itself.
 */
#include "story/tutorials/tutorial_library.h"

#include <boost/algorithm/string/predicate.hpp>
#include <boost/algorithm/string/trim.hpp>

#include "content/content_abstraction_system.h"
#include "core/utils/log_utils.h"
#include "engine/base/files.h"
#include "progression/prerequisite_provider.h"

namespace Velmora::Tutorial {

PrerequisitePointer TutorialPrerequisiteAndActionProvider::GetPrerequisite(PrerequisiteType type) const {
    // Opened before the provider is asked, so that the prerequisite is made while this container's
    // scope is open.
    const engine::Container::Scope scope(m_container);
    const std::string name(Velmora::NameOf(type));
    PrerequisitePointer prerequisite = m_prerequisiteProvider.TryGetPrerequisite(name);
    if (!prerequisite) {
        LogUtils::ErrorLog("Could not get prerequisite constructor function for prerequisite type " + name);
    }
    return prerequisite;
}

std::shared_ptr<ITutorialAction> TutorialPrerequisiteAndActionProvider::GetAction(TutorialActionType type) const {
    const engine::Container::Scope scope(m_container);
    auto action = TutorialActions::Make(type);
    if (!action) LogUtils::ErrorLog(fmt::format("There is no tutorial action {}", NameOf(type)));
    return action;
}

namespace {

// Builds one tutorial and gathers what is wrong with its entries.
class TutorialModelFactory {
public:
    // Provider and raw model are kept by reference, so both must outlive the factory. The
    // library's constructor uses it as a temporary within one statement.
    TutorialModelFactory(const TutorialPrerequisiteAndActionProvider& provider, const RawTutorialModel& raw)
        : m_provider(provider), m_raw(raw), m_reader(fmt::format("{}, tutorial \"{}\"", raw.source, raw.tutorialID)) {
        m_reader.RefuseUnknownMembers();
    }

    // None when a condition can't be judged.
    std::shared_ptr<TutorialModel> Create() {
        auto model = std::make_shared<TutorialModel>();
        model->TutorialID = m_raw.tutorialID;
        model->Options = m_raw.options;
        bool isWhole = true;
        ForEach("prerequisites", m_raw.prerequisites, [&](const RawTutorialEntry& entry) {
            const auto type = ParseTutorialPrerequisiteType(entry.type);
            if (!type) return Refuse(entry, "a PrerequisiteType");
            const auto prerequisite = m_provider.GetPrerequisite(*type);
            // The loop goes on after a missing condition, so that problems in later entries are
            // logged too. Of three conditions whose second can't be made, the first and third are
            // still built, then isWhole is false, Create returns null and the library skips the
            // tutorial.
            isWhole &= prerequisite != nullptr;
            if (!prerequisite) return m_reader.Problem("nobody can judge this condition, so the tutorial never starts");
            Populate(*prerequisite, entry.data);
            // Has to follow Populate: the EnteredScene condition, for one, reads MustTransition
            // here to decide whether it listens at all.
            prerequisite->OnPopulated();
            model->Prerequisites.push_back(prerequisite);
        });
        ForEach("actions", m_raw.actions, [&](const RawTutorialEntry& entry) {
            const auto type = ParseTutorialActionType(entry.type);
            if (!type) return Refuse(entry, "a TutorialActionType");
            const auto action = m_provider.GetAction(*type);
            if (!action) return m_reader.Problem("nobody can make this step, so it is left out");
            Populate(*action, entry.data);
            model->Actions.push_back(action);
        });
        // Words that nobody reads are told of, and the tutorial plays without them.
        m_reader.LogProblems();
        return isWhole ? model : nullptr;
    }

private:
    template <class Use>
    void ForEach(std::string_view list, const std::vector<RawTutorialEntry>& entries, Use use) {
        // The two steps tell the reader the list and the index it is at, so that complaints point
        // to the entry. Both have to live through the call of use.
        const engine::JsonReader::Step listStep(m_reader, list);
        for (std::size_t i = 0; i < entries.size(); ++i) {
            const engine::JsonReader::Step step(m_reader, i);
            use(entries[i]);
        }
    }
    template <class Entry>
    void Populate(Entry& made, const engine::JsonValue& data) {
        const engine::JsonReader::Step step(m_reader, "data");
        // An entry may leave out its data: the object then keeps its default values, and
        // OnPopulated still runs for a condition.
        if (!data.is_null()) made.Populate(data, m_reader);
    }
    void Refuse(const RawTutorialEntry& entry, std::string_view expected) {
        // Nothing here catches this, so it passes out of Create and the library's constructor: one
        // unknown type stops the whole library, not just its own tutorial.
        throw engine::DataError(
            fmt::format("{}: {} is expected instead of {}", m_reader.Place(), expected, engine::FormatJson(entry.type)));
    }

    const TutorialPrerequisiteAndActionProvider& m_provider;
    const RawTutorialModel& m_raw;
    engine::JsonReader m_reader;
};

}  // namespace

TutorialLibrary::TutorialLibrary(const std::vector<RawTutorialModel>& tutorials,
                                 const TutorialPrerequisiteAndActionProvider& provider, std::string libraryID)
    : m_libraryID(std::move(libraryID)) {
    for (const RawTutorialModel& raw : tutorials) {
        if (auto model = TutorialModelFactory(provider, raw).Create()) Add(std::move(model));
    }
}

// The prerequisite is appended as it is. Neither Populate nor OnPopulated is called here, so one
// that needs them must have had them before.
void TutorialLibrary::AddPrerequisiteToTutorial(const std::string& tutorialID, PrerequisitePointer prerequisite) {
    if (TutorialModel* model = TryGet(tutorialID)) model->Prerequisites.push_back(std::move(prerequisite));
}
void TutorialLibrary::AddActionToTutorial(const std::string& tutorialID, std::shared_ptr<ITutorialAction> action) {
    if (TutorialModel* model = TryGet(tutorialID)) model->Actions.push_back(std::move(action));
}
void TutorialLibrary::SetTutorialOptions(const std::string& tutorialID, const TutorialModelOptions& options) {
    // Replaces all options together; a flag that the caller leaves alone in options overwrites
    // what the data said with its default.
    if (TutorialModel* model = TryGet(tutorialID)) model->Options = options;
}

std::vector<RawTutorialModel> TutorialLibraryLoader::LoadTutorialFile(const std::string& fileName) const {
    // "TUTORIALS/universal" becomes "TUTORIALS/universal.json"; this path also names the file in
    // error messages.
    const std::string path = engine::Path(fileName).replace_extension(".json").generic_string();
    std::optional<std::string> text =
        m_cas.GetVirtualResourceInfo(path) ? m_cas.LoadAllText(path) : engine::Files::Read(fileName);
    // A file of nothing but white space counts as missing and never reaches the JSON parser.
    if (!text || boost::algorithm::trim_copy(*text).empty()) {
        LogUtils::WarningLog("Could not load tutorial file " + fileName);
        return {};
    }
    RawTutorialLibrary library;
    engine::JsonReader(path).RefuseUnknownMembers().Read(library, engine::ParseJson(*text, path)).ThrowProblems();
    // The source isn't among the described members, so it is set by hand; the factory begins its
    // complaints with it.
    for (RawTutorialModel& tutorial : library.tutorials) tutorial.source = path;
    // The vector is a member of a local, so without the move it would be copied.
    return std::move(library.tutorials);
}

std::shared_ptr<TutorialLibrary> TutorialLibraryLoader::LoadFromFile(const std::string& fileName, bool includeUniversal,
                                                                     const std::string& libraryID) const {
    std::vector<RawTutorialModel> tutorials = LoadTutorialFile(fileName);
    if (includeUniversal) {
        for (RawTutorialModel& tutorial : LoadTutorialFile("TUTORIALS/universal"))
            tutorials.push_back(std::move(tutorial));
    }
    // Load passes "E01" + "E01C01" = "E01E01C01", the form that IsLibraryFor compares with.
    // Without an ID the file name takes its place.
    return std::make_shared<TutorialLibrary>(tutorials, m_provider, libraryID.empty() ? fileName : libraryID);
}

}  // namespace Velmora::Tutorial
