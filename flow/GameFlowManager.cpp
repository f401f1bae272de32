#include "flow/GameFlowManager.h"
#include "ai/CharacterTracker.h"
#include "engine/session/Session.h"
#include "flow/GameModeManager.h"
#include "match/SingleplayerServerStarter.h"
#include "net/schema/EntityTemplateTable.h"
#include "robot/model/CharacterModel.h"

namespace tarnwick
{

void GameFlowManager::Describe(TypeOf<GameFlowManager>& type)
{
    type.Field("StartRoomSpawnPoint", &GameFlowManager::StartRoomSpawnPoint);
}

void GameFlowManager::OnStarted()
{
    if (StartRoomSpawnPoint)
        SingleplayerServerStarter::Instance()->StartServerThenCall([this] { startGame(); });
}

void GameFlowManager::startGame()
{
    _gameMode = GameMode::Endless;
    SpawnPlayer(*StartRoomSpawnPoint, true, true);
}

FirstPersonMover* GameFlowManager::SpawnPlayer(const Object& spawnPoint, bool destroyConstructionProps,
                                               bool assignMainPlayer)
{
    Session& session = TheSession();
    if (!session.IsServer())
    {
        TheLog().Error("Only the server may spawn players!");
        return nullptr;
    }
    Entity& entity =
        session.Instantiate(EntityTemplateTable::Mech_Player, Placement(spawnPoint.Position(), spawnPoint.Rotation()));
    FirstPersonMover& player = *entity.Find<FirstPersonMover>();
    if (assignMainPlayer)
    {
        CharacterTracker::Instance()->SetPlayer(&player);
        if (!GameModeManager::IsMultiplayer())
            entity.TakeControl();
    }
    player.CreateCharacterModel(*player.CharacterModelTemplate);
    if (destroyConstructionProps)
        player.GetCharacterModel()->DestroyConstructionProps();
    player.SetPlayerCameraEnabled(true);
    return &player;
}

} // namespace tarnwick
