/*
 * Drives the station's counter, its screen camera and the robots that fly to it, mostly from
 * OnFrame. CentauriStationCinematicManager tells whether a harvest is active, and GameDataManager
 * supplies the number shown. Launches hang on one time stamp: BeginSpawningJetpackBots sets it,
 * OnFrame moves it on after a launch, and a negative value means that none is due. Once launched,
 * a robot flies by itself, each move starting the next step through a callback until it goes back
 * to its pool or is destroyed.
 */
#include "story/CentauriStationScene.h"
#include "core/input/TweenMover.h"
#include "core/util/PooledTemplateReference.h"
#include "engine/animation/Animator.h"
#include "engine/render/Camera.h"
#include "engine/render/Environment.h"
#include "engine/ui/Label.h"
#include "flow/records/GameDataManager.h"
#include "level/light/SkyBoxManager.h"
#include "story/CentauriStationCinematicManager.h"

namespace tarnwick
{

void CentauriStationScene::Describe(TypeOf<CentauriStationScene>& type)
{
    using T = CentauriStationScene;
    type.Field("CentauriJetpackerTemplate", &T::CentauriJetpackerTemplate);
    type.Field("JetpackSpawnPoints", &T::JetpackSpawnPoints);
    type.Field("JetpackDestinationPoints", &T::JetpackDestinationPoints);
    type.Field("TimeBetweenInitialJetpackSpawns", &T::TimeBetweenInitialJetpackSpawns);
    type.Field("TimeBetweenJetpackSpawns", &T::TimeBetweenJetpackSpawns);
    type.Field("TimeToTransitionToSlowerSpawns", &T::TimeToTransitionToSlowerSpawns);
    type.Field("HumansInStorageCanvas", &T::HumansInStorageCanvas);
    type.Field("NumHumansStoredLabel", &T::NumHumansStoredLabel);
    type.Field("NumHumansDescriptionLabel", &T::NumHumansDescriptionLabel);
    type.Field("HarvestCompleteLabel", &T::HarvestCompleteLabel);
    type.Field("WaitBeforeExplodingStation", &T::WaitBeforeExplodingStation);
    type.Field("ScreenCamera", &T::ScreenCamera);
    type.Field("Sight", &T::Sight);
}

void CentauriStationScene::OnCreated()
{
    HumansInStorageCanvas->SetActive(CentauriStationCinematicManager::Instance()->IsHarvestingActive());
    HarvestCompleteLabel->Self().SetActive(false);
    // Must be read before the first holdCounterBeforeEye, which overwrites the pose and scale of
    // the canvas.
    _counterPlace = HumansInStorageCanvas->Position();
    _counterScale = HumansInStorageCanvas->LocalScale();
}

// Puts the counter near the line from the camera to its stored place and shrinks it in proportion.
// With fog from 40 and a place 280 away, the distance is 40, the scale 40 / 280 = 1/7 of the
// original and the drop 40 * 0.23 = 9.2. As the drop grows with the distance, it looks the same in
// any fog.
void CentauriStationScene::holdCounterBeforeEye()
{
    const Camera* eye = Camera::Main();
    if (!eye || !HumansInStorageCanvas->IsActive())
        return;
    // Closer than the fog, which begins nearby on the way to the hideout.
    const float distance = std::clamp(SkyBoxManager::Instance()->Find<Environment>()->FogStart, 15.0f, 70.0f);
    const float below = distance * 0.23f;
    // Uses the stored place because the canvas itself was moved by the previous frame, and its
    // drop would add up.
    const Vector3 way = _counterPlace - eye->Position();
    HumansInStorageCanvas->SetPose(eye->Position() + way.Unit() * distance - eye->Up() * below, eye->Rotation());
    HumansInStorageCanvas->SetLocalScale(_counterScale * (distance / way.Length()));
}

void CentauriStationScene::Play(const char* state) { Find<Animator>()->Play(state); }

void CentauriStationScene::OnFrame()
{
    if (CentauriStationCinematicManager::Instance()->IsHarvestingActive())
        NumHumansStoredLabel->Text = std::to_string(GameDataManager::Instance()->GetNumHumansInStorage());
    holdCounterBeforeEye();
    const double now = Time().Now;
    constexpr double secondsBetweenPictures = 0.1;
    if (ScreenCamera && now >= _nextPictureTime)
    {
        ScreenCamera->Draw();
        _nextPictureTime = now + secondsBetweenPictures;
    }
    // The counter and the pictures must go on while no robot is due, so this return stays below
    // them.
    if (_nextJetpackSpawnTime < 0 || now <= _nextJetpackSpawnTime)
        return;
    launchJetpackBot();
    const MinMaxRange& wait =
        now > _timeToTransitionToSlowSpawning ? TimeBetweenJetpackSpawns : TimeBetweenInitialJetpackSpawns;
    // Counted from now, not from the planned time, so that a long frame does not release several
    // robots at once.
    _nextJetpackSpawnTime = now + wait.GetRandomValue();
}

// Two robots leave immediately, and OnFrame adds a third as soon as the clock has passed the time
// set here. The random waits begin only after that one.
void CentauriStationScene::BeginSpawningJetpackBots()
{
    _nextJetpackSpawnTime = Time().Now;
    _timeToTransitionToSlowSpawning = Time().Now + TimeToTransitionToSlowerSpawns;
    launchJetpackBot();
    launchJetpackBot();
}

void CentauriStationScene::launchJetpackBot()
{
    if (JetpackSpawnPoints.empty() || JetpackDestinationPoints.empty())
        return;
    Object& robot = *CentauriJetpackerTemplate.InstantiateNewObject();
    robot.SetParent(&Self()); // it is destroyed with the station
    const Object& from = *JetpackSpawnPoints[_spawnIndex];
    // Must precede the launch, which adds MoveFromShip to the current position.
    robot.SetPose(from.Position(), from.Rotation());
    robot.Find<CentauriJetpackMover>()->LaunchFromShipAndMoveTo(Chance().Pick(JetpackDestinationPoints)->Position());
    // With three points this gives 0, 1, 2, 0. The check for empty lists above also prevents a
    // division by zero.
    _spawnIndex = (_spawnIndex + 1) % JetpackSpawnPoints.size();
}

void CentauriStationScene::TransitionToHarvestInProgressIfNotAlreadyThere()
{
    if (std::exchange(_isShowingHarvestInProgress, true))
        return;
    StopSpawningJetpackBots();
    Play("HarvestInProgress");
}

void CentauriStationScene::ExplodeStation()
{
    HumansInStorageCanvas->SetActive(true);
    HarvestCompleteLabel->Self().SetActive(true);
    NumHumansStoredLabel->Self().SetActive(false);
    NumHumansDescriptionLabel->Self().SetActive(false);
    After(WaitBeforeExplodingStation,
          [this]
          {
              HarvestCompleteLabel->Self().SetActive(false);
              Play("Explode");
          });
}

// --- The robots between ship and station ---

void CentauriJetpackMover::Describe(TypeOf<CentauriJetpackMover>& type)
{
    using T = CentauriJetpackMover;
    type.Field("MoveFromShip", &T::MoveFromShip);
    type.Field("MoveFromShipHash", &T::MoveFromShipHash);
    type.Field("MoveToStationHash", &T::MoveToStationHash);
    type.Field("ScaleDownHash", &T::ScaleDownHash);
    type.Field("ParticleSystemGO", &T::ParticleSystemGO);
    type.Field("TargetScale", &T::TargetScale);
}

// The scale is reset first, since a robot from the pool may still have the TargetScale of its last
// flight.
void CentauriJetpackMover::LaunchFromShipAndMoveTo(const Vector3& position)
{
    Self().SetLocalScale({1, 1, 1});
    _targetDestination = position;
    ParticleSystemGO->SetActive(false);
    Find<TweenMover>()->MoveTo(Position() + MoveFromShip, MoveFromShipHash,
                               Callback<>(this, &CentauriJetpackMover::flyToStation));
}

void CentauriJetpackMover::flyToStation()
{
    ParticleSystemGO->SetActive(true);
    Self().LookAt(_targetDestination);
    Find<TweenMover>()->ScaleTo(TargetScale, ScaleDownHash);
    Find<TweenMover>()->MoveTo(_targetDestination, MoveToStationHash,
                               Callback<>(this, &CentauriJetpackMover::onArrived));
}

void CentauriJetpackMover::onArrived()
{
    // Arrival depends on the move alone, so the scaling may still be running and must not continue
    // in a pooled robot.
    Find<TweenMover>()->StopAllTweens();
    Find<PooledTemplateReference>()->DestroyOrReturnToPool();
}

} // namespace tarnwick
