#include "match/MultiplayerSpawnPointInstantiator.h"
#include "ai/CharacterTracker.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/session/Session.h"
#include "flow/GameModeManager.h"
#include "flow/LevelManager.h"
#include "flow/LevelSpecificWorldRoot.h"
#include "level/sections/SectionMember.h"
#include "match/MultiplayerSpawnPoint.h"
#include "net/schema/EntityTemplateTable.h"
#include "robot/character/FirstPersonMover.h"

namespace tarnwick
{

void MultiplayerSpawnPointInstantiator::Describe(TypeOf<MultiplayerSpawnPointInstantiator>& type)
{
    using T = MultiplayerSpawnPointInstantiator;
    type.Field("TeamIndex", &T::TeamIndex).IncludeInLevelEditor({.MinValue = -1, .MaxValue = 14});
    type.Field("PlaceHolderModel", &T::PlaceHolderModel);
    type.Field("SpawnLocation", &T::SpawnLocation);
    type.Method("SpawnAndMoveClosestEnemyCharacter", &T::SpawnAndMoveClosestEnemyCharacter).ClipsMayCall();
    type.Method("SpawnClosestEnemyCharacter", &T::SpawnClosestEnemyCharacter).ClipsMayCall();
}

void MultiplayerSpawnPointInstantiator::OnStarted()
{
    if (GameModeManager::IsInLevelEditorOrTakingScreenshots())
        return;
    // A waiting room is only moved to its place when the level has loaded.
    if (TheSession().IsServer() && LevelManager::Instance()->IsSpawningCurrentLevel())
        GlobalEventManager::Instance()->AddEventListenerOnce(GlobalEvents::LevelSpawned, this,
                                                             &MultiplayerSpawnPointInstantiator::createStation);
    else if (TheSession().IsServer())
        createStation();
    if (PlaceHolderModel)
        PlaceHolderModel->Destroy();
}

void MultiplayerSpawnPointInstantiator::createStation()
{
    Entity& station = TheSession().Instantiate(EntityTemplateTable::MultiplayerSpawnPoint,
                                               Placement(Position(), Rotation(), LevelSpecificWorldRoot::Root()));
    _spawnPoint = station.Find<MultiplayerSpawnPoint>();
    _spawnPoint->State()->TeamIndex = TeamIndex;
    if (const SectionMember* member = Find<SectionMember>())
    {
        _spawnPoint->State()->SectionID = member->Sections;
        member->CopyTo(_spawnPoint->Self());
    }
}

FirstPersonMover* MultiplayerSpawnPointInstantiator::closestEnemy() const
{
    if (!_spawnPoint || !_spawnPoint->Self().IsActive())
        return nullptr;
    return dynamic_cast<FirstPersonMover*>(CharacterTracker::Instance()->GetClosestLivingEnemyCharacter(Position()));
}

void MultiplayerSpawnPointInstantiator::build(FirstPersonMover& robot)
{
    if (robot.HasCharacterModel())
        robot.HideBodyArmorAndWeapons();
    _spawnPoint->PlayConstructionSequenceForPlayer(robot);
}

void MultiplayerSpawnPointInstantiator::SpawnAndMoveClosestEnemyCharacter()
{
    FirstPersonMover* enemy = closestEnemy();
    if (!enemy)
        return;
    enemy->Self().SetPosition(_spawnPoint->SpawnLocation->Position());
    enemy->Self().SetLocalEuler(_spawnPoint->Self().LocalEuler());
    build(*enemy);
}

void MultiplayerSpawnPointInstantiator::SpawnClosestEnemyCharacter()
{
    if (FirstPersonMover* enemy = closestEnemy())
        build(*enemy);
}

} // namespace tarnwick
