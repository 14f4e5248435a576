/*
 * Gives an item that joins a mark the first free slot and works out its offset from the widths in
 * the slots up to its own. AddItem drives this: it puts the item under the mark, stores it,
 * spreads the slots and switches the item to inactive. The other methods find slots by id or by
 * object, and a slot whose object is gone counts as empty for all of them.
 */
#include "story/dialogue/stage/scene_mark.h"

#include <algorithm>
#include <cmath>

#include "core/animation/coroutine_utils.h"
#include "core/utils/log_utils.h"
#include "engine/scene/screen.h"

namespace Velmora::DialogueSystem {

REGISTER_COMPONENT(SceneMark);

void SceneMark::AddItem(engine::Object& item, const std::string& id, engine::Animator* animator,
                        bool initialisationTime) {
    const std::string sceneID = id.empty() ? item.Name() : id;
    // Read before the parent changes, because a local position is relative to the parent. Only the
    // height survives, scaled: 100 at a scale of 0.5 becomes 50.
    const float height = item.LocalPosition().y;
    item.SetParent(&GetObject());
    int newPos = -1;
    if (!TryAddActorToPositionsArray({sceneID, &item, animator}, newPos))
        LogUtils::ErrorLog("Cannot Add " + sceneID + " to SceneMark");
    item.SetLocalPosition({0, height * item.Scale().y, 0});
    // On a full mark the item still hangs under it, at its centre, but has no slot: it isn't
    // spread and can't be found by id.
    if (newPos < 0) return;
    SpreadItems(newPos, initialisationTime);
    SetItemInactive(sceneID);
}

// The first stands on the mark; each further one moves on by half its width, a little closer the more there are.
void SceneMark::SpreadItems(int newPos, bool initialisationTime) {
    const float direction = Orientation == QueueOrientation::Left ? -1.0f : 1.0f;
    const float screenFactor = engine::Screen::Aspect() / TargetAspectRatio;
    // Two items give 0.85 to the power of 0, which is 1; three give 0.85.
    const auto closeness = static_cast<float>(std::pow(k_distanceMultiplyerPerActor, PositionedActorCount() - 2));
    const float depth = SortingMode == QueueSortingMode::FirstToFront ? k_zSortingDistance : -k_zSortingDistance;
    float sum = 0;
    // Slot 0 is left out because AddItem has already put its item on the mark itself.
    for (int i = 1; i < k_maxPositions; ++i) {
        engine::Object* placed = m_actorPositions[i].Item;
        if (!placed) continue;
        const auto* item = placed->GetInChildren<IDialogueItem>(true);
        // The sum runs on from slot to slot. With widths of 420, orientation Left and a screen of
        // the target ratio, the second of two comes to -210, and three placed at the beginning
        // stand at 0, -178.5 and -357. A 4:3 screen shrinks these by 0.75.
        sum += direction * screenFactor * (item ? item->GetBoundsSize().x : 0) * 0.5f * closeness;
        const engine::Vec3 now = placed->LocalPosition();
        if (i == newPos || initialisationTime) {
            const float x = std::abs(sum) > k_closeEnough ? sum : 0;
            placed->SetLocalPosition({x, now.y, sum * depth});
        } else if (std::abs(sum) > k_closeEnough) {
            StartRoutine(CoroutineUtils::MoveTo(placed, {now.x + sum, now.y, now.z}, k_slideTime));
        }
    }
}

bool SceneMark::TryAddActorToPositionsArray(SceneItem item, int& newPos) {
    for (int i = 0; i < k_maxPositions; ++i) {
        // One that was destroyed without a word has left its place too.
        if (m_actorPositions[i].Item) continue;
        m_actorPositions[i] = std::move(item);
        newPos = i;
        return true;
    }
    return false;
}

bool SceneMark::TryRemoveActorFromPositionsArray(const engine::Object& item) {
    for (SceneItem& placed : m_actorPositions) {
        if (placed.Item.Get() != &item) continue;
        // Empties the slot without moving the others up, so their scene positions stay the same
        // and the next item added can fill the gap.
        placed = {};
        return true;
    }
    return false;
}

int SceneMark::PositionedActorCount() const {
    return static_cast<int>(
        std::ranges::count_if(m_actorPositions, [](const SceneItem& item) { return item.Item.Get() != nullptr; }));
}

int SceneMark::FindActor(const std::string& id) const {
    for (int i = 0; i < k_maxPositions; ++i) {
        if (m_actorPositions[i].Item && m_actorPositions[i].SceneID == id) return i;
    }
    return -1;
}

SceneMark::SceneItem* SceneMark::FindOrComplain(const std::string& id) {
    const int index = FindActor(id);
    if (index >= 0) return &m_actorPositions[index];
    LogUtils::ErrorLog("Could not find an active item on scene mark with Id: " + id);
    return nullptr;
}

int SceneMark::GetScenePosition(const std::string& id) const {
    const int index = FindActor(id);
    if (index < 0) LogUtils::ErrorLog("Could not find an active item on scene mark with Id: " + id);
    // An unknown id is logged and gets 0, the same answer as for the first item.
    return std::max(index, 0);
}

void SceneMark::SetItemActive(const std::string& id) {
    SceneItem* item = FindOrComplain(id);
    if (!item || item->Active) return;
    if (item->ItemAnimator) item->ItemAnimator->SetBool(k_activeString, true);
    item->Active = true;
}

void SceneMark::SetItemInactive(const std::string& id) {
    SceneItem* item = FindOrComplain(id);
    if (!item) return;
    // There is no shortcut here for an item that is already inactive: a new one starts with Active
    // false, yet its animator must still be told. Animators without the parameter are passed over.
    if (item->ItemAnimator && item->ItemAnimator->HasParameter(k_activeString))
        item->ItemAnimator->SetBool(k_activeString, false);
    item->Active = false;
}

}  // namespace Velmora::DialogueSystem
