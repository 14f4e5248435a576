#pragma once

#include "backend/models/social_models.h"
#include "ui/popups/generic_popup.h"

namespace Velmora {

// Tells the player how signing in at a network has ended, beside a sign of that network.
class SignInNewsPopup : public GenericPopup {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/Popups/SignInNewsPopup";

    void Populate(SocialNetwork network, const std::string& title, const std::string& text);

    static const char* SuccessTextFor(SocialNetwork network);
    static const char* ThanksTextFor(SocialNetwork network);

private:
    engine::Ref<engine::Object> m_facebookRoot, m_appleRoot;
    DESCRIBE(SignInNewsPopup, (GenericPopup), m_facebookRoot, m_appleRoot)
};

}  // namespace Velmora
