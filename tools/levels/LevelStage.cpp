/*
 * Boots the game into a running endless session, then swaps levels in and out under one world
 * root. The constructor and Stand both go through Clear, so the previous level's objects are
 * destroyed before a new root is created.
 */
#include "tools/levels/LevelStage.h"
#include "core/foundation/ErrorManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/session/Session.h"
#include "flow/GameFlowManager.h"
#include "flow/LevelManager.h"
#include "flow/LevelSpecificWorldRoot.h"
#include "game/Game.h"
#include "level/document/LevelEditorDataManager.h"
#include "match/SingleplayerServerStarter.h"

namespace tarnwick
{

LevelStage::LevelStage(EngineOptions options) : TestApp(std::move(options))
{
    AddGame(*this);
    World.LoadScene("Gameplay");
    Frames(3);
    ErrorManager::Instance()->DestroyNow();
    Clear();
    // Starts a server only if loading the scene has not already brought up a session. Either way,
    // the wait below ends once it runs.
    if (!TheSession().IsRunning())
        SingleplayerServerStarter::Instance()->StartServerThenCall([] {});
    RunUntil([] { return TheSession().IsRunning(); });
    GameFlowManager::Instance()->SetGameMode(GameMode::Endless);
}

Object& LevelStage::Clear()
{
    LevelManager::Instance()->CleanUpLevelThisFrame();
    Object& world = *LevelSpecificWorldRoot::Root();
    world.DestroyChildren();
    Frames();
    return World.Create("LevelRoot", &world);
}

Object& LevelStage::Stand(std::shared_ptr<const LevelEditorLevelData> level)
{
    Object& root = Clear();
    LevelEditorDataManager::DeserializeInto(root, std::move(level)).Advance();
    DispatchEvent(GlobalEvents::LevelSpawned);
    return root;
}

} // namespace tarnwick
