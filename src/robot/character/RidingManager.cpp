#include "robot/character/RidingManager.h"
#include "ai/CharacterTracker.h"
#include "core/input/InputManager.h"
#include "engine/animation/Animator.h"
#include "engine/ui/FollowWorldPosition.h"
#include "flow/GameModeManager.h"
#include "robot/character/FirstPersonMover.h"
#include "robot/model/CharacterModel.h"
#include "ui/GameUIRoot.h"

namespace tarnwick
{

namespace
{
FirstPersonMover* mountFor(const FirstPersonMover* player)
{
    if (!player || !player->IsAttachedAndAlive() || player->IsRidingOtherCharacter() ||
        InputManager::Instance()->IsCursorEnabled())
        return nullptr;
    return CharacterTracker::Instance()->GetClosestRidableCharacterThatCanBeMounted(*player);
}
} // namespace

void RidingManager::Describe(TypeOf<RidingManager>& type)
{
    type.Field("PressEHintTemplatePool", &RidingManager::PressEHintTemplatePool);
}

void RidingManager::OnFrame()
{
    const GameUIRoot* panels = GameUIRoot::Instance();
    if (!panels || !panels->InstantiatedUIObject || !GameModeManager::AllowsMountingRidableRobots())
        return;
    const FirstPersonMover* mount = mountFor(CharacterTracker::Instance()->GetPlayerRobot());
    if (_pressEHint && !mount)
        PressEHintTemplatePool.DestroyObject(*std::exchange(_pressEHint, nullptr));
    else if (!_pressEHint && mount && mount->HasCharacterModel() && mount->GetCharacterModel()->RiderContainer)
    {
        _pressEHint = PressEHintTemplatePool.InstantiateNewObject();
        _pressEHint->SetParent(panels->InstantiatedUIObject, Keep::LocalPose);
        _pressEHint->Find<FollowWorldTransform>()->TargetTransform = mount->GetCharacterModel()->RiderContainer;
        _pressEHint->Find<Animator>()->Play("Show");
    }
}

} // namespace tarnwick
