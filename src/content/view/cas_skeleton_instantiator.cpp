/*
 * Instantiates a template from the content system as a child object and sets up the character in
 * it. OnCreated and LoadCharacter both lead to CreateCharacter, which keeps the new child in
 * m_childObject; the other methods work on that child. Skin and animation are read only while a
 * character is being made, so they have to be set before.
 */
#include "content/view/cas_skeleton_instantiator.h"

#include "core/utils/log_utils.h"
#include "engine/scene/drawable.h"
#include "engine/scene/template.h"

namespace Velmora::Content {

REGISTER_COMPONENT(CASSkeletonInstantiatorMono);

void CASSkeletonInstantiatorMono::OnCreated() {
    if (m_loadOnAwake) CreateCharacter();
}

void CASSkeletonInstantiatorMono::LoadCharacter() {
    // This check is what keeps a second child from being made.
    if (!m_childObject) CreateCharacter();
}

engine::Character* CASSkeletonInstantiatorMono::CreateCharacter() {
    // Made on first use and kept as a member, so that later characters load through the same key.
    if (!m_cask) m_cask = std::make_unique<CASK>(*m_contentAbstractionSystem);
    const auto found = m_cask->LoadAsset<const engine::Template>(m_templatePath);
    if (!found) {
        LogUtils::ErrorLog(fmt::format("Can't load '{}' from CAS", m_templatePath));
        return nullptr;
    }
    engine::Object& object = found->Instantiate(&GetObject());
    m_childObject = &object;
    object.SetScale(1);
    object.SetLocalPosition({});
    auto* group = object.Get<engine::SortingGroup>();
    if (!group) group = &object.Add<engine::SortingGroup>();
    group->SetLayer(m_sortingLayerName);
    group->SetOrder(m_sortOrder);

    auto* character = GetCharacter();
    // The template may hold no character. The child stays nevertheless, and HasCharacter is true
    // for it.
    if (!character) return nullptr;
    if (!m_initialSkin.empty()) character->SetSkin(m_initialSkin);
    character->ToSetupPose();
    if (!m_initialAnimation.empty()) character->Play(0, m_initialAnimation, true);
    return character;
}

engine::Character* CASSkeletonInstantiatorMono::GetCharacter() const {
    return m_childObject ? m_childObject->GetInChildren<engine::Character>(true) : nullptr;
}

void CASSkeletonInstantiatorMono::AdjustPositionAndScale(float offsetX, float offsetY, float scale) {
    if (!m_childObject) return;
    // Builds on the current values: two calls with a scale of 0.5 leave 0.25, and their offsets
    // add up. CreateCharacter begins at scale 1 and position zero.
    m_childObject->SetScale(m_childObject->Scale() * scale);
    m_childObject->SetLocalPosition(m_childObject->LocalPosition() + engine::Vec3{offsetX, offsetY, 0});
}

}  // namespace Velmora::Content
