/*
 * Starts hidden-object pictures, steers the one that is being played and changes the state of the
 * replays. To start one, the choice is packed into scene parameters, which DebugTravel takes along
 * to the scene. The page for the running picture works on the game controller instead: it closes
 * the menu, sets new objectives and, for a win, claims them as well. Replay progress belongs to
 * HOGManager, which is asked by level id, so the rows keep nothing but that id.
 */
#include "debug/framework/debug_menu_items.h"
#include "debug/framework/debug_menu_service.h"
#include "debug/framework/debug_travel.h"
#include "hidden_object/game/hidden_object_game_controller.h"
#include "hidden_object/levels/hidden_object_gameplay_data.h"
#include "hidden_object/levels/hog_level_library.h"
#include "hidden_object/replay/hog_manager.h"
#include "story/tutorials/tutorial_controller.h"

namespace Velmora {

namespace {

using namespace HiddenObject;

// Every hidden-object picture, at any difficulty.
class HiddenObjectLevelSelectPage : public DebugPage {
public:
    HiddenObjectLevelSelectPage(HOGLevelLibrary& levels, Content::ContentAbstractionSystem& content,
                                const SceneSettings& scenes, DebugTravel& travel)
        : m_levels(levels), m_content(content), m_scenes(scenes), m_travel(travel) {}

    void Populate(DebugMenuItems& items) override {
        for (const std::string& level : m_levels.GetLevels()) {
            const auto text =
                m_content.LoadAllText(fmt::format("{}/{}.json", HOGLevelLibrary::k_virtualBasePath, level));
            // The difficulties are read out of this text, so a level whose text can't be loaded
            // gets no row at all, not even for its replays.
            if (!text) continue;
            items.BeginRow();
            items.AddText(level);
            for (const std::string& difficulty : HiddenObjectGameplayDataLoader::GetDifficultiesForLevel(*text))
                items.AddButton(difficulty, [this, level, difficulty] { PlayTask(level, difficulty); });
            // One button for each mastery level in the description. The labels count from 1 and
            // the parameter from 0, so "Replay 1" starts mastery level 0.
            const int replays = static_cast<int>(m_levels.GetLevelDescription(level)->masteryLevels.size());
            for (int i = 0; i < replays; ++i)
                items.AddButton(fmt::format("Replay {}", i + 1), [this, level, i] { PlayReplay(level, i); });
        }
    }

private:
    using Loader = HiddenObjectGameplayDataLoader;

    void PlayTask(const std::string& level, const std::string& difficulty) {
        auto parameters = std::make_shared<GenericSceneParameters>();
        // This key is spelled out here, while the others are constants of the loader. If the
        // reading side renames it, this line has to follow.
        parameters->SetParameterOfType<std::string>("DifficultyOverrideKey", difficulty);
        Start(level, Loader::k_task, std::move(parameters));
    }

    void PlayReplay(const std::string& level, int masteryLevel) {
        auto parameters = std::make_shared<GenericSceneParameters>();
        parameters->SetParameterOfType<int>(Loader::k_masteryLevel, masteryLevel);
        Start(level, Loader::k_mastery, std::move(parameters));
    }

    // Adds what a task and a replay have in common, the level and the kind of play, and then
    // travels. The parameters are handed over with GoTo, so they must be complete before that
    // call.
    void Start(const std::string& level, const std::string& kind, std::shared_ptr<GenericSceneParameters> parameters) {
        parameters->SetParameterOfType<std::string>(Loader::k_sceneID, level);
        parameters->SetParameterOfType<std::string>(Loader::k_gameplayType, kind);
        m_travel.GoTo(m_scenes.hiddenObjectScene, std::move(parameters));
    }

    HOGLevelLibrary& m_levels;
    Content::ContentAbstractionSystem& m_content;
    const SceneSettings& m_scenes;
    DebugTravel& m_travel;
};
REGISTER_DEBUG_PAGE(HiddenObjectLevelSelectPage);

// The picture that is being searched.
class HogPage : public DebugPage {
public:
    static constexpr const char* k_scene = "HiddenObjectScene";

    HogPage(HiddenObjectGameController& game, Tutorial::TutorialController& tutorials, DebugTravel& travel,
            DebugMenuService& menu)
        : m_game(game), m_tutorials(tutorials), m_travel(travel), m_menu(menu) {}

