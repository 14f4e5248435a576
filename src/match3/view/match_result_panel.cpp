#include "match3/view/match_result_panel.h"

namespace Velmora::MatchThree {

REGISTER_COMPONENT(MatchResultPanel);

void MatchResultPanel::Show(Face face) {
    if (m_won) m_won->SetActive(face == Face::Won);
    if (m_lost) m_lost->SetActive(face == Face::Lost);
    if (m_leave) m_leave->SetActive(face == Face::Leave);
    GetObject().SetActive(true);
}

}  // namespace Velmora::MatchThree
