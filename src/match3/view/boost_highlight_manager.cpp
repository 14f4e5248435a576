/*
 * Lays a dark mask over the screen when the game reports a boost as ready, with holes for its
 * targets and the picked boost, and shows a hint beside it. A ClearBoostSignal takes both away.
 * While disabled, neither mask nor hint appears.
 */
#include "match3/view/boost_highlight_manager.h"

#include <algorithm>

#include "board/view/grid_object_position_provider.h"
#include "board/view/views/grid_view.h"
#include "match3/boosts/boost_signals.h"
#include "match3/view/boost_display.h"

namespace Velmora::MatchThree {

REGISTER_COMPONENT(BoostHighlightManager);

void BoostHighlightManager::OnStart() {
    if (m_tutorialBridge) m_tutorialBridge->BoostHighlight = this;
    m_game->OnBoostReadyEvent.Add(this,
                                  [this](const std::string& boostID, const std::vector<Grid::GridIndex>& targets) {
                                      HighlightBoostTargets(targets);
                                      ShowHint(boostID);
                                  });
    m_signalBus->Subscribe<ClearBoostSignal>(this, [this](const ClearBoostSignal&) { Clear(); });
}

void BoostHighlightManager::OnDestroyed() {
    // The game may already be gone at this point, so it is looked up and not taken for granted.
    if (auto* game = m_game.Find()) game->OnBoostReadyEvent.RemoveAll(this);
    m_signalBus->Unsubscribe<ClearBoostSignal>(this);
}

void BoostHighlightManager::HighlightBoostTargets(const std::vector<Grid::GridIndex>& targets) {
    const auto* board = dynamic_cast<const Grid::GridView*>(m_game->GridView());
    const engine::Camera* camera = engine::Camera::Main();
    if (!m_isEnabled || !board || !camera || targets.empty()) return;
    std::string query = "Indices=";
    for (const Grid::GridIndex index : targets) query += fmt::format("{},{}:", index.x, index.y);
    // Drops the last colon: the targets 3,4 and 3,5 give "Indices=3,4:3,5". Empty targets have
    // returned above, or this would eat the equals sign.
    query.pop_back();
    GridObjectPositionProvider cells(board->GetObject());
    cells.ParseQuery(query);
    std::vector<RectDefinition> cutOuts = cells.GetViewportRects(*camera);
    for (const BoostDisplay* boost : m_boosts->GetAll<BoostDisplay>()) {
        // Relies on the display having been set to Active before the targets arrive.
        if (!boost->IsPicked()) continue;
        const auto more = UIObjectPositionProvider(boost->GetObject()).GetViewportRects(*camera);
        cutOuts.insert(cutOuts.end(), more.begin(), more.end());
    }
    m_mask->Rebuild(cutOuts);
    m_mask->SetAlpha(k_alpha);
    m_mask->SetActive(true);
}

void BoostHighlightManager::ShowHint(const std::string& boostID) {
    const std::string* key = m_hints.Find(boostID);
    if (!m_isEnabled || !m_hint || !key) return;
    m_hint->Populate(*key);
    m_hint->GetObject().Parent()->SetActive(true);
}

void BoostHighlightManager::Clear() {
    // While disabled the mask is left as it is, but a hint that is still open is closed all the
    // same.
    if (m_isEnabled) m_mask->SetActive(false);
    if (m_hint) m_hint->GetObject().Parent()->SetActive(false);
}

}  // namespace Velmora::MatchThree
