/*
 * Fills one row of the board with place, medal, name, score and prizes.
 */
#include "events/league/leader_board_entry_view.h"

#include "ui/items/item_information_view.h"
#include "ui/text/localisation_utils.h"

namespace Velmora {

REGISTER_COMPONENT(LeaderBoardEntryView);

void LeaderBoardEntryView::Init(const LeaderBoardRow& row) {
    // Places count from 1, sprites from 0. A position of 0 turns into a huge index and so gets no
    // medal.
    const auto rank = static_cast<std::size_t>(row.Position - 1);
    const bool hasMedal = rank < m_rankSprites.size();
    m_rankImage->GetObject().SetActive(hasMedal);
    if (hasMedal) m_rankImage->SetSprite(m_rankSprites[rank]);
    m_positionText->SetText(LocalisationUtils::GetLocalisedDouble(row.Position));
    m_nameText->SetText(row.Name);
    m_scoreText->SetText(LocalisationUtils::GetLocalisedDouble(row.Score));
    // Views are only added here, so Init is for a freshly made row.
    for (const ItemInformation& prize : row.Prizes) {
        if (auto* view = UI::ItemInformationView::Create(UI::ItemInformationView::ViewType::OnCream, m_prizes))
            view->Setup(prize);
    }
}

}  // namespace Velmora
