#include "engine/scene/scene.h"
#include "hidden_object/ui/mastery_panel.h"

namespace Velmora::HiddenObject {

// Lets the mastery panel beside it fill up, with made-up scores, for those who work on its looks.
class MasteryIndicatorTestSceneController : public engine::Component {
protected:
    void OnStart() override {
        auto* panel = Get<MasteryPanel>();
        panel->Setup(MasteryScoreModel({1000, 2000, 3000, 4000, 5000}));
        panel->UpdateHighlight();
        panel->IncreaseScore(nullptr, 6000, 10);
    }
    DESCRIBE(MasteryIndicatorTestSceneController, (engine::Component))
};
REGISTER_COMPONENT(MasteryIndicatorTestSceneController);

}  // namespace Velmora::HiddenObject
