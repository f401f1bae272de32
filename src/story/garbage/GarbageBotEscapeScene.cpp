/*
 * Keeps the robot's place on the route out of the arena and changes the surroundings as the escape
 * proceeds. Initialize switches off the laser zones and subscribes to the grab, which then hides
 * the HUD and starts the music and the fog. The carrying robot reads and advances the route, and
 * reports its arrival at the hideout and the release of the player.
 */
#include "story/garbage/GarbageBotEscapeScene.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "level/hazards/AutomatedLaserTrigger.h"
#include "level/light/DirectionalLightManager.h"
#include "level/light/SkyBoxManager.h"
#include "story/HideoutBuilding.h"
#include "ui/GameUIRoot.h"

namespace tarnwick
{

void GarbageBotEscapeScene::Describe(TypeOf<GarbageBotEscapeScene>& type)
{
    using T = GarbageBotEscapeScene;
    type.Field("GarbageBotTravelPoints", &T::GarbageBotTravelPoints);
    type.Field("TravelPointsRoot", &T::TravelPointsRoot);
    type.Field("LightDropHash", &T::LightDropHash);
    type.Field("HideoutBuilding", &T::HideoutBuilding);
}

void GarbageBotEscapeScene::Initialize()
{
    if (TravelPointsRoot)
        TravelPointsRoot->SetActive(false);
    for (AutomatedLaserTrigger* laserZone : App::Current().World.All<AutomatedLaserTrigger>())
        laserZone->SetEnabled(false);
    GlobalEventManager::Instance()->AddEventListener(GlobalEvents::EscapeBotPickedUpPlayer, this,
                                                     &GarbageBotEscapeScene::onPlayerPickedUp);
}

void GarbageBotEscapeScene::onPlayerPickedUp()
{
    // Runs for each grab, so it runs again when a successor picks up the player after the
    // carrier's death.
    GameUIRoot::Instance()->SetPlayerHUDVisible(false);
    AudioManager::Instance()->PlayMusicClip(AudioLibrary::Instance()->Chapter2GarbageChaseMusic);
    SkyBoxManager::Instance()->SetChapter2EscapeFog();
}

Object* GarbageBotEscapeScene::GetCurrentTravelTarget() const
{
    // The index may run past the end. With 3 points, index 3 gives null, which makes the robot
    // switch to the hideout's points.
    return _currentTravelPointIndex < GarbageBotTravelPoints.size()
               ? GarbageBotTravelPoints[_currentTravelPointIndex].Get()
               : nullptr;
}

void GarbageBotEscapeScene::OnGarbageRobotArrivedAtHideoutEntrance()
{
    DirectionalLightManager::Instance()->TweenArenaLightIntensityTo(0, LightDropHash);
}

void GarbageBotEscapeScene::OnGarbageRobotDroppedPlayer()
{
    if (HideoutBuilding)
        HideoutBuilding->OnPlayerDroppedByGarbageBot();
}

} // namespace tarnwick
