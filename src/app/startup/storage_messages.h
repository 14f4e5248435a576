#pragma once

#include "core/persistence/files/storage_messages.h"
#include "core/popups/abstract_popup_controller.h"
#include "engine/base/container.h"

namespace Velmora {

class GenericPopup;
class PopupManager;

// Speaks with the player about their files: asks when one can't be used at the start, tries again to store what the
// disk did not take, and says so when that goes on.
class StorageMessages : public IStorageMessages, public engine::IUpdatable {
public:
    engine::Task<Answer> Ask(File file, engine::FileState state) override;
    engine::Task<> Tell(std::string title, std::string text) override;
    // These of the game's own files are damaged. Never ends when nothing can be played without them.
    engine::Task<> TellThatTheGameIsDamaged(std::string files, bool canGoOn);
    void Update() override;

private:
    static constexpr float k_secondsBetweenTries = 5;

    // None while the scene shows no popups.
    static PopupManager* Popups();
    static bool IsBannerShown();
    // Ends when the player has pressed its button.
    static engine::Task<> Show(std::function<void(GenericPopup&)> fill);
    void TellThatNothingIsStored();

    float m_wait = k_secondsBetweenTries;
    engine::Task<bool> m_storing;
    bool m_hasTold = false;
    engine::Ref<AbstractPopupController> m_notice;
};

// For a second start on the same folder, which has no window yet.
void TellThatTheGameIsRunning(bool isOffscreen);

}  // namespace Velmora
