/*
 * Runs the ceremony after a win as a state machine whose states start animations, sounds and
 * counts, and whose rules wait for flags that those clear or set. Setup chooses between two
 * courses by the type of the gameplay data and, for a fresh replay, saves the score before
 * anything is shown; Launch then starts the machine and Update drives it. What is counted on
 * screen is therefore only a retelling, based on the mastery score remembered from before the
 * save. The ways out are Exit and, for a replay that was granted, LeaveForReplay.
 */
#include "hidden_object/ui/hidden_object_game_outro_popup.h"

#include "autotest/hooks/game_hooks.h"
#include "engine/base/frame_time.h"
#include "engine/base/storage/joint_write.h"
#include "ui/currency/currency_stream.h"
#include "ui/text/localisation_utils.h"

namespace Velmora::HiddenObject {

REGISTER_COMPONENT(HiddenObjectGameOutroPopup);

using CoreFramework::StateManagement::State;
using CoreFramework::StateManagement::StateMachineController;

namespace {

// The counting states and the summary share these keys, so a bonus carries the same title in both.
constexpr const char* k_baseScoreKey = "L[BASE_SCORE]";
constexpr const char* k_timeBonusKey = "L[TIME_BONUS]";
constexpr const char* k_accuracyBonusKey = "L[ACCURACY_BONUS]";
constexpr const char* k_hintBonusKey = "L[HINT_BONUS]";

}  // namespace

// Keeps a state's rules and its entry action under one id, in the two containers that
// PopulateStates takes. Rules name their target by the same id, so renaming a state means changing
// the rules that lead to it too.
struct HiddenObjectGameOutroPopup::Course {
    std::vector<State> states;
    StateMachineController::StateActions actions;

