#include "tests/support/game/yard/YardTypes.h"
#include "flow/GameFlowManager.h"
#include "game/Game.h"
#include "level/hazards/MovingPlatform.h"
#include "match/SingleplayerServerStarter.h"
#include "tests/support/game/yard/DamageYard.h"
#include "tests/support/game/yard/YardPeer.h"

namespace tarnwick
{

/// Starts a game immediately, without title screen, level or lift: a session, and the player's robot.
class YardStart : public Component
{
public:
    Ref<Object> SpawnPoint;

    static void Describe(TypeOf<YardStart>& type) { type.Field("SpawnPoint", &YardStart::SpawnPoint); }
    void OnStarted() override
    {
        SingleplayerServerStarter::Instance()->StartServerThenCall(
            [this]
            {
                GameFlowManager& game = *GameFlowManager::Instance();
                game.SetGameMode(GameMode::Endless);
                game.SpawnPlayer(*SpawnPoint);
                // Platforms exist before the session does, and no fight begins here that would start them.
                for (MovingPlatform* platform : App::Current().World.All<MovingPlatform>())
                {
                    platform->CreateStateIfNetworkRunning();
                    platform->OverrideTimeAndStartMoving(platform->TimeToTravel);
                }
            });
    }
};

void AddGameAndYard(App& app)
{
    AddGame(app);
    app.Types.Add<DamageYard, YardDummy, YardPeer, YardStart, YardWeapon>();
}

} // namespace tarnwick
