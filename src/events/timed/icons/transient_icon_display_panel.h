#pragma once

#include <string>
#include <vector>

#include "events/timed/icons/transient_icon.h"

namespace Velmora {

class TransientIconManager;

// One side of the home scene's screen, with a few places for icons, one below the other. When an icon leaves, those
// behind it move up.
class TransientIconDisplayPanel : public UI::UIAnimatedGameComponent {
public:
    const std::string& GetIdentifier() const { return m_identifier; }
    bool HasSpace() const { return m_placedIcons.size() < m_iconPlacements.size(); }
    // Where the next icon goes; none when the panel is full.
    engine::Object* NextPlace() const { return HasSpace() ? m_iconPlacements[m_placedIcons.size()].Get() : nullptr; }
    void PlaceIcon(TransientIcon& icon);
    const std::vector<engine::Ref<TransientIcon>>& PlacedIcons() const { return m_placedIcons; }

protected:
    void OnStart() override;
    void OnDestroyed() override;

private:
    void RearrangeElems(TransientIcon& removed);

    std::string m_identifier;
    std::vector<engine::Ref<engine::Object>> m_iconPlacements;  // the first to fill comes first
    std::vector<engine::Ref<TransientIcon>> m_placedIcons;      // in the places of the same numbers
    engine::Inject<TransientIconManager> m_manager;
    DESCRIBE(TransientIconDisplayPanel, (UI::UIAnimatedGameComponent), m_identifier, m_iconPlacements)
};

}  // namespace Velmora
