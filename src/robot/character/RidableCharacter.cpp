#include "robot/character/RidableCharacter.h"
#include "ai/AIManager.h"
#include "ai/EnemyFactory.h"
#include "core/foundation/GlobalEventManager.h"
#include "flow/GameModeManager.h"
#include "robot/character/FirstPersonMover.h"

namespace tarnwick
{

void RidableCharacter::Describe(TypeOf<RidableCharacter>& type)
{
    type.Field("MaxDistanceToMount", &RidableCharacter::MaxDistanceToMount);
}

void RidableCharacter::OnCreated() { _character = Find<FirstPersonMover>(); }

bool RidableCharacter::CanBeMountedBy(const FirstPersonMover& rider) const
{
    if (!_character || !_character->IsAttachedAndAlive() || _character->HasCharacterRiding() ||
        !rider.IsAttachedAndAlive() || rider.HasFallenDown())
        return false;
    const bool isTamed = _character->IsOnFloorFromKick() && rider.HasUpgrade(UpgradeType::RaptorTamer);
    return (isTamed || _character->IsOnSameTeam(rider)) && Distance(Position(), rider.Position()) <= MaxDistanceToMount;
}

FirstPersonMover* RidableCharacter::SpawnRider(int riderEnemyType, bool isAlliedWithPlayer)
{
    const auto riderType = static_cast<EnemyType>(riderEnemyType);
    if (riderType == _previousRiderType)
        return nullptr;
    _previousRiderType = riderType;
    _character->DestroyRidingCharacter();
    if (GameModeManager::IsInLevelEditor())
        DispatchEvent(GlobalEvents::LevelEditorEnemySpawned);
    Object* spawned =
        riderType == EnemyType::None ? nullptr : EnemyFactory::Instance()->SpawnEnemy(riderType, Position(), {});
    FirstPersonMover* rider = spawned ? spawned->Find<FirstPersonMover>() : Found<FirstPersonMover>();
    if (!rider)
        return nullptr;
    AIManager::Instance()->OnEnemySpawnedWhileCombatActive(*spawned);
    rider->IsPlayerTeam = isAlliedWithPlayer;
    rider->StartRiding(*this);
    return rider;
}

} // namespace tarnwick
