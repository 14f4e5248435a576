/*
 * Asks for one icon of each listed kind and steps them through three made-up states. The requests
 * go through the real manager, with the kind's name serving as the id too. States are written a
 * frame after the requests, since an icon can't be found before a panel has taken it.
 */
#include "events/timed/test_scene/transient_icons_test_scene.h"

#include "content/content_bindings.h"
#include "engine/scene/scene.h"
#include "events/timed/icons/vault_transient_icon.h"

namespace Velmora {

using namespace std::chrono_literals;

REGISTER_COMPONENT(TransientIconsTestScene);

namespace {

// The order counts: RemoveFirst treats the first three as one side and the last three as the
// other.
constexpr TriggerableType k_kinds[]{TriggerableType::SeasonPass,        TriggerableType::LeagueOfMastery,
                                    TriggerableType::TokenAndShopEvent, TriggerableType::Vault,
                                    TriggerableType::SpecialOffer,      TriggerableType::DailyReward};

std::string IdOf(TriggerableType kind) { return std::string(engine::EnumName(kind)); }

void BindTransientIconsTest(engine::Container& container) { container.Single<TransientIconManager>(); }
REGISTER_INSTALLER(TransientIconsTest, BindTransientIconsTest);

}  // namespace

void TransientIconsTestScene::OnStart() {
    // The usual start does this on its way here.
    Content::MountShippedPacks(GetObject().GetScene().GetContainer());
    AddAll();
}

void TransientIconsTestScene::AddAll() {
    for (const TriggerableType kind : k_kinds) m_icons->RequestAddIcon(kind, IdOf(kind));
    // The scene is passed as a parameter because a coroutine keeps its parameters but not its
    // lambda's captures, and the lambda itself is gone before the next frame.
    StartRoutine([](TransientIconsTestScene& self) -> engine::Routine {
        co_await engine::NextFrame();  // the panels have come to life
        self.ShowState();
    }(*this));
}

void TransientIconsTestScene::RemoveFirst() {
    for (const auto kinds : {std::span(k_kinds).first(3), std::span(k_kinds).last(3)}) {
        const auto first = std::ranges::find_if(
            kinds, [this](TriggerableType kind) { return m_icons->FindIcon(IdOf(kind)) != nullptr; });
        // A closing icon is no longer found, so a quick second call takes the next one on that
        // side.
        if (first != kinds.end()) m_icons->RequestRemoveIcon(IdOf(*first));
    }
}

void TransientIconsTestScene::ShowNextState() {
    m_state = (m_state + 1) % 3;
    ShowState();
}

void TransientIconsTestScene::ShowState() {
    const DateTime now = m_timeService->UtcNow();
    for (const TriggerableType kind : k_kinds) {
        TransientIcon* icon = m_icons->FindIcon(IdOf(kind));
        if (!icon || kind == TriggerableType::DailyReward) continue;
        icon->ShowCallToAction(m_state == 1);
        // Setup sets the badge anew from the coins, after the call above: 240 is below 500 and has
        // none, while 830 and 1000 have one, and 1000 also reads as full.
        if (auto* vault = icon->Get<VaultTransientIcon>()) {
            const int coins[]{240, 830, 1000};
            vault->Setup({.CurrentCoins = coins[m_state],
                          .MinCoins = 500,
                          .MaxCoins = 1000,
                          .EndTime = now + 5h,
                          .TimeLeftBeforeWarning = m_state == 1 ? std::optional<TimeSpan>(24h) : std::nullopt});
        } else if (m_state == 1) {
            icon->ShowTimeUntil(now + 76h);
        } else if (kind == TriggerableType::SpecialOffer) {
            // In state 2 the end is now, which brings up the timer's finished text.
            icon->ShowTimeUntil(now + (m_state == 0 ? 125min : 0min));
        } else {
            icon->ShowText(m_state == 0 ? "L[COMING_SOON]" : "L[ENDED]");
        }
    }
}

void TransientIconsTestScene::ShowIncreases() {
    const TriggerableType season = TriggerableType::SeasonPass;
    if (TransientIcon* icon = m_icons->FindIcon(IdOf(season)))
        icon->PlayIncrease(engine::PictureLibrary::Find("icons/kite"), 12);
    TransientIcon* icon = m_icons->FindIcon(IdOf(TriggerableType::Vault));
    if (auto* vault = icon ? icon->Get<VaultTransientIcon>() : nullptr) {
        // In state 1 the number drops from 830 to 710 and then counts back up to 830.
        vault->QueueCoins(120);
        vault->CountQueuedCoins();
    }
}

}  // namespace Velmora
