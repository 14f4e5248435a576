#pragma once

#include "content/asset_resolution.h"
#include "core/popups/abstract_popup_controller.h"
#include "engine/scene/template.h"
#include "engine/ui/image.h"
#include "engine/ui/progress_bar.h"
#include "ui/text/localised_text.h"

namespace Velmora {

class StoryProgressionManager;
class TaskManager;

// One task in the list: what there is to do, and what it costs. A bought one only waits to be played.
class PlainTaskListEntry : public engine::Component {
public:
    engine::Event<> OnChosen;

    // Without a price it is bought already.
    void Setup(const std::string& title, const engine::SpriteRef& picture, std::optional<int> price);
    void Choose() { OnChosen.Raise(); }

private:
    engine::Ref<UI::LocalisedText> m_title;
    engine::Ref<engine::Image> m_picture;
    engine::Ref<engine::Object> m_priceTag;
    engine::Ref<UI::LocalisedText> m_price;
    engine::Ref<UI::LocalisedText> m_buttonText;
    DESCRIBE(PlainTaskListEntry, (engine::Component), m_title, m_picture, m_priceTag, m_price, m_buttonText, Choose)
};

// What can be done at home for stars: a plain list, until the hub has its cards and ceremonies.
class PlainTaskListPopup : public AbstractPopupController {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/WorldBuilder/PlainTaskListPopup";

    // The player wants this task. The list stays open until somebody closes it.
    engine::Event<const std::string&> OnTaskChosen;

protected:
    void OnAwake() override;

private:
    void ShowChapter();
    void AddEntry(const std::string& taskID);

    engine::Ref<UI::LocalisedText> m_titleText;
    engine::Ref<engine::ProgressBar> m_progress;
    engine::Ref<engine::Object> m_list;
    engine::TemplateLink m_entry;
    engine::Ref<engine::Object> m_nothingToDo;
    engine::Inject<StoryProgressionManager> m_story;
    engine::Inject<TaskManager> m_tasks;
    engine::Inject<Content::ResolvedAssetProvider> m_assets;
    DESCRIBE(PlainTaskListPopup, (AbstractPopupController), m_titleText, m_progress, m_list, m_entry, m_nothingToDo)
};

}  // namespace Velmora
