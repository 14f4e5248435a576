/*
 * Places the won boosts on the board, then lets a gift popup send each reward to its target. Play
 * first waits for the board to choose pieces, turns them into positions and matches these to the
 * rewards. Show runs the popup, and OnArrived adds the moves and reveals the boosts, even when no
 * popup could be made.
 */
#include "match3/flow/ad_reward_ceremony_controller.h"

#include "board/view/views/grid_view.h"
#include "economy/ui/gifts/gift_award_controller.h"

namespace Velmora::MatchThree {

namespace {

constexpr float k_arrivalHeight = 70;

bool IsForCounter(const ItemInformation& reward) { return reward.ItemID == ItemBankTypes::k_rewardableExtraMove; }

}  // namespace

// The rewards come by value because the routine goes on after the call has returned.
engine::Routine AdRewardCeremonyController::Play(std::vector<ItemInformation> rewards, engine::Vec2 moveCounter) {
    std::vector<std::string> boosts;
    for (const ItemInformation& reward : rewards) {
        // One entry for each piece wanted: A x2, extra moves x3 and B x1 become A, A, B. A
        // negative quantity adds nothing.
        if (!IsForCounter(reward))
            boosts.insert(boosts.end(), static_cast<std::size_t>(std::max(reward.Quantity, 0)), reward.ItemID);
    }
    std::vector<engine::Vec2> places;
    if (!boosts.empty()) {
        co_await engine::UntilDone([&](auto done) {
            m_game.PlacePreGameBoosts(boosts, [this, &places, done](const std::vector<NumericID>& pieces) {
                // Filled before done() is called, since the code that waits for it reads the
                // places.
                places = PlacesOf(pieces);
                done();
            });
        });
    }
    std::vector<engine::Vec2> targets;
    auto place = places.begin();
    for (const ItemInformation& reward : rewards) {
        // Places are handed out in the order of the boosts. In the example A flies to the first
        // place and skips two, the moves go to the counter, and B gets the third. When the places
        // run out, the counter is the target.
        const bool hasPlace = !IsForCounter(reward) && place != places.end();
        targets.push_back(hasPlace ? *place : moveCounter);
        if (hasPlace) place += std::min<std::ptrdiff_t>(reward.Quantity, places.end() - place);
    }
    co_await Show(rewards, targets);
}

engine::Routine AdRewardCeremonyController::Show(std::vector<ItemInformation> rewards,
                                                 std::vector<engine::Vec2> targets) {
    GiftAwardController* gift = GiftAwardController::Create(GiftAwardPopupType::Coins);
    if (!gift) {
        OnArrived(rewards);
        co_return;
    }
    gift->Setup(rewards);
    gift->SetRewardText("T[POSTER_BONUS]");
    for (std::size_t i = 0; i < rewards.size(); ++i) {
        gift->SetEscapeAnimationInfo(
            rewards[i].ItemID, {.position = engine::Vec3{targets[i].x, targets[i].y, 0}, .height = k_arrivalHeight});
    }
    // Also when the ceremony breaks off.
    bool haveArrived = false;
    const auto arrive = [&] {
        // Called near the end of the escape and again after the ceremony; the exchange lets only
        // the first call through, so moves aren't added twice.
        if (!std::exchange(haveArrived, true)) OnArrived(rewards);
    };
    gift->EscapeAnimationCallbacks.AddCallback(0.99f, arrive);
    co_await engine::UntilDone([gift](auto done) {
        gift->CeremonyComplete.Add(gift, done);
        gift->RunCeremony();
    });
    arrive();
}

std::vector<engine::Vec2> AdRewardCeremonyController::PlacesOf(const std::vector<NumericID>& pieces) const {
    std::vector<engine::Vec2> places;
    const auto* board = dynamic_cast<const Grid::GridView*>(m_game.GridView());
    for (const NumericID piece : pieces) {
        const Grid::GridEntityView* view = board ? board->GetGridEntityView(piece) : nullptr;
        // Pieces without a view are left out, so there may be fewer places than pieces.
        if (view) places.push_back(view->GetObject().WorldPosition().XY());
    }
    return places;
}

void AdRewardCeremonyController::OnArrived(const std::vector<ItemInformation>& rewards) {
    for (const ItemInformation& reward : rewards) {
        if (IsForCounter(reward)) m_game.AddMoves(reward.Quantity);
    }
    m_game.ShowPlacedBoosts();
}

}  // namespace Velmora::MatchThree
