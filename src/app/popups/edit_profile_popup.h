#pragma once

#include <map>
#include <string>

#include "core/persistence/serialization/game_data_model_provider.h"
#include "core/popups/abstract_popup_controller.h"
#include "ui/text/localised_text.h"
#include "ui/text/text_input_popup.h"

namespace Velmora {

class TaskManager;

// The names of the player, his cat and his dog, who joins them when the story has introduced him. New ones count when
// they are saved.
class EditProfilePopup : public AbstractPopupController {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/SettingsPopUps/EditProfilePopUp";

    void OnPlayerPressed() { EditName(NameProperty::Player); }
    void OnCatPressed() { EditName(NameProperty::Cat); }
    void OnDogPressed() { EditName(NameProperty::Dog); }
    void OnSaveAndClosePressed();

protected:
    void OnAwake() override;

private:
    void EditName(NameProperty name);
    void ShowNames();
    std::string NameOf(NameProperty name) const;

    std::string m_dogIntroducedTaskName;
    engine::Ref<engine::Object> m_dogRow;
    engine::Ref<UI::LocalisedText> m_playerName, m_catName, m_dogName;
    std::map<NameProperty, std::string> m_newNames;
    engine::Inject<GameDataModelProvider> m_models;
    engine::Inject<TaskManager> m_tasks;
    DESCRIBE(EditProfilePopup, (AbstractPopupController), m_dogIntroducedTaskName, m_dogRow, m_playerName, m_catName,
             m_dogName, OnPlayerPressed, OnCatPressed, OnDogPressed, OnSaveAndClosePressed)
};

}  // namespace Velmora
