#pragma once

#include <memory>
#include <string>

#include "content/cask.h"
#include "engine/animation/character.h"
#include "engine/scene/object.h"

namespace Velmora::Content {

// Puts a character on the screen whose template comes from the game's content: at its object's place, dressed and
// moving. The template is given back with the object.
class CASSkeletonInstantiatorMono : public engine::Component {
public:
    void SetTemplatePath(std::string path) { m_templatePath = std::move(path); }
    bool LoadOnAwake() const { return m_loadOnAwake; }
    // For the next character that is made.
    void SetSkin(std::string name) { m_initialSkin = std::move(name); }
    void SetAnimation(std::string name) { m_initialAnimation = std::move(name); }

    // Makes the character unless there is one.
    void LoadCharacter();
    // None, with an error in the log, when the template can't be had.
    engine::Character* CreateCharacter();
    engine::Character* GetCharacter() const;
    // Also one that is only a picture.
    bool HasCharacter() const { return m_childObject != nullptr; }
    void AdjustPositionAndScale(float offsetX, float offsetY, float scale);

protected:
    void OnCreated() override;

private:
    std::string m_templatePath;  // in the game's content
    std::string m_initialSkin;
    std::string m_initialAnimation;
    std::string m_sortingLayerName;  // empty: that of the surroundings
    int m_sortOrder = 0;
    bool m_loadOnAwake = true;

    engine::Inject<ContentAbstractionSystem> m_contentAbstractionSystem;
    std::unique_ptr<CASK> m_cask;
    engine::Ref<engine::Object> m_childObject;
    DESCRIBE(CASSkeletonInstantiatorMono, (engine::Component), m_templatePath, m_initialSkin, m_initialAnimation,
             m_sortingLayerName, m_sortOrder, m_loadOnAwake, LoadCharacter)
};

}  // namespace Velmora::Content
