#pragma once
#include "core/foundation/GameRules.h"
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"
#include "engine/describe/TypeOf.h"
#include "engine/world/RefValue.h"
#include "flow/GameMode.h"

namespace tarnwick
{

class FirstPersonMover;

/// Leads through a game.
class GameFlowManager : public Singleton<GameFlowManager, GameRules>
{
public:
    /// When all managers of the scene have started.
    static constexpr int StartStage = 10;

    /// Where a run begins.
    Ref<Object> StartRoomSpawnPoint;

    static void Describe(TypeOf<GameFlowManager>& type);

    GameMode GetCurrentGameMode() const { return _gameMode; }
    /// What every start of a game does first.
    void SetGameMode(GameMode gameMode) { _gameMode = gameMode; }
    bool IsInEditorMode() const override { return _gameMode == GameMode::LevelEditor; }
    /// The game goes on in another scene soon: robots stand still.
    bool IsAsyncLoadingInProgress() const
    {
        NotYet();
        return false;
    }
    /// Nobody is left in whose body the player could go on.
    virtual bool HasLostRound() const
    {
        NotYet();
        return false;
    }
    /// The present run begins anew.
    virtual void ResetGameDataToStart() { NotYet(); }
    /// On the server only; elsewhere it is an error, and none comes.
    FirstPersonMover* SpawnPlayer(const Object& spawnPoint, bool destroyConstructionProps, bool assignMainPlayer);

    void OnStarted() override;

private:
    // For the ground; the game asks GameModeManager.
    bool TimeScaleChangesAllowed() const override;
    bool UseChapter3CombatMusic() const override;
    bool ShouldUpdateVoxelMeshes() const override;

    /// In the one order in which they can lean on each other.
    void initializeManagers();
    void startGame();
    GameMode _gameMode = GameMode::None;
};

} // namespace tarnwick
