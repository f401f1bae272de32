/*
 * Opens the doors when a zone activates it, waits for the main player to enter, and then runs a
 * single routine that fires the mortars, blows the elevator up and gives the player's team a
 * target. An entry counts only while _areDoorsOpen is set and _hasExploded is not. Launched
 * mortars are collected in _spawnedMortars until blowUp replaces them with explosions.
 */
#include "story/ExplodingElevator.h"
#include "ai/AIManager.h"
#include "ai/CharacterTracker.h"
#include "ai/paths/PathfindingManager.h"
#include "combat/ProjectileManager.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "engine/animation/Animator.h"
#include "engine/physics/RigidBody.h"
#include "level/triggers/WhoEntered.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "robot/character/FirstPersonMover.h"
#include "story/CutSceneManager.h"

namespace tarnwick
{

void ExplodingElevator::Describe(TypeOf<ExplodingElevator>& type)
{
    using T = ExplodingElevator;
    type.Field("ExplodeTrigger", &T::ExplodeTrigger).IncludeInLevelEditor();
    type.Field("NonExploded", &T::NonExploded);
    type.Field("Exploded", &T::Exploded);
    type.Field("MortarSpawnPoint", &T::MortarSpawnPoint);
    type.Field("MortarTemplate", &T::MortarTemplate);
    type.Field("NumMortarsToCreate", &T::NumMortarsToCreate).AtLeast(0);
    type.Field("WaitBetweenMortars", &T::WaitBetweenMortars);
    type.Field("MortarLaunchSpeed", &T::MortarLaunchSpeed);
    type.Field("MortarVelocityOffset", &T::MortarVelocityOffset);
    type.Field("WaitAfterMortars", &T::WaitAfterMortars);
    type.Field("AfterExplosionAllyTarget", &T::AfterExplosionAllyTarget);
}

void ExplodingElevator::OnCreated()
{
    // Whichever of the two was left active in the level, play begins with the intact elevator.
    if (NonExploded)
        NonExploded->SetActive(true);
    if (Exploded)
        Exploded->SetActive(false);
}

// --- Doors ---

void ExplodingElevator::CloseDoors()
{
    if (Animator* doors = Find<Animator>())
        doors->SetBool("AreDoorsOpen", false);
}

// The id is ignored, because any zone this is bound to opens the doors.
void ExplodingElevator::ActivateFromTrigger(const std::string&)
{
    if (Animator* doors = Find<Animator>())
        doors->SetBool("AreDoorsOpen", true);
    CutSceneManager::Instance()->SetLastObjectOpenedFromTrigger(Self());
    // Set even if there is no animator, so an elevator without moving doors can still be
    // triggered.
    _areDoorsOpen = true;
}

void ExplodingElevator::OnTriggerEnter(Collider& other)
{
    if (_hasExploded || !_areDoorsOpen)
        return;
    if (const FirstPersonMover* robot = HumanoidOf(other); robot && robot->IsMainPlayer())
        StartExplosionSequence();
}

// --- The explosion ---

void ExplodingElevator::StartExplosionSequence()
{
    // Set before the routine starts, so that entering again during the shelling does not start a
    // second one. The test is in OnTriggerEnter; this method starts the routine whenever it is
    // called.
    _hasExploded = true;
    Start(explode());
}

Routine ExplodingElevator::explode()
{
    AudioManager& audio = *AudioManager::Instance();
    const AudioLibrary& sounds = *AudioLibrary::Instance();
    SpeechAudioManager::Instance()->PlaySequence("StoryC3OverseerLevel6", true, 0.2f);
    // A pause follows the last mortar too: 3 mortars give 3 random pauses, and then
    // WaitAfterMortars is added. With 0 mortars only the latter remains.
    for (int i = 0; i < NumMortarsToCreate; ++i)
    {
        launchMortar();
        co_await Seconds(WaitBetweenMortars.GetRandomValue());
    }
    co_await Seconds(WaitAfterMortars);
    blowUp();
    audio.PlayClipGlobal(sounds.MortarExplosion);
    // The three sounds come 0, 0.05 and 0.15 seconds after the blast.
    co_await Seconds(0.05);
    audio.PlayClipGlobal(sounds.MortarExplosion);
    co_await Seconds(0.1);
    audio.PlayClipGlobal(sounds.MortarWalkerExplosion);
    co_await Seconds(5);
    // Tested only after the five seconds, so SetAllyPassedAfterExplosion still counts if it is
    // called during them.
    if (!_allyPassedAfterExplosion && AfterExplosionAllyTarget)
        AIManager::Instance()->SetPlayerTeamOverrideMoveTarget(AfterExplosionAllyTarget);
}

void ExplodingElevator::launchMortar()
{
    // Without a spawn point or template no mortars appear, but the routine keeps its timing.
    if (!MortarSpawnPoint || !MortarTemplate)
        return;
    Random& chance = Chance();
    // Drawn in separate statements, because C++ does not fix the order in which the arguments of a
    // call are evaluated.
    const float x = chance.Float(-0.25f, 0.25f);
    const float y = chance.Float(-1, 1);
    const float z = chance.Float(-1, 1);
    // After halving, the mortar starts at most 0.125 from the spawn point along x and at most 0.5
    // along y and z.
    Object& mortar = App::Current().World.Instantiate(
        *MortarTemplate,
        Placement(MortarSpawnPoint->Position() + Vector3(x, y, z) * 0.5f, MortarSpawnPoint->Rotation()));
    Vector3 velocity = MortarSpawnPoint->Forward() * MortarLaunchSpeed;
    // On an axis where the launch gives 10 and the offset is 2, the result lies between 8 and 12.
    for (int axis = 0; axis < 3; ++axis)
        velocity[axis] += chance.Float(-MortarVelocityOffset[axis], MortarVelocityOffset[axis]);
    mortar.Find<RigidBody>()->SetVelocity(velocity);
    _spawnedMortars.emplace_back(mortar);
}

void ExplodingElevator::blowUp()
{
    // The exchange empties the member and the loop runs over the old list. Mortars that no longer
    // exist are null and are skipped.
    for (Object* mortar : std::exchange(_spawnedMortars, {}))
        if (mortar)
        {
            ProjectileManager::Instance()->CreateMortarExplodeVFX(mortar->Position());
            mortar->Destroy();
        }
    const Vector3 origin = MortarSpawnPoint ? MortarSpawnPoint->Position() : Position();
    const CharacterTracker& everybody = *CharacterTracker::Instance();
    if (FirstPersonMover* player = everybody.GetPlayerRobot())
        player->SendFalling((player->Position() - origin).Unit(), 3, 1.5f, 0.5f, nullptr);
    // The cast gives null both for no ally and for one that is not a FirstPersonMover, and then
    // nobody is thrown.
    if (auto* ally = dynamic_cast<FirstPersonMover*>(everybody.GetPlayerAlly()))
        ally->SendFalling((ally->Position() - origin).Unit(), 2, 0.5f, 0.5f, nullptr);
    if (NonExploded)
        NonExploded->SetActive(false);
    if (Exploded)
        Exploded->SetActive(true);
    // Has to follow the swap above, so that the paths are updated for the wreck and not for the
    // intact elevator.
    PathfindingManager::Instance()->UpdateRegion(
        Bounds::Around(Position(), {16, 16, 24})); // there is now a way through it
}

} // namespace tarnwick
