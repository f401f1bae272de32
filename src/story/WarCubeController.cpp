#include "story/WarCubeController.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/ParticleSystem.h"
#include "presentation/speech/SpeechAudioManager.h"

namespace tarnwick
{

void WarCubeController::Describe(TypeOf<WarCubeController>& type)
{
    using T = WarCubeController;
    type.Field("ActivateTriggers", &T::ActivateTriggers).IncludeInLevelEditor();
    type.Field("MoveSpeed", &T::MoveSpeed).IncludeInLevelEditor();
    type.Field("FlyWhenReachedDistance", &T::FlyWhenReachedDistance).IncludeInLevelEditor();
    type.Field("FlyAcceleration", &T::FlyAcceleration);
    type.Field("FlyVFX", &T::FlyVFX);
    type.Field("TargetMovePosition", &T::TargetMovePosition);
    type.Field("DestroyOnceReachedHeight", &T::DestroyOnceReachedHeight);
}

WarCubeController::Departure& WarCubeController::departure() { return App::Current().Kept<Departure>(); }

void WarCubeController::ActivateFromTrigger(const std::string&)
{
    if (std::exchange(_hasActivated, true))
        return;
    Find<RigidBody>()->SetKinematic(false);
    departure().IsRemarkedOn = false;
    _flySpeed = _timeSinceMoveStarted = 0;
    GlobalEventManager::Instance()->AddEventListenerOnce(GlobalEvents::LastSpeechSentenceInSequenceStarted, this,
                                                         &WarCubeController::startMoving);
    DispatchEvent(GlobalEvents::WarCubeActivated);
}

void WarCubeController::OnPhysicsStep()
{
    const float seconds = Time().Step;
    if (_isMoving)
        drive(seconds);
    if (_isFlying)
        fly(seconds);
}

void WarCubeController::drive(float seconds)
{
    constexpr float straightOn = 4.5f;
    Object& cube = Self();
    _timeSinceMoveStarted += seconds;
    if (_timeSinceMoveStarted <= straightOn)
        return cube.SetPosition(cube.Position() + cube.Forward() * (MoveSpeed * seconds));
    Vector3 way = TargetMovePosition - cube.Position();
    way.Y = 0;
    cube.SetPosition(cube.Position() + way.Unit() * (MoveSpeed * seconds));
    if (way.Length() > 0)
        cube.SetRotation(Quaternion::Look(way));
    if (way.Length() >= FlyWhenReachedDistance)
        return;
    if (FlyVFX)
        FlyVFX->Play();
    Find<RigidBody>()->SetKinematic(true);
    _isMoving = false;
    _isFlying = true;
}

void WarCubeController::fly(float seconds)
{
    _flySpeed += FlyAcceleration * seconds;
    Self().SetPosition(Position() + Vector3(0, _flySpeed, 0));
    if (Position().Y <= DestroyOnceReachedHeight)
        return;
    if (!std::exchange(departure().IsRemarkedOn, true))
        SpeechAudioManager::Instance()->PlaySequence("WarCubesDestroyed", true, 0);
    _isFlying = false;
    Self().Destroy();
}

} // namespace tarnwick
