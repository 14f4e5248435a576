/*
 * Builds the popup shown before a level or after a lost one, and reports through two events
 * whether the player goes on to play or closes it. Create reads the level's data first and then
 * fills in the goals, the look and the event rewards. OnAwake prepares the boosts and subscribes
 * to changes of boosts and adverts. The play button and a watched advert both end in
 * PlayButtonPressed, so there is one way into the level. OfferAdvert is run again whenever
 * something that decides about the advert may have changed.
 */
#include "match3/flow/level_select_popup.h"

#include "board/objectives/level_objectives.h"
#include "core/popups/popup_factory.h"
#include "core/popups/popup_manager.h"
#include "engine/scene/expected_pictures.h"
#include "engine/scene/scene.h"
#include "match3/flow/boost_purchaser_popup.h"
#include "match3/game/match_level_difficulty_breaker_provider.h"
#include "match3/levels/level_configuration_data_provider.h"
#include "match3/levels/level_library.h"
#include "ui/items/item_information_view.h"
#include "ui/tweaks/popup_reskinner.h"

namespace Velmora::MatchThree {

REGISTER_COMPONENT(LevelSelectPopup);

LevelSelectPopup* LevelSelectPopup::Create(engine::Container& container, const LevelRequest& request) {
    auto& library = container.Get<LevelLibrary>();
    const auto* description = library.GetLevelDescription(request.level);
    if (!description) {
        engine::Log::Error("There is no level {}", request.level);
        return nullptr;
    }
    // Read before the popup is created, so a level that can't be read leaves no half-filled popup
    // behind.
    LevelDataDefs::RawLevelData data;
    try {
        data = container.Get<LevelConfigurationDataProvider>().GetRawLevelData(description->filename);
    } catch (...) {
        engine::Log::CurrentException(fmt::format("Level {} can't be played", request.level));
        return nullptr;
    }
    LevelSelectPopup* popup = ExtendedPopupFactory<LevelSelectPopup>(container, LevelSelectPopupPath).Create();
    if (!popup) return nullptr;
    popup->Setup(request, data);
    popup->ShowEventRewards(request.kind,
                            container.Get<MatchDifficultyProvider>().GetLevelDifficulty(description->filename));
    return popup;
}

void LevelSelectPopup::Setup(const LevelRequest& request, const LevelDataDefs::RawLevelData& data) {
    if (m_titleText) m_titleText->Populate(request.titleKey, {{{"LEVEL", std::to_string(request.Number())}}});
    m_objectivesDisplay->SetUpObjectives(LevelDataUtils::BuildObjectiveModel(data.objectives));
    // A standard level keeps the prefab's look. For other kinds the enum's name is the key of the
    // skin, so renaming a kind also changes which skin is looked for.
    if (request.kind != LevelKind::Standard)
        UI::PopupReskinningUtils::TryReskinPopup(*this, std::string(engine::EnumName(request.kind)));
    OfferAdvert();
}

void LevelSelectPopup::ShowLoss(const GameObjectiveModel& objectives) {
    m_objectivesDisplay->SetUpObjectives(objectives);
    const bool wasClose = ObjectivesDisplay::AreNearlyMet(objectives);
    if (m_goalsText) m_goalsText->Populate(wasClose ? "I[WAS_MISSING]" : "I[MUCH_WAS_MISSING]");
    if (m_playText) m_playText->Populate("B[RETRY]");
    // Must change before OfferAdvert, which asks about the current placement; PlayAdPressed later
    // shows the advert of the same one.
    m_adPlacement = AdPlacements::LevelRetry;
    OfferAdvert();
}

// The panel is hidden when nothing is promised. Counters are added to those already there, so call
// it once for a popup, as Create does.
void LevelSelectPopup::ShowEventRewards(LevelKind kind, const std::string& difficulty) {
    const auto promises = m_eventRewards->GetPromises(kind, difficulty);
    m_bonusRewardsPanel->SetActive(!promises.empty());
    for (const auto& promise : promises) {
        for (const ItemInformation& reward : promise.rewards) {
            auto* counter = UI::ItemInformationView::Create(UI::ItemInformationView::ViewType::OnCream, m_bonusRewards);
            if (counter) counter->Setup(reward);
        }
    }
}

void LevelSelectPopup::OnAwake() {
    // Workers read the board's pictures while the player looks at the goals.
    if (const SceneSettings* scenes = m_sceneSettings.Find()) engine::ExpectPicturesOf(scenes->matchGameScene);
    SetUpBoosts();
    // An advert may finish loading while the popup is open; the bonus button then appears without
    // the popup being opened again.
    if (m_adverts) m_adverts->OnAdArrived.Add(this, &LevelSelectPopup::OfferAdvert);
    m_boosts->OnItemUpdated.Add(this, [this](const PreGameBoostsStateInfo&) {
        for (const auto& button : m_boostButtons) button->Refresh();
    });
    m_eventNotifier->NotifyListeners("OnLevelSelectPopupCreated");
}

void LevelSelectPopup::SetUpBoosts() {
    // Comes before the states are read below, so that the buttons start with these boosts already
    // selected.
    m_boosts->SelectUnlimitedItems();
    const auto& ids = PreGameBoostsSettingsModel::k_boostIds;
    // Buttons and ids are matched by position, so the prefab must list its buttons in the order of
    // k_boostIds. The shorter list sets the limit: three ids and two buttons fill two buttons.
    for (std::size_t i = 0; i < std::min(ids.size(), m_boostButtons.size()); ++i) {
        PreGameBoostButton& button = *m_boostButtons[i];
        button.SetState(m_boosts->GetUpdatedItemStateInfo(ids[i]));
        button.OnBuyPress.Add(this, &LevelSelectPopup::OnBuyPress);
        button.OnHintPress.Add(this, [this, &button](const std::string& key) { ShowHint(button, key); });
    }
    KeepLockedBoostsSmall();
}

// The goals take the room of what can't be used yet.
void LevelSelectPopup::KeepLockedBoostsSmall() {
    const auto& ids = PreGameBoostsSettingsModel::k_boostIds;
    // A single unlocked boost is enough to keep the normal layout.
    if (!std::ranges::all_of(ids, [this](const auto& id) { return m_boosts->GetUpdatedItemStateInfo(id).IsLocked(); }))
        return;
    constexpr float k_boosts = 0.62f, k_goals = 1.4f;
    if (m_boostTitle) m_boostTitle->SetActive(false);
    if (m_boostRow) m_boostRow->SetScale(k_boosts);
    engine::Object& goals = m_objectivesDisplay->GetObject();
    goals.SetScale(k_goals);
    // The shift is relative to the present position, for example from y 100 to 54, so running this
    // twice would move the goals twice.
    goals.SetAnchoredPosition(goals.AnchoredPosition() - engine::Vec2{0, 46});
}

// It points at the boost it speaks of.
void LevelSelectPopup::ShowHint(const PreGameBoostButton& button, const std::string& key) {
    if (!m_hint) return;
    engine::Vec3 place = m_hint->GetObject().WorldPosition();
    // Only the horizontal place is taken from the button; the hint keeps its own height and depth.
    place.x = button.GetObject().WorldPosition().x;
    m_hint->GetObject().SetWorldPosition(place);
    m_hint->ShowTooltip(key);
}

void LevelSelectPopup::OnBuyPress(const std::string& boostID) {
    if (auto* popup = BoostPurchaserUIPopup::Create(GetObject().GetScene().GetContainer(), boostID))
        manager->PushPopup(*popup);
}

void LevelSelectPopup::PlayButtonPressed() {
    if (IsDismissing()) return;
    SetIsInteractive(false);
    // The event is raised after the dismissal, so listeners can open what follows without this
    // popup in the way. The check and the switch above keep a second press from starting it again.
    DismissAndThen([this] { OnPlayAction.Raise(); });
}

// --- a bonus for an advert

void LevelSelectPopup::OfferAdvert() {
    const bool isOffered = m_adverts && !m_boostStates->IsLevelWithoutBoosts() && m_adverts->CanOffer(m_adPlacement);
    if (m_playBonusButton) m_playBonusButton->SetActive(isOffered);
    // Stays true once the advert has been offered, even if the button is hidden later, so
    // IsAdOffered speaks for the popup's whole life.
    m_wasAdOffered |= isOffered;
}

void LevelSelectPopup::PlayAdPressed() {
    if (IsDismissing()) return;
    if (SkipAdPrerequisite && SkipAdPrerequisite()) return PlayButtonPressed();
    SetIsInteractive(false);
    // The bonus goes through the player provider and not through the popup, so it is paid even if
    // the popup has gone by then. The second callback does need the popup and checks for it.
    m_adverts->ShowRewardedAd(
        m_adPlacement,
        [&players = m_playerProvider.Get()](const ItemInformation& bonus) {
            players.Player().AddRewards({bonus}, false);
        },
        [self = engine::Ref(this)](bool wasWatched) {
            if (self) self->OnAdEnded(wasWatched);
        });
}

void LevelSelectPopup::OnAdEnded(bool wasWatched) {
    // Buttons work again first, because a player who broke off the advert stays here and may play
    // without it. After a watched advert PlayButtonPressed switches them off once more.
    SetIsInteractive(true);
    if (wasWatched) PlayButtonPressed();
    else OfferAdvert();
}

void LevelSelectPopup::OnCloseButtonPressed() {
    // Registered before the base class begins to close the popup, and left out when closing isn't
    // allowed. The play button doesn't come through here, so it raises OnPlayAction alone.
    if (IsPossibleToClosePopup()) WhenGone(this, [this] { OnCloseWithNoFurtherFlow.Raise(); });
    AbstractPopupController::OnCloseButtonPressed();
}

}  // namespace Velmora::MatchThree