    void Add(const std::string& id, StateAction onEntry, Rules rules) {
        states.emplace_back(id, std::move(rules));
        actions[id] = {std::move(onEntry)};
    }
};

// --- setting up

void HiddenObjectGameOutroPopup::Setup(const HiddenObjectGameController::WinCeremonyData& data, bool isAfterRefill) {
    m_data.emplace(data);
    m_isAfterRefill = isAfterRefill;
    SetIsClosableByUser(false);
    // From here on the manager holds a pointer to this popup, until OnDestroying takes it back.
    m_replays->OnReplay.Add(this, &HiddenObjectGameOutroPopup::HandleReplay);
    // A text that can't be resolved leaves its field as it is.
    const auto fill = [this](const engine::Ref<UI::LocalisedText>& field, const char* property) {
        const auto key = m_resolvedAssetProvider->TryGetResolvedAsset<std::string>("HiddenObject_Common", property);
        if (field && key) LocalisationUtils::PopulateDynamicTextField(*key, *field);
    };
    fill(m_titleText, "outroTitle");
    fill(m_clueFoundText, "outroClueFoundTitle");
    fill(m_promptText, "outroPromptText");
    if (m_friend) m_friend->ShowCharacterOf(data.level.description.specialTheme);
    if (m_tapToContinue) m_tapToContinue->Hide();
    if (m_bonusController) m_bonusController->Hide();
    ShowPanel(nullptr);

    const HiddenObjectGameplayData& gameplay = *data.level.gameplayData;
    // The type of the gameplay data picks the course. A task scene returns below, so score,
    // rewards and replay price are never touched for it.
    if (const auto* task = dynamic_cast<const HiddenObjectTaskGameplayData*>(&gameplay)) {
        // ShowClue dereferences the item it looks up, so ids without an item have to be dropped
        // before the states run.
        m_clueItemIDs = task->ClueItemIDs;
        // Nobody has found what isn't there.
        std::erase_if(m_clueItemIDs, [&data](const std::string& id) { return !data.level.items->Find(id); });
        return PopulateTaskStates();
    }
    m_score = data.score ? data.score->Score() : 0;
    PopulateMasteryStates();
    // After a refill this score has been credited already, and a second time would count it twice.
    // m_previousMasteryScore and m_award then keep their defaults, which is why that course goes
    // round the states that use them. Crediting comes before SetupReplayCosts, since the price
    // follows from the saved mastery.
    if (!isAfterRefill) CreditScore();
    if (m_masteryPanel) m_masteryPanel->Setup(MasteryScoreModel(data.level.description.masteryLevels));
    SetupReplayCosts();
}

void HiddenObjectGameOutroPopup::CreditScore() {
    // The score and what it brings are stored together, or neither is.
    const engine::JointWrite together;
    const HOGLevelDescription& level = m_data->level.description;
    // Must be read before the new score is added: IsNewMastery and the later count on the mastery
    // panel both start from this old value.
    m_previousMasteryScore = m_replays->GetHogReplayScore(level.id);
    m_replays->AddHogReplayScore(level.id, m_score);
    if (!IsNewMastery()) return;
    const LevelConfig* config = m_data->settings.FindLevelConfig(level.id);
    // A level without a configuration of its own takes the default rewards.
    const auto& rewards = (config ? *config : m_data->settings.DefaultLevelConfig).RewardConfig.RewardsForMasteryLevels;
    // Whoever leaps over a level gets the reward of the one he has reached.
    const auto reached =
        static_cast<std::size_t>(HOGManager::GetMasteryLevelForScore(level, m_replays->GetHogReplayScore(level.id)));
    // Mastery levels count from 1 and rewards from 0, so level 2 takes rewards[1]. Level 0 has no
    // reward, and a level beyond the list leaves m_award empty, which RewardIdle copes with.
    if (reached < 1 || reached > rewards.size()) return;
    const bool isMastered = reached >= level.masteryLevels.size();
    // The player gets the rewards here, and isCredited marks them as given. RewardIdle only
    // presents them, so leaving the ceremony early loses nothing.
    m_award = {
        .rewards = m_playerProvider->Player().AddRewards(rewards[reached - 1], false),
        .textKey = isMastered ? "T[MASTERY_LAST]" : "T[NEW_MASTERY]",
        .type = isMastered ? GiftAwardPopupType::HOGMasteryFullMastered : GiftAwardPopupType::HOGMastery,
        .isCredited = true,
    };
}

// True when some threshold lies above the old score and within reach of this one. With 80 before
// and 30 now, a threshold of 100 counts, as 80 < 100 and 20 <= 30; with 100 before it was reached
// already and doesn't. The difference is compared instead of the sum, which could overflow. The
// answer stays the same after saving, because only the remembered score is used.
bool HiddenObjectGameOutroPopup::IsNewMastery() const {
    const auto& scores = m_data->level.description.masteryLevels;
    return std::any_of(scores.begin(), scores.end(), [this](int needed) {
        return m_previousMasteryScore < needed && needed - m_previousMasteryScore <= m_score;
    });
}

// The manager asks for the price of the mastery that is saved, also after a refill.
int HiddenObjectGameOutroPopup::ReplayCost() const {
    const int masteryLevel = m_replays->GetHogReplayMasteryLevel(m_data->level.description.id);
    return EnergyIn(m_replays->GetPricesForMasteryLevel(masteryLevel));
}

// Exactly one of the two signs is switched on; a price of 0 counts as free.
void HiddenObjectGameOutroPopup::SetupReplayCosts() {
    const int cost = ReplayCost();
    if (m_replayCost) m_replayCost->SetActive(cost >= 1);
    if (m_replayFree) m_replayFree->SetActive(cost < 1);
    if (m_replayCostText) m_replayCostText->SetText(LocalisationUtils::GetLocalisedDouble(cost));
}

// --- the course of things

void HiddenObjectGameOutroPopup::Launch() {
    AbstractPopupController::Launch();
    LET_TESTS_CALL(this);
    m_isLaunched = true;
    // Setup must have filled the machine by now. The first entry actions are run here as well, so
    // the ceremony doesn't wait for the first Update.
    m_states.StateMachine().Start();
    m_states.InvokeStateActionsUntilSettled();
}

void HiddenObjectGameOutroPopup::Update() {
    if (m_isLaunched) m_states.StateMachine().Update();
}

// At most one panel is visible at a time. With nullptr none matches, so all of them are hidden.
void HiddenObjectGameOutroPopup::ShowPanel(engine::Object* panel) {
    for (engine::Object* one : {m_sceneCompletePanel.Get(), m_cluePanel.Get(), m_bannerPanel.Get(), m_scorePanel.Get(),
                                m_rewardPanel.Get()}) {
        if (one) one->SetActive(one == panel);
    }
}

// Starts an animation and lets m_animationComplete tell the rules when it has ended. The flag is
// cleared before the trigger, so an end reported at once isn't lost.
void HiddenObjectGameOutroPopup::PlayAnimation(const std::string& trigger, engine::Object* panel) {
    ShowPanel(panel);
    m_animationComplete = false;
    // Without a stage each animation counts as finished, so the course still gets to its end.
    if (!m_stage) {
        m_animationComplete = true;
        return;
    }
    m_stage->ClearCallbacks();
    // Each start takes a new number, and a report counts only if its number is still the current
    // one. If animation 4 reports after 5 has begun, 4 != 5 and the rules go on waiting for 5.
    m_stage->TriggerAnimation(trigger, [this, animation = ++m_animation] {
        if (animation == m_animation) m_animationComplete = true;
    });
}

void HiddenObjectGameOutroPopup::OnTap() {
    if (m_isTapAllowed && m_isInputEnabled) m_hasTapped = true;
}

// Reading uses up the tap, so one tap moves the ceremony on by one step. When there is a tap, the
// back button isn't looked at and its press stays noted for a later check.
bool HiddenObjectGameOutroPopup::ShouldPlayerAdvance() {
    return std::exchange(m_hasTapped, false) || WasBackButtonPressed();
}

void HiddenObjectGameOutroPopup::PopulateTaskStates() {
    const auto isOver = [this] { return m_animationComplete; };
    // With two clues the index becomes 1 after the first, and 1 < 2 brings the next; after the
    // second, 2 < 2 fails and the scene ends. This rule stands before isOver in the lists below,
    // because isOver holds whenever this one does.
    const auto hasMoreClues = [this] { return m_animationComplete && m_currentClueIndex < m_clueItemIDs.size(); };
    const auto play = [this](const char* trigger, const engine::Ref<engine::Object>& panel) {
        return [this, trigger, panel = panel] { PlayAnimation(trigger, panel); };
    };
    Course course;
    course.Add("BeginSceneComplete",
               [this] {
                   m_currentClueIndex = 0;
                   m_music->Stop();
                   PlaySound("hog/hog_results_musSting");
                   PlayAnimation("BeginSceneComplete", m_sceneCompletePanel);
               },
               {{isOver, "IdleSceneComplete"}});
    course.Add("IdleSceneComplete", play("IdleSceneComplete", m_sceneCompletePanel), {{isOver, "SceneEndComplete"}});
    // Some scenes hide no clue.
    course.Add("SceneEndComplete", play("EndSceneComplete", m_sceneCompletePanel),
               {{hasMoreClues, "BeginClueFound"}, {isOver, "BeginExit"}});
    course.Add("BeginClueFound", [this] { ShowClue(); }, {{isOver, "IdleClueFound"}});
    // Taps count from here on. A back press made while the clue was still appearing has been kept
    // and ends the wait at once.
    course.Add("IdleClueFound",
               [this] {
                   m_isTapAllowed = true;
                   TELL_TESTS(Rivet::RivetEventDefs::HiddenObject::OutroPopup::ReadyForTapEvent{});
                   if (m_promptText) m_promptText->GetObject().SetActive(true);
                   PlayAnimation("IdleClueFound", m_cluePanel);
               },
               {{[this] { return ShouldPlayerAdvance(); }, "EndClueFound"}});
    course.Add("EndClueFound",
               [this] {
                   m_isTapAllowed = false;
                   if (m_promptText) m_promptText->GetObject().SetActive(false);
                   // Raised on entry, so that hasMoreClues already asks about the next clue when
                   // the animation is over.
                   ++m_currentClueIndex;
                   PlaySound("hog/hog_results_clue_found_select");
                   PlayAnimation("EndClueFound", m_cluePanel);
               },
               {{hasMoreClues, "BeginClueFound"}, {isOver, "BeginExit"}});
    course.Add("BeginExit", [this] { Exit(); }, {});
    m_states.PopulateStates("BeginSceneComplete", std::move(course.states), std::move(course.actions));
}

void HiddenObjectGameOutroPopup::ShowClue() {
    // A press left over from the clue before must not skip this one.
    m_hasTapped = m_wasBackButtonPressed = false;
    if (m_promptText) m_promptText->GetObject().SetActive(false);
    const std::string& itemId = m_clueItemIDs[m_currentClueIndex];
    if (m_clueImage) m_clueImage->SetSprite(m_data->level.items->Find(itemId)->FoundSprite());
    // For an item "lamp" the name is looked up under "lamp_FULL", then under "lamp". If neither
    // exists the id itself is shown, set again in case a failed lookup changed the text.
    std::string text = itemId;
    if (!LocalisationUtils::TryGetLocalisedTextFromKey(LocalisationUtils::CreateLocalisationKey("B", itemId + "_FULL"),
                                                       text) &&
        !LocalisationUtils::TryGetLocalisedTextFromKey(LocalisationUtils::CreateLocalisationKey("B", itemId), text))
        text = itemId;
    if (m_clueName) m_clueName->SetText(text);
    PlayAnimation("BeginClueFound", m_cluePanel);
}

// A fresh win goes through banner, four bonuses, full score and mastery, then through the reward
// if a level was gained, and rests in OutroEndIdle. After a refill, Begin leads through
// RestoreAfterRefill straight to that rest. A tap or the back button during any bonus jumps to
// FullScore, which puts right whatever was skipped.
void HiddenObjectGameOutroPopup::PopulateMasteryStates() {
    const auto isOver = [this] { return m_animationComplete; };
    const auto isCounted = [this] { return !m_isCountingScore; };
    const auto wantsOn = [this] { return ShouldPlayerAdvance(); };
    const auto isPerfect = [this] { return m_data->score && m_data->score->IsPerfect(); };
    const auto nothing = [] {};
    const auto always = [] { return true; };
    const auto banner = [this](const char* trigger, const char* key) {
        return [this, trigger, key] {
            m_music->Stop();
            PlaySound("hog/hog_results_musSting");
            if (m_bannerText) m_bannerText->Populate(key);
            PlayAnimation(trigger, m_bannerPanel);
        };
    };
    const auto bonus = [this](const char* sound, const char* key, int score) {
        return [this, sound, key, score] {
            PlaySound(sound);
            CountBonusScore(key, score);
        };
    };
    // Without a score the bonus states still run, on one built from zeros, while isPerfect is
    // false and picks the "OutroGreat" banner.
    const HOGScore score = m_data->score.value_or(HOGScore(0, false, 0, false, 0, false, 0, false));

    Course course;
    course.Add("Begin", nothing, {{[this] { return m_isAfterRefill; }, "RestoreAfterRefill"}, {always, "OutroStart"}});
    course.Add("OutroStart", nothing, {{isPerfect, "OutroPerfect"}, {always, "OutroGreat"}});
    course.Add("OutroPerfect", banner("OutroPerfect", "T[HOG_PERFECT]"), {{isOver, "ScoreStart"}});
    course.Add("OutroGreat", banner("OutroGreat", "T[HOG_GREAT]"), {{isOver, "ScoreStart"}});
    course.Add("ScoreStart", [this] { BeginScore(); }, {{isOver, "BaseScore"}});
    course.Add(
        "BaseScore",
        [this, count = bonus("hog_replay/replay_score_subTotal_BaseScore", k_baseScoreKey, score.ComboBonusScore())] {
            m_isTapAllowed = true;
            TELL_TESTS(Rivet::RivetEventDefs::HiddenObject::OutroPopup::ReadyForTapEvent{});
            // Clears what was pressed during the banner, or the count would be skipped before it
            // is seen.
            m_hasTapped = m_wasBackButtonPressed = false;
            if (m_tapToContinue) m_tapToContinue->Present();
            count();
        },
        {{isCounted, "TimeBonus"}, {wantsOn, "FullScore"}});
    course.Add("TimeBonus", bonus("hog_replay/replay_score_subTotal_TimeBonus", k_timeBonusKey, score.TimeBonusScore()),
               {{isCounted, "AccuracyBonus"}, {wantsOn, "FullScore"}});
    course.Add("AccuracyBonus",
               bonus("hog_replay/replay_score_subTotal_AccuracyBonus", k_accuracyBonusKey, score.AccuracyBonusScore()),
               {{isCounted, "HintBonus"}, {wantsOn, "FullScore"}});
    course.Add("HintBonus", bonus("hog_replay/replay_score_subTotal_HintBonus", k_hintBonusKey, score.HintBonusScore()),
               {{isCounted, "FullScore"}, {wantsOn, "FullScore"}});
    course.Add("FullScore", [this] { CountMasteryScore(); }, {{isCounted, "MasteryLevel"}});
    course.Add("MasteryLevel",
               [this] {
                   m_scoreRoutine.Stop();
                   // Sets the saved total outright. This matters when FullScore had nothing to
                   // count, as on a level that was fully mastered before.
                   if (m_masteryPanel)
                       m_masteryPanel->SetScore(m_replays->GetHogReplayScore(m_data->level.description.id));
               },
               {{[this] { return IsNewMastery(); }, "MasteryLevelNew"}, {always, "OutroEnd"}});
    // Starts no animation of its own: isOver still speaks of "CountMastery", or of "BeginScore"
    // when there is no mastery panel. The reward therefore waits until that one has ended.
    course.Add("MasteryLevelNew", nothing, {{isOver, "RewardIntro"}});
    course.Add("RewardIntro",
               [this] {
                   PlaySound("hog_replay/replay_reward");
                   PlayAnimation("RewardIntro", m_rewardPanel);
               },
               {{isOver, "RewardIdle"}});
    course.Add("RewardIdle",
               [this] {
                   PlayAnimation("RewardIdle", m_rewardPanel);
                   // Set before Award is called, so the flag is already up whenever the callback
                   // clears it. An empty award goes straight on to RewardOutro.
                   m_isShowingReward = !m_award.rewards.empty();
                   if (!m_isShowingReward) return;
                   // The callback may come after this popup is gone, so it holds a reference it
                   // can test and not a bare this.
                   GiftAwardUtils::Award(m_award, [popup = engine::Ref(this)] {
                       if (popup) popup->m_isShowingReward = false;
                   });
               },
               {{[this] { return !m_isShowingReward; }, "RewardOutro"}});
    course.Add("RewardOutro", [this] { PlayAnimation("RewardOutro", m_rewardPanel); }, {{isOver, "OutroEnd"}});
    course.Add("OutroEnd", [this] { PlayAnimation("EndScore", m_scorePanel); }, {{isOver, "OutroEndIdle"}});
    course.Add("RestoreAfterRefill",
               [this] {
                   if (m_masteryPanel)
                       m_masteryPanel->SetScore(m_replays->GetHogReplayScore(m_data->level.description.id));
                   // The total appears at once, with no counting and no reward, as the player has
                   // seen both before the refill.
                   ShowScore(m_score);
                   ShowSummary();
                   PlayAnimation("RestoreAfterRefill", m_scorePanel);
               },
               {{isOver, "OutroEndIdle"}});
    course.Add("OutroEndIdle",
               [this] {
                   // A back press kept from an earlier state would otherwise leave the popup
                   // before the buttons can be used.
                   m_wasBackButtonPressed = false;
                   // LeaveForReplay takes this counter down again, as does Exit before its closing
                   // animation.
                   m_topMenu->GetTopMenu().PresentCurrencyView(ItemBankTypes::k_energy);
                   m_topMenu->GetTopMenu().SetItemOptionalInteractionState(UI::TopMenuItems::Energy, false);
                   if (m_endButtons) m_endButtons->SetActive(true);
                   PlayAnimation("OutroEndIdle", m_scorePanel);
               },
               {{[this] { return WasBackButtonPressed(); }, "Exit"}});
    course.Add("Exit", [this] { Exit(); }, {});
    m_states.PopulateStates("Begin", std::move(course.states), std::move(course.actions));
}

// --- counting

void HiddenObjectGameOutroPopup::ShowScore(int score) {
    // Remembered because the next bonus starts counting from the number on screen.
    m_shownScore = score;
    if (m_baseScoreText) m_baseScoreText->SetText(LocalisationUtils::GetLocalisedDouble(score));
}

void HiddenObjectGameOutroPopup::ShowSummary() {
    if (!m_summaryText || !m_data->score) return;
    const auto line = [](const char* key, int points) {
        return LocalisationUtils::GetLocalisedTextFromKey(key) + "  " + LocalisationUtils::GetLocalisedDouble(points);
    };
    const HOGScore& score = *m_data->score;
    m_summaryText->SetText(fmt::format("{}     {}\n{}     {}", line(k_baseScoreKey, score.ComboBonusScore()),
                                       line(k_timeBonusKey, score.TimeBonusScore()),
                                       line(k_accuracyBonusKey, score.AccuracyBonusScore()),
                                       line(k_hintBonusKey, score.HintBonusScore())));
}

void HiddenObjectGameOutroPopup::BeginScore() {
    PlaySound("hog_replay/replay_score_vadiAppear");
    if (m_endButtons) m_endButtons->SetActive(false);
    ShowScore(0);
    // The saved score already includes this replay, so the panel has to be set back to the old one
    // for the count to have something to add.
    if (m_masteryPanel) m_masteryPanel->SetScore(m_previousMasteryScore);
    PlayAnimation("BeginScore", m_scorePanel);
}

// Holds the course in its state until CountUp lowers m_isCountingScore. With a bonus controller
// the counting starts only when PlayInto calls back; without one it starts at once.
void HiddenObjectGameOutroPopup::CountBonusScore(const char* titleKey, int bonus) {
    m_isCountingScore = true;
    const int from = m_shownScore;
    if (!m_bonusController) {
        m_scoreRoutine = StartRoutine(CountUp(from, bonus));
        return;
    }
    m_bonusController->Populate(titleKey, bonus);
    m_bonusController->PlayInto([this, from, bonus] {
        PlaySound("hog_replay/replay_score_subTotalLandOnTally");
        m_scoreRoutine = StartRoutine(CountUp(from, bonus));
    });
}

// Raises the shown score from one total to the next over m_scoreCountUpDuration. From 1000 with a
// bonus of 500, half the time shows 1000 + 500 * 0.5 = 1250. A bonus below 1 skips the climb and
// the first delay, but still waits the last one.
engine::Routine HiddenObjectGameOutroPopup::CountUp(int from, int bonus) {
    if (bonus >= 1) {
        co_await engine::Seconds(m_scoreCountBeforeDelay);
        for (float elapsed = 0; elapsed < m_scoreCountUpDuration;) {
            elapsed += engine::Time::Delta();
            PlaySound("hog_replay/replay_score_scoreAddMoreTail");
            // A long frame can carry elapsed past the end, and the limit of 1 keeps the score from
            // overshooting. The division is sound because the loop isn't entered with a duration
            // of 0.
            const float part = std::min(elapsed / m_scoreCountUpDuration, 1.0f);
            ShowScore(from + static_cast<int>(static_cast<float>(bonus) * part));
            co_await engine::NextFrame();
        }
        ScoreCountingFinishedEvent();
    }
    // Sets the exact sum, since the steps above go through float and are cut to whole numbers, and
    // may not have run at all.
    ShowScore(from + bonus);
    co_await engine::Seconds(m_scoreCountAfterDelay);
    m_isCountingScore = false;
}

// Reached after the last bonus or by skipping, so it first brings the screen to the final total
// and then moves that total into the mastery panel.
void HiddenObjectGameOutroPopup::CountMasteryScore() {
    // Must come before ShowScore, or a count still running would write over the total in its next
    // frame.
    m_scoreRoutine.Stop();
    if (m_bonusController) m_bonusController->Clear();
    if (m_tapToContinue) m_tapToContinue->Dismiss();
    m_isTapAllowed = false;
    ShowScore(m_score);
    ShowSummary();
    const HOGLevelDescription& level = m_data->level.description;
    // Judged by the old score, so the replay that reaches the last level still gets its count.
    const bool isMastered = HOGManager::GetMasteryLevelForScore(level, m_previousMasteryScore) >=
                            static_cast<int>(level.masteryLevels.size());
    // Set afresh, because a count stopped midway leaves the flag raised. With nothing to count it
    // is false and the course moves on; otherwise only the end of IncreaseScore lowers it.
    m_isCountingScore = !isMastered && m_masteryPanel;
    if (!m_isCountingScore) return;
    m_masteryPanel->SetScore(m_previousMasteryScore);
    PlayAnimation("CountMastery", m_scorePanel);
    FlyScoreToMastery([this] {
        // Runs twice as long as a bonus count, 0.9 seconds with the default of 0.45.
        m_masteryPanel->IncreaseScore(m_audioDispatcher.Find(), m_score, m_scoreCountUpDuration * 2,
                                      [this] { m_isCountingScore = false; });
    });
}

void HiddenObjectGameOutroPopup::FlyScoreToMastery(std::function<void()> onComplete) {
    UI::LinearProgressMeter* bar = m_masteryPanel->CurrentIndicator();
    // With no bar to fly to or no place to start from, the flight is left out but onComplete still
    // runs. Without that call m_isCountingScore would stay raised and the ceremony would stop in
    // FullScore.
    if (!bar || !m_startPoint) return onComplete();
    PlaySound("hog_replay/replay_score_totalScoreStartFly");
    UI::CurrencyStream& stream = UI::CurrencyStream::Create(&GetObject(), 30);
    stream.Initialise({.start = {m_startPoint, {}},
                       .end = {&bar->GetObject(), {}},
                       .cp1Offset = {-260, 60},
                       .cp2Offset = {-120, 200},
                       .travelDuration = m_scoreStreamTravelDuration,
                       .timeBetweenCurrency = m_scoreStreamTimeBetween,
                       .currencyQuantity = m_scoreStreamCount,
                       .currencyTemplate = m_scoreTemplate,
                       .onCurrencyLaunched =
                           [this] {
                               if (m_launchFX) m_launchFX.Instantiate(m_startPoint);
                           },
                       .onCurrencyLand =
                           [this, target = engine::Ref<engine::Object>(&bar->GetObject())](int) {
                               // The bar may be gone by the time an icon lands, hence the
                               // reference that is tested first.
                               PlaySound("hog_replay/replay_score_totalScoreMagnifyingGlassLand");
                               if (target && m_landFX) m_landFX.Instantiate(target);
                           },
                       .onStreamCompleted =
                           [this, onComplete] {
                               // Delay and follow-up are passed as parameters because a coroutine
                               // keeps copies of those. Captures would belong to the lambda
                               // object, which is gone before the wait is over.
                               StartRoutine([](float delay, std::function<void()> next) -> engine::Routine {
                                   co_await engine::Seconds(delay);
                                   next();
                               }(m_scoreStreamFinishedDelay, onComplete));
                           }});
}

// --- leaving

void HiddenObjectGameOutroPopup::TriggerExit() {
    if (!m_isInputEnabled) return;
    PlaySound("ui_select");
    Exit();
}

void HiddenObjectGameOutroPopup::TriggerReplay() {
    if (!m_isInputEnabled) return;
    PlaySound("ui_select");
    // Only asks. The answer arrives through OnReplay in HandleReplay, which decides whether to
    // leave for the replay or to exit.
    m_replays->LaunchHogReplay(m_data->level.description.id);
}

void HiddenObjectGameOutroPopup::HandleReplay(const ReplayEventArgs& args) {
    if (args.Status != RequestStatus::Success) {
        // Noted before Exit, so that whoever reacts to the closing can already ask
        // IsRequestingMoreEnergy.
        m_isRequestingMoreEnergy = LacksEnergy(args.Status);
        return Exit();
    }
    // The machine still rests in OutroEndIdle while the energy flies, and a back press noted there
    // would call Exit in the middle of a paid replay. With input off, new presses aren't noted
    // either.
    m_isInputEnabled = m_wasBackButtonPressed = false;
    StartRoutine(LeaveForReplay(args));
}

// Takes its arguments by value, as it runs on after HandleReplay and the caller's event data are
// gone. The price is shown first, then the scene closes, and only then does the continuation run.
// m_isExiting isn't set on this way out.
engine::Routine HiddenObjectGameOutroPopup::LeaveForReplay(ReplayEventArgs args) {
    if (m_spendCeremony) co_await m_spendCeremony->Play(EnergyIn(args.PaidPrice), m_energyStreamTarget);
    DismissEnergyCounter();
    co_await m_stage->TriggerAndWaitForAnimation("ReplayScoreExit");
    args.Continuation();
    Dismiss();
}

void HiddenObjectGameOutroPopup::DismissEnergyCounter() {
    m_topMenu->GetTopMenu().DismissCurrencyView(ItemBankTypes::k_energy);
}

// A button, the back button, the end of a task course and a refused replay can all lead here. Only
// the first call does anything, so sounds and dismissal aren't repeated.
void HiddenObjectGameOutroPopup::Exit() {
    if (std::exchange(m_isExiting, true)) return;
    m_isInputEnabled = false;
    if (auto* audio = m_audioDispatcher.Find()) audio->FadeOutSound("hog/hog_results_musSting");
    PlaySound("hog/hogCurtainClose");
    // A task scene has played its closing animation by now, and without a stage there is none to
    // wait for, so both are dismissed directly. Only the mastery course has put up the energy
    // counter that is taken down below.
    if (!m_data->level.gameplayData->IsMasteryLevel() || !m_stage) return Dismiss();
    DismissEnergyCounter();
    m_stage->TriggerAnimation("ReplayScoreExit", [this] { Dismiss(); });
}

// The manager would otherwise go on calling a popup that no longer exists.
void HiddenObjectGameOutroPopup::OnDestroying() { m_replays->OnReplay.RemoveAll(this); }

}  // namespace Velmora::HiddenObject
