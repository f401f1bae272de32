#pragma once
#include "core/foundation/Singleton.h"
#include "engine/describe/TypeOf.h"
#include "engine/world/RefValue.h"
#include "flow/RunningGame.h"

namespace tarnwick
{

class FirstPersonMover;

/// Leads through a game.
class GameFlowManager : public Singleton<GameFlowManager, RunningGame>
{
public:
    /// When all managers of the scene have started.
    static constexpr int StartStage = 10;

    /// Where a run begins.
    Ref<Object> StartRoomSpawnPoint;

    static void Describe(TypeOf<GameFlowManager>& type);

    GameMode CurrentGameMode() const override { return _gameMode; }
    std::optional<std::string> ModeName() const override { return EnumName(_gameMode); }
    /// On the server only; elsewhere it is an error, and none comes.
    FirstPersonMover* SpawnPlayer(const Object& spawnPoint, bool destroyConstructionProps, bool assignMainPlayer);

    void OnStarted() override;

private:
    /// In the one order in which they can lean on each other.
    void initializeManagers();
    void startGame();
    GameMode _gameMode = GameMode::None;
};

} // namespace tarnwick
