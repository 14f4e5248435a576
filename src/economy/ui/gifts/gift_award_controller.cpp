/*
 * Runs the show in which a gift box flies in, opens and sends its rewards to their counters, as a
 * coroutine that waits for frames and taps. The order is Create, Setup, crediting, then the
 * ceremony. The ceremony changes only what the counters show: it turns them back at the start and
 * raises them as rewards land. A tap merely sets a flag, which is read either as the sign to go on
 * or as a wish to hurry.
 */
#include "economy/ui/gifts/gift_award_controller.h"

#include <algorithm>
#include <array>

#include "autotest/hooks/game_hooks.h"
#include "core/utils/log_utils.h"
#include "engine/scene/camera.h"
#include "engine/scene/layout.h"
#include "engine/scene/scene.h"
#include "engine/ui/grid_layout.h"

namespace Velmora {

REGISTER_COMPONENT(GiftAwardController);

namespace {

constexpr int k_mostInOneLine = 6;
// An upper limit: FillRow goes below it when the row would still be too wide.
constexpr float k_scaleOfTwoLines = 0.65f;

// By the numbers of the boxes.
constexpr std::array k_templates{"Prefabs/UI/WorldBuilder/GiftAwardPopup",
                                 "Prefabs/UI/WorldBuilder/GiftAwardPopup02",
                                 "Prefabs/UI/WorldBuilder/GiftAwardPopupHOGMastery",
                                 "Prefabs/UI/WorldBuilder/GiftAwardPopupHOGMasteryFullMastered",
                                 "Prefabs/UI/WorldBuilder/GiftAwardPopup_Lives",
                                 "Prefabs/UI/WorldBuilder/GiftAwardPopup_Coins",
                                 "Prefabs/UI/WorldBuilder/GiftAwardPopup_DailyReward",
                                 "Prefabs/UI/WorldBuilder/GiftAwardPopup_ZeVE",
                                 "Prefabs/UI/WorldBuilder/GiftAwardPopup_TokenAndShopEvent",
                                 "Prefabs/UI/WorldBuilder/GiftAwardPopup_TokenAndShopEventFinal",
                                 "Prefabs/UI/WorldBuilder/GiftAwardPopup_PremiumPass",
                                 "Prefabs/UI/WorldBuilder/GiftAwardPopup_SeasonPassFreeGiftbox",
                                 "Prefabs/UI/WorldBuilder/GiftAwardPopup_SeasonPassPremiumGiftbox",
                                 "Prefabs/UI/WorldBuilder/GiftAwardPopup_SeasonPassNaked",
                                 "Prefabs/UI/WorldBuilder/GiftAwardPopup_SeasonPassNakedNoBounce"};
// A type added without a template fails to compile. The order isn't checked, so two swapped
// entries would open the wrong boxes.
static_assert(k_templates.size() ==
              boost::mp11::mp_size<boost::describe::describe_enumerators<GiftAwardPopupType>>::value);

// Settings may hold a number that this build doesn't know.
const char* TemplateOf(GiftAwardPopupType type) {
    // A negative number becomes a huge unsigned one, so the single comparison below covers both
    // ends of the range.
    const auto number = static_cast<std::size_t>(type);
    return number < k_templates.size() ? k_templates[number] : "";
}

// Curves stay where they can be seen.
engine::Vec3 KeptOnScreen(engine::Vec3 point) {
    // Applied to the control points of reward flights, not to their ends. A Bézier curve stays
    // within the hull of its points, so with both ends in view the whole way is in view.
    const engine::Camera* camera = engine::Camera::Main();
    if (!camera) return point;
    const engine::Rect view = camera->WorldView();
    point.x = std::clamp(point.x, view.x, view.x + view.width);
    point.y = std::clamp(point.y, view.y, view.y + view.height);
    return point;
}

}  // namespace

GiftAwardController* GiftAwardController::Create(GiftAwardPopupType type, engine::Object* parent) {
    if (!parent) {
        auto& topMenu = engine::Scenes::Active().GetContainer().Get<UI::TopMenuController>();
        parent = topMenu.GetTopMenu().GetObject().Parent();
    }
    auto* made = engine::Instantiate<GiftAwardController>(TemplateOf(type), parent);
    // Prepare switches it on again when the ceremony starts.
    if (made) made->GetObject().SetActive(false);
    return made;
}

void GiftAwardController::OnCreated() {
    LET_TESTS_CALL(this);
    // The back key does the same as a tap, so it hurries or continues the ceremony and doesn't
    // close it.
    if (m_inputService) m_inputService->OnBackButtonPressedEvent.Add(this, &GiftAwardController::OnTapped);
}

void GiftAwardController::OnDestroyed() {
    if (m_inputService) m_inputService->OnBackButtonPressedEvent.RemoveAll(this);
}

void GiftAwardController::SetRewardText(const std::string& key, const std::string& descriptionKey) {
    if (m_rewardText) m_rewardText->Populate(key);
    if (!m_descriptionText) return;
    // An empty key hides the description, so that no earlier text stays visible.
    m_descriptionText->GetObject().SetActive(!descriptionKey.empty());
    if (!descriptionKey.empty()) m_descriptionText->Populate(descriptionKey);
}

void GiftAwardController::SetEscapeAnimationInfo(const std::string& itemId, RewardAnimationInfo info) {
    // A second call for the same id replaces the first.
    m_exitAnimations[itemId] = std::move(info);
}

bool GiftAwardController::TryCreditPendingAwardsToPlayerInventory() {
    Rewards forInventory;
    // Handlers are asked in the order they were added, and the first to return true ends the
    // search. Only rewards that nobody took go to the inventory.
    std::ranges::copy_if(m_possibleRewards, std::back_inserter(forInventory), [this](const ItemInformation& reward) {
        return std::ranges::none_of(m_creditHandlers, [&](const CreditHandler& take) { return take(reward); });
    });
    const Rewards granted = m_playerProvider->Player().AddRewards(forInventory, false);
    // Nobody is shown what he didn't get.
    std::erase_if(m_possibleRewards, [&](const ItemInformation& reward) {
        // Rewards taken by a handler aren't in forInventory and so stay in the show. If coins and
        // a life were sent to the inventory and only the coins came back as granted, the life is
        // dropped from the list.
        return std::ranges::count(forInventory, reward) > 0 && std::ranges::count(granted, reward) == 0;
    });
    return !m_possibleRewards.empty();
}

// --- the ceremony

void GiftAwardController::RunCeremony() {
    // The lambda takes the controller as a parameter and captures nothing: captures would die with
    // the temporary lambda while the coroutine is still suspended, whereas parameters live in its
    // frame.
    StartRoutine(
        [](GiftAwardController& self) -> engine::Routine {
            // On its own, so that a broken one ends here. The player has everything already; whoever waits goes on.
            const engine::RoutineHandle ceremony = self.StartRoutine(self.AwardRewardsCeremony(), true);
            co_await ceremony.Ended();
            // A ceremony that ran to its end has already completed and destroyed the object. The
            // check keeps CeremonyComplete from being raised twice; only one that broke off midway
            // is finished here.
            if (!self.GetObject().IsDestroyed()) self.OnCeremonyComplete();
        }(*this),
        true);
}

engine::Routine GiftAwardController::AwardRewardsCeremony() {
    // Nothing to show still counts as complete, so that whoever waits for CeremonyComplete isn't
    // left waiting.
    if (m_possibleRewards.empty()) {
        LogUtils::ErrorLog("Gift Award Ceremony launched with no rewards");
        OnCeremonyComplete();
        co_return;
    }
    Prepare();
    co_await MoveGiftBox();
    m_title->Present();
    co_await Pause(m_tapToContinueDelayTime);
    if (!m_opensByItself) {
        m_tapToContinue->Present();
        TELL_TESTS(Rivet::RivetEventDefs::WorldBuilder::GiftAwardPopup::ReadyForTapEvent{});
        co_await WaitForTap();
        m_tapToContinue->Dismiss();
    }

    m_audioDispatcher->Play(m_openGiftAudioTrigger);
    m_giftboxAnimator->SetTrigger("show");
    PresentCounters();
    co_await PresentRewards();
    co_await Pause(m_claimAppearanceDelayTime);
    m_claimButton->Present();
    // The coroutine goes on to wait for the closing tap while the offer stands, so Unlock runs in
    // the middle of that wait.
    if (!m_adLockedRewards.empty()) m_unlockButton->Offer(m_adLockedRewards, [this] { Unlock(); });
    co_await WaitForTap();
    // Withdrawn before the rewards fly off, because Unlock changes the lists that the flight goes
    // through by index.
    m_unlockButton->Withdraw();

    if (OnEscapeAnimationStarted) OnEscapeAnimationStarted();
    for (const auto& part : {m_claimButton, m_title, m_light, m_backdrop}) part->Dismiss();
    m_giftboxAnimator->SetTrigger("dismiss");
    co_await ItemsEscapeAnimation();
    OnCeremonyComplete();
}

void GiftAwardController::Prepare() {
    GetObject().SetActive(true);
    for (const auto& part : {m_backdrop, m_light, m_title, m_tapToContinue, m_claimButton}) part->Hide();
    m_unlockButton->Get<UI::UIAnimatedGameComponent>()->Hide();
    FillRow();
    // PresentRewards reads the places of the slots as the ends of its flights, so the row has to
    // be laid out before then.
    engine::Layouts::ArrangeNow(*m_row);  // without a box, things come out at once
    // Has to come before the first counter update, or the player would see the new amounts before
    // the rewards arrive.
    HideFromCounters();
    m_backdrop->Present();
}

void GiftAwardController::FillRow() {
    const auto fill = [this](const ItemInformation& reward, bool isLocked) {
        auto* slot = engine::Instantiate<GiftAwardItemController>(m_rewardSlot.Path(), m_row);
        if (!slot) return;
        slot->SetItem(reward, isLocked);
        // Stays off until Fly reaches this reward and switches it on.
        slot->RewardRoot()->SetActive(false);
        m_slots.emplace_back(slot);
    };
    // Open rewards take the first slots and locked ones follow. Unlock and ItemsEscapeAnimation
    // rely on this order to match slots with rewards.
    for (const ItemInformation& reward : m_possibleRewards) fill(reward, false);
    for (const ItemInformation& reward : m_adLockedRewards) fill(reward, true);
    auto* row = m_row->Get<engine::GridLayout>();
    const int count = static_cast<int>(m_slots.size());
    if (!row || count <= k_mostInOneLine) return;
    // Two lines are to fit between the title and the box, however long they are.
    row->SetColumns((count + 1) / 2);
    // A row 900 wide whose content prefers 1800 is scaled to 0.5; one that prefers 1000 would fit
    // at 0.9 but is held at 0.65.
    m_row->SetScale(std::min(k_scaleOfTwoLines, m_row->Size().x / row->PreferredSize(engine::Axis::X)));
}

engine::Routine GiftAwardController::MoveGiftBox() {
    const engine::Vec2 end = m_giftboxRoot->AnchoredPosition();
    engine::Vec2 start = end + m_giftBoxStart;
    if (StartPosition) {
        const engine::Vec3 place = m_giftboxRoot->WorldPosition();
        const engine::Vec2 scale = m_giftboxRoot->Parent()->WorldScale();
        // The distance is in world units, while anchored positions are in units of the parent,
        // hence the division: 3 world units at a scale of 0.01 are 300.
        start = end + engine::Vec2{(StartPosition->x - place.x) / scale.x, (StartPosition->y - place.y) / scale.y};
    }
    m_giftboxRoot->SetAnchoredPosition(start);
    // With no movement time the box stays at its start, and PresentRewards lets the rewards spring
    // from there. The callback below is called in both cases.
    if (m_giftMovementTime > 0) co_await FlyGiftBox(start, end);
    if (OnEnterAnimationFinished) OnEnterAnimationFinished();
}

// The box comes in on an arc and lands with its own weight.
engine::Routine GiftAwardController::FlyGiftBox(engine::Vec2 start, engine::Vec2 end) {
    m_giftboxAnimator->SetTrigger("intro");
    // Taps from before the flight don't hurry it. One during the flight does, and the flag stays
    // set for the pause that follows.
    m_wasTapped = false;
    for (float time = 0; time < m_giftMovementTime;) {
        co_await engine::NextFrame();
        // Held to the full time, so the last step evaluates the curve at exactly 1 however long
        // the frame was.
        time = std::min(time + FrameTime(), m_giftMovementTime);
        const float part = engine::Eased(m_giftAppearEasing, time / m_giftMovementTime);
        m_giftboxRoot->SetAnchoredPosition(
            engine::CubicBezier(start, start + m_curveOffset, end + m_curveOffset2, end, part));
    }
    m_giftboxRoot->SetAnchoredPosition(end);
    m_giftboxAnimator->SetTrigger("land");
}

// Counters that were made after the gift was credited know of it already; they are to learn of it when it lands.
void GiftAwardController::HideFromCounters() {
    PlayerInventory& inventory = m_playerProvider->Player().Inventory();
    engine::OrderedMap<std::string, int> gifts;
    // Summed per id first, as two entries of 10 coins must set the counter back by 20. Taken
    // singly, both would work out the same value, only 10 lower.
    for (const ItemInformation& reward : m_possibleRewards) gifts[reward.ItemID] += reward.Quantity;
    for (const auto& [id, amount] : gifts) {
        const auto shown = inventory.TryGetItemViewValue(id);
        const int before = std::max(0, inventory.TryGetItemQuantity(id).value_or(0) - amount);
        // With 120 coins in the inventory and 20 in the gift, a counter at 120 is put back to 100.
        // One that still shows 100 hasn't learned of the gift and is left alone.
        if (shown > before) inventory.OverrideItemInventoryViews(id, before);
    }
}

void GiftAwardController::PresentCounters() {
    UI::TopMenuView& menu = m_topMenu->GetTopMenu();
    for (const ItemInformation& reward : m_possibleRewards) {
        const UI::CurrencyView* view = menu.FindView(reward.ItemID);
        // Counters that are already visible aren't noted, so the end of the ceremony dismisses
        // only those brought up here.
        if (!view || view->IsVisible()) continue;
        m_presentedCounters.push_back(reward.ItemID);
        menu.PresentCurrencyView(reward.ItemID);
    }
}

// Everything springs out of the open box to its place in the row.
engine::Routine GiftAwardController::PresentRewards() {
    m_light->Present();
    const engine::Vec3 box = m_giftboxRoot->WorldPosition();
    std::vector<Flight> flights;
    for (const auto& slot : m_slots) {
        const engine::Vec3 place = slot->RewardRoot()->WorldPosition();
        const engine::Vec2 scale = slot->RewardRoot()->WorldScale();
        // The control point lies halfway across and beyond the target's height: from a box at y 0
        // to a place at y 10 it is at 17, which makes the reward rise steeply first. It starts at
        // a fifth of its size.
        const engine::Vec3 above{(box.x + place.x) / 2, place.y + (place.y - box.y) * 0.7f, place.z};
        flights.push_back({slot, box, KeptOnScreen(above), place, scale * 0.2f, scale});
    }
    // Empty, since nothing is counted on arrival in the row. Fly holds it by reference, and as a
    // local of this coroutine it outlives the flight.
    const std::function<void(std::size_t)> onLanded;
    co_await Fly(std::move(flights), m_presentTime, engine::Ease::EaseOutQuad, m_presentRewardsEasing, onLanded);
}

void GiftAwardController::Unlock() {
    // The size of the open list marks the first locked slot, so this loop has to run before the
    // lists are joined. With 2 open and 1 locked reward only slot 2 is unlocked, and afterwards
    // all 3 count as open and fly off together.
    for (std::size_t i = m_possibleRewards.size(); i < m_slots.size(); ++i) {
        m_slots[i]->Unlock();
        ShowSparks(*m_slots[i]);
    }
    m_possibleRewards.insert(m_possibleRewards.end(), m_adLockedRewards.begin(), m_adLockedRewards.end());
    m_adLockedRewards.clear();
    // The unlocked rewards may need counters that the first call had no reason to show.
    PresentCounters();
    m_audioDispatcher->Play(m_collectAudioTrigger);
    if (OnUnlocked) OnUnlocked();
}

GiftAwardController::Flight GiftAwardController::FlightTo(GiftAwardItemController& slot,
                                                          const std::string& itemId) const {
    const engine::Object& reward = *slot.RewardRoot();
    const engine::Vec3 start = reward.WorldPosition();
    const engine::Vec2 scale = reward.WorldScale();
    const RewardAnimationInfo* info = m_exitAnimations.Find(itemId);
    // Without a destination start, control and end are the same point, so the reward doesn't
    // travel.
    if (!info || (!info->target && !info->position)) return {&slot, start, start, start, scale, {}};
    // The target's place is read once, at the start; a target that moves during the flight isn't
    // followed.
    const engine::Vec3 end = info->target ? info->target->WorldPosition() : *info->position;
    const engine::Vec2 canvas = m_row->WorldScale();
    // Mirrors the curve by the side on which the target lies, so a positive x offset always bends
    // towards it.
    const float side = end.x > start.x ? 1.0f : -1.0f;
    const engine::Vec3 control{start.x + m_escapeCurveOffset.x * side * canvas.x,
                               start.y + m_escapeCurveOffset.y * canvas.y, start.z};
    const float height = reward.WorldBounds().height;
    // A reward 2 high that is to arrive 0.5 high is scaled by 0.25. Without a wanted height, or
    // with bounds of no height, it ends at half its size.
    const float shrinking = info->height && height > 0 ? *info->height / height : 0.5f;
    return {&slot, start, KeptOnScreen(control), end, scale, scale * shrinking, info->scalesQuantityLabel};
}

engine::Routine GiftAwardController::ItemsEscapeAnimation() {
    std::vector<Flight> flights;
    for (std::size_t i = 0; i < m_slots.size(); ++i) {
        if (i < m_possibleRewards.size()) flights.push_back(FlightTo(*m_slots[i], m_possibleRewards[i].ItemID));
        else m_slots[i]->RewardRoot()->SetActive(false);  // still locked
    }
    EscapeAnimationCallbacks.StartAnimation();
    std::function<void(std::size_t)> onLanded = [this](std::size_t index) {
        OnLanded(*m_slots[index], m_possibleRewards[index]);
        // Four rewards report 0.25, 0.5, 0.75 and 1 as they land.
        EscapeAnimationCallbacks.Update(static_cast<float>(index + 1) / static_cast<float>(m_possibleRewards.size()));
    };
    co_await Fly(std::move(flights), m_escapeTime, m_escapeRewardsEasing, engine::Ease::EaseInQuad, onLanded);
    // What the next gift brings is not to be seen yet.
    const bool isLast = !m_popupManager || !m_popupManager->IsPopupQueued();
    if (isLast) m_playerProvider->Player().Inventory().SyncAllViewsWithInventory();
    co_await engine::Seconds(0.4);  // the last sparks
}

void GiftAwardController::OnLanded(GiftAwardItemController& slot, const ItemInformation& reward) {
    // Raises only what the counters show; the reward itself was credited before the ceremony.
    m_playerProvider->Player().Inventory().AddItemToInventoryViews(reward.ItemID, reward.Quantity);
    m_audioDispatcher->Play(m_collectAudioTrigger);
    ShowSparks(slot);
    slot.RewardRoot()->SetActive(false);
}

void GiftAwardController::ShowSparks(const GiftAwardItemController& slot) {
    if (m_collectEffect) m_collectEffect.Instantiate(&GetObject()).SetWorldPosition(slot.RewardRoot()->WorldPosition());
}

void GiftAwardController::OnCeremonyComplete() {
    // The list is emptied as it is read, so each counter is dismissed once.
    for (const std::string& id : std::exchange(m_presentedCounters, {}))
        m_topMenu->GetTopMenu().DismissCurrencyView(id);
    GetObject().SetActive(false);
    GetObject().Destroy();
    CeremonyComplete.Raise();
}

// --- time

engine::Routine GiftAwardController::Fly(std::vector<Flight> flights, float seconds, engine::Ease moving,
                                         engine::Ease scaling, const std::function<void(std::size_t)>& onLanded) {
    // The tap that opened the box or claimed the rewards must not hurry the flight it started;
    // only a new one does.
    m_wasTapped = false;
    std::vector<bool> hasLanded(flights.size());
    // Without flights this ends at once, before waiting for a frame.
    for (float time = 0; !std::ranges::all_of(hasLanded, [](bool landed) { return landed; });) {
        co_await engine::NextFrame();
        time += FrameTime();
        for (std::size_t i = 0; i < flights.size(); ++i) {
            const Flight& flight = flights[i];
            // Each flight starts a little after the one before. With 0.07 between them and 0.5
            // seconds of flight, the third starts at 0.14 and lands at 0.64. The lower limit
            // avoids dividing by zero.
            const float part = (time - m_timeBetweenRewards * static_cast<float>(i)) / std::max(seconds, 0.001f);
            if (hasLanded[i] || part < 0) continue;
            engine::Object& reward = *flight.slot->RewardRoot();
            // The movement uses the capped value and so ends exactly at its target, while the
            // uncapped one tells below that the flight is over.
            const float done = std::min(part, 1.0f);
            const float way = engine::Eased(moving, done);
            reward.SetActive(true);
            // End is given twice, so that the curve has a single bend near the start and runs into
            // its target.
            reward.SetWorldPosition(engine::CubicBezier(flight.start, flight.control, flight.end, flight.end, way));
            const float growth = engine::Eased(scaling, done);
            reward.SetWorldScale(flight.startScale + (flight.endScale - flight.startScale) * growth);
            if (engine::Object* label = flight.slot->QuantityTransform(); label && flight.scalesQuantityLabel)
                label->SetScale(std::max(0.0f, 1 - 2 * done));
            if (part < 1) continue;
            hasLanded[i] = true;
            if (onLanded) onLanded(i);
        }
    }
}

// Hurrying makes time run faster instead of skipping steps: at a speed of 4 a pause of one second
// takes a quarter of a second.
float GiftAwardController::FrameTime() const { return engine::Time::Delta() * (m_wasTapped ? m_hurriedSpeed : 1); }

engine::Routine GiftAwardController::Pause(float seconds) {
    // Doesn't clear the flag, so a tap made during the flight before also shortens this pause.
    for (float time = 0; time < seconds; time += FrameTime()) co_await engine::NextFrame();
}

engine::Routine GiftAwardController::WaitForTap() {
    // Cleared first, or a tap that was meant to hurry the previous step would open the box or
    // claim the rewards unasked.
    m_wasTapped = false;
    const auto untilTapped = engine::Until([this] { return m_wasTapped; });
    co_await untilTapped;
}

void GiftAwardController::OnTapped() {
    // The advert has the screen, and its own end.
    if (!m_unlockButton->IsWatching()) m_wasTapped = true;
}

}  // namespace Velmora