    void Populate(DebugMenuItems& items) override {
        items.BeginGrid();
        items.AddButton("Win", [this] { Win(); });
        items.AddButton("Ask for everything", [this] { FindAllObjects(); });
        items.AddButton("Restart", [this] { m_travel.EnterAgain(); });
        // Reads and writes the controller's own flag, so the toggle has no state that could differ
        // from it.
        items.AddToggle(
            "Disable Tutorials", [this] { return m_tutorials.Disabled; },
            [this](bool disables) { m_tutorials.Disabled = disables; });
    }

private:
    // What the list shows is found, and there was nothing else to find.
    void Win() {
        // The menu closes in either case, even when there turns out to be nothing to claim.
        m_menu.CloseDebugMenu();
        // An own copy, so that the loop below runs over a fixed list while the claims may change
        // the controller's objectives.
        const std::vector<std::string> last = m_game.ActiveObjectives();
        if (last.empty()) return;
        // Makes the items shown the whole task before they are claimed. If the list shows 3 items
        // of a task of 12, these 3 are enough to win.
        m_game.SetObjectives(last);
        for (const std::string& item : last) m_game.ClaimItemByName(item);
    }

    // All that lies in the picture and was not found yet; in a replay only what its levels always ask for.
    void FindAllObjects() {
        m_menu.CloseDebugMenu();
        // The cast gives null unless the picture is played as a replay. The pointer therefore also
        // tells the loop below whether to filter by the allowed items.
        const auto* mastery = dynamic_cast<const HiddenObjectMasteryGameplayData*>(&m_game.GameplayData());
        const std::vector<std::string> allowed = mastery ? FixedItems(*mastery) : std::vector<std::string>();
        std::vector<std::string> selection;
        for (const auto& view : m_game.Items().ItemViews()) {
            const std::string& id = view->ItemID();
            // Found items are passed over, and in a replay so are those that aren't fixed. With A
            // and B fixed, A already found and C not fixed, only B is left. Outside a replay the
            // list of allowed items is empty and isn't consulted.
            if (view->IsFound() || (mastery && std::ranges::find(allowed, id) == allowed.end())) continue;
            // The object of an item that wasn't asked for yet may be inactive, and the player
            // couldn't find it like that.
            view->GetObject().SetActive(true);
            selection.push_back(id);
        }
        // When nothing is left to select, the present objectives stay, as an empty list would
        // replace them with no task at all.
        if (!selection.empty()) m_game.SetObjectives(std::move(selection));
    }

    // Gathers the items of the fixed groups over all mastery levels, in their order. Groups of
    // another type make the cast return null and are skipped. An item in two groups is listed
    // twice, which makes no difference to the search in FindAllObjects.
    static std::vector<std::string> FixedItems(const HiddenObjectMasteryGameplayData& mastery) {
        std::vector<std::string> fixed;
        for (const ItemGroups& groups : mastery.MasteryItems) {
            for (const auto& group : groups) {
                if (const auto* items = dynamic_cast<const ItemGroupFixed*>(group.get()))
                    fixed.insert(fixed.end(), items->Items.begin(), items->Items.end());
            }
        }
        return fixed;
    }

    HiddenObjectGameController& m_game;
    Tutorial::TutorialController& m_tutorials;
    DebugTravel& m_travel;
    DebugMenuService& m_menu;
};
REGISTER_DEBUG_PAGE(HogPage);

// How far each picture has been played again.
class HogReplayPage : public DebugPage {
public:
    explicit HogReplayPage(HOGManager& replays) : m_replays(replays) {}

    void Populate(DebugMenuItems& items) override {
        items.BeginRow();
        // The count and the ids are asked for at the press, so the reset covers the levels the
        // manager knows then, whatever rows are on the page.
        items.AddButton("Reset All HOG Replays", [this] {
            for (int i = 0; i < m_replays.LevelsCount(); ++i)
                m_replays.ResetHogReplayState(m_replays.GetDebugLevelId(i));
        });
        for (int i = 0; i < m_replays.LevelsCount(); ++i) AddLevel(items, m_replays.GetDebugLevelId(i));
    }

private:
    void AddLevel(DebugMenuItems& items, const std::string& level) {
        items.BeginRow();
        // The manager is asked again for each text, so the effect of the buttons beside it can be
        // read here. Progress is a fraction, and 0.25 is shown as 25%.
        items.AddText([this, level] {
            return fmt::format(
                "{}: {}, mastery {} ({:.0f}%)", level, engine::EnumName(m_replays.GetHogReplayState(level)),
                m_replays.GetHogReplayMasteryLevel(level), m_replays.GetHogReplayNormalizedProgress(level) * 100);
        });
        items.AddButton("Reset", [this, level] { m_replays.ResetHogReplayState(level); });
        items.AddButton("Reveal", [this, level] { m_replays.RevealHogReplay(level); });
        items.AddButton("Unlock", [this, level] { m_replays.UnlockHogReplay(level); });
        items.BeginRow();
        // The score gets a row of its own under its level. A step goes to the manager with its
        // sign and without a limit on this side.
        items.AddMultiStepItem(
            "Score", {10000, 100000, 1000000}, [this, level] { return m_replays.GetHogReplayScore(level); },
            [this, level](int step) { m_replays.AddHogReplayScore(level, step); });
    }

    HOGManager& m_replays;
};
REGISTER_DEBUG_PAGE(HogReplayPage);

}  // namespace

}  // namespace Velmora
