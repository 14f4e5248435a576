#pragma once

#include <memory>
#include <string>
#include <vector>

#include "core/utils/library.h"
#include "progression/prerequisite.h"
#include "story/tutorials/tutorial_action.h"

namespace Velmora {
class IPrerequisiteProvider;
}
namespace Velmora::Content {
class ContentAbstractionSystem;
}

namespace Velmora::Tutorial {

// What a tutorial file holds:
//
//     {"tutorials": [{
//       "tutorialID": "010_Crates",
//       "prerequisites": [{"type": "MatchGameLevel", "data": {"LevelID": "BrokenCrates"}}],   // all must hold
//       "actions": [{"type": "ShowPrompt", "data": {"CharacterID": "Vadi", "TextID": "H[CRATES]"}}, ...]
//     }]}
struct RawTutorialEntry {
    engine::JsonValue type;
    engine::JsonValue data;
    DESCRIBE(RawTutorialEntry, (), type, data)
};
struct TutorialModelOptions {
    bool isPersistent = false;  // runs beside others, and again whenever its conditions hold
    bool onlyRunOnce = false;   // until the game is closed; for persistent ones
    // A persistent one that runs begins anew in the next scene, as soon as its conditions hold there.
    bool restartAndRevaluatePreRequisitesOnSceneChange = false;
    DESCRIBE(TutorialModelOptions, (), isPersistent, onlyRunOnce, restartAndRevaluatePreRequisitesOnSceneChange)
};
struct RawTutorialModel {
    std::string tutorialID;
    TutorialModelOptions options;
    std::vector<RawTutorialEntry> prerequisites;
    std::vector<RawTutorialEntry> actions;
    std::string source = "data";  // the file, for complaints
    DESCRIBE(RawTutorialModel, (), tutorialID, options, prerequisites, actions)
};
struct RawTutorialLibrary {
    std::vector<RawTutorialModel> tutorials;
    DESCRIBE(RawTutorialLibrary, (), tutorials)
};

// A tutorial that can be played: when it starts, and its steps.
struct TutorialModel {
    int CompareTo(const std::string& tutorialID) const { return TutorialID.compare(tutorialID); }

    std::string TutorialID;
    TutorialModelOptions Options;
    PrerequisiteList Prerequisites;
    std::vector<std::shared_ptr<ITutorialAction>> Actions;
};

// Makes what the entries of tutorial files name. None, with an error in the log, for a type that nobody knows.
class TutorialPrerequisiteAndActionProvider {
public:
    TutorialPrerequisiteAndActionProvider(engine::Container& container, IPrerequisiteProvider& prerequisiteProvider)
        : m_container(container), m_prerequisiteProvider(prerequisiteProvider) {}
    virtual ~TutorialPrerequisiteAndActionProvider() = default;
    virtual PrerequisitePointer GetPrerequisite(PrerequisiteType type) const;
    virtual std::shared_ptr<ITutorialAction> GetAction(TutorialActionType type) const;

private:
    engine::Container& m_container;
    IPrerequisiteProvider& m_prerequisiteProvider;
};

// The tutorials of one chapter and those of the whole game, in the order in which they are looked at.
class TutorialLibrary : public Library<TutorialModel> {
public:
    // Steps that nobody can make are left out; a tutorial with such a condition never starts, and isn't here.
    // Throws engine::DataError when a type is none.
    TutorialLibrary(const std::vector<RawTutorialModel>& tutorials,
                    const TutorialPrerequisiteAndActionProvider& provider, std::string libraryID);

    const std::string& LibraryID() const { return m_libraryID; }
    bool IsLibraryFor(const std::string& episodeID, const std::string& chapterID) const {
        return m_libraryID == episodeID + chapterID;
    }

    // For code that adds to what data says; nothing happens when there is no such tutorial.
    void AddPrerequisiteToTutorial(const std::string& tutorialID, PrerequisitePointer prerequisite);
    void AddActionToTutorial(const std::string& tutorialID, std::shared_ptr<ITutorialAction> action);
    void SetTutorialOptions(const std::string& tutorialID, const TutorialModelOptions& options);

private:
    std::string m_libraryID;
};

// Reads tutorials from the game's content: "TUTORIALS/universal.json" and "TUTORIALS/E01_E01C01.json".
class TutorialLibraryLoader {
public:
    TutorialLibraryLoader(const TutorialPrerequisiteAndActionProvider& provider, Content::ContentAbstractionSystem& cas)
        : m_provider(provider), m_cas(cas) {}

    std::shared_ptr<TutorialLibrary> Load(const std::string& episodeID, const std::string& chapterID,
                                          bool includeUniversal) const {
        return LoadFromFile(GetFileNameForChapter(episodeID, chapterID), includeUniversal, episodeID + chapterID);
    }
    // A missing file has no tutorials. Throws engine::DataError, which names the place, when one is broken.
    std::shared_ptr<TutorialLibrary> LoadFromFile(const std::string& fileName, bool includeUniversal,
                                                  const std::string& libraryID = {}) const;
    std::vector<RawTutorialModel> LoadTutorialFile(const std::string& fileName) const;
    static std::string GetFileNameForChapter(const std::string& episodeID, const std::string& chapterID) {
        return "TUTORIALS/" + episodeID + "_" + chapterID;
    }

private:
    const TutorialPrerequisiteAndActionProvider& m_provider;
    Content::ContentAbstractionSystem& m_cas;
};

}  // namespace Velmora::Tutorial
