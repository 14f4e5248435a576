#pragma once

#include <string>
#include <vector>

#include "economy/inventory/item_information.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"

namespace Velmora {

// What a row of the board says.
struct LeaderBoardRow {
    int Position = 0;  // the first place is 1
    std::string Name;
    int Score = 0;
    bool IsCurrentPlayer = false;
    std::vector<ItemInformation> Prizes;
};

// A row of the league's board: the place, with a medal for the first ones, the name, what the place wins, and the
// trophies.
class LeaderBoardEntryView : public engine::Component {
public:
    void Init(const LeaderBoardRow& row);

private:
    engine::Ref<engine::Image> m_rankImage;
    std::vector<engine::SpriteRef> m_rankSprites;  // for the first places
    engine::Ref<engine::Label> m_positionText;
    engine::Ref<engine::Label> m_nameText;
    engine::Ref<engine::Label> m_scoreText;
    engine::Ref<engine::Object> m_prizes;
    DESCRIBE(LeaderBoardEntryView, (engine::Component), m_rankImage, m_rankSprites, m_positionText, m_nameText,
             m_scoreText, m_prizes)
};

}  // namespace Velmora
