#include "level/hazards/JumpPad.h"
#include "ai/AIController.h"
#include "combat/PeerRole.h"
#include "combat/effects/AttackManager.h"
#include "core/util/CacheManager.h"
#include "core/util/PhysicsManager.h"
#include "engine/physics/RigidBody.h"
#include "engine/world/RefValue.h"
#include "flow/LevelManager.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "level/triggers/WhoEntered.h"
#include "net/schema/LevelObjectEvents.h"
#include "robot/body/MechBodyPart.h"
#include "robot/character/FirstPersonMover.h"
#include "story/garbage/GarbageTarget.h"

namespace tarnwick
{

void JumpPad::Describe(TypeOf<JumpPad>& type)
{
    type.Field("VelocityMagnitude", &JumpPad::VelocityMagnitude).IncludeInLevelEditor({.MinValue = 1, .MaxValue = 100});
    type.Field("AIMaxSeekDistance", &JumpPad::AIMaxSeekDistance);
    type.Field("RepulseVFXPosition", &JumpPad::RepulseVFXPosition);
    type.Field("IsRepulseVFXForward", &JumpPad::IsRepulseVFXForward);
    type.Field("LaunchDirecionOverride", &JumpPad::LaunchDirecionOverride);
    type.Field("TestBallTemplate", &JumpPad::TestBallTemplate);
    type.Method("SpawnTestBall", &JumpPad::SpawnTestBall).IncludeInLevelEditor();
}

void JumpPad::OnStarted()
{
    if (LevelManager* levels = LevelManager::Instance())
        levels->TrackJumpPad(*this);
    if (const ObjectPlacedInLevel* placed = FindAbove<ObjectPlacedInLevel>())
        _uniqueSceneIndex = placed->UniqueIndex;
}

void JumpPad::OnDestroyed()
{
    if (LevelManager* levels = LevelManager::Instance())
        levels->UnTrackJumpPad(*this);
}

Vector3 JumpPad::GetLaunchDirection() const { return LaunchDirecionOverride ? LaunchDirecionOverride->Up() : Up(); }

void JumpPad::createVFX() const
{
    const Object& at = RepulseVFXPosition ? *RepulseVFXPosition : Self();
    AttackManager::Instance()->CreateJumpPadVFX(at.Position(), at.Euler(), IsRepulseVFXForward);
}

// --- Robots ---

void JumpPad::SendCharacterFlying(FirstPersonMover& character, bool createsVFX)
{
    const Vector3 velocity = GetLaunchDirection() * VelocityMagnitude;
    if (CurrentPeerRole() == PeerRole::Server)
    {
        const Object& at = RepulseVFXPosition ? *RepulseVFXPosition : Self();
        JumpPadEvent::Post(GlobalTargets::AllClients, character.GetNetworkID(), at.Position(), at.Euler(), velocity,
                           IsRepulseVFXForward, _uniqueSceneIndex);
    }
    else if (createsVFX)
        createVFX();
    character.TriggerJump(velocity);
    if (AIController* ai = character.GetAIController())
        ai->OnJumpedOnJumpPad();
}

bool JumpPad::mayLaunch(const FirstPersonMover& robot) const
{
    return robot.IsAlive() && TheSession().IsServer() && !robot.HasActivatedJumpPadRecently(_uniqueSceneIndex);
}

void JumpPad::OnTriggerEnter(Collider& other)
{
    RigidBody* body = other.Body();
    if (!body || IsPassedOver(other))
        return;
    FirstPersonMover* robot = CacheManager::GetFirstPersonMover(body->Self());
    if (!robot || !mayLaunch(*robot))
        return throwGarbage(*body);
    if (robot->Net().Controller())
        return; // its commands call the pad, see Locomotion
    // At this depth inside a robot, only colliders of its body count.
    const Object* volume = other.Self().Ancestor(3);
    if (!volume || volume->Find<MechBodyPart>())
        SendCharacterFlying(*robot, true);
}

// --- Loose pieces ---

void JumpPad::throwGarbage(RigidBody& body)
{
    constexpr float scatter = 0.2f, noticedWithin = 1;
    const GarbageTarget* garbage = body.Find<GarbageTarget>();
    if (!garbage || body.IsKinematic() ||
        (garbage->State != GarbageState::ReadyToCollect && garbage->State != GarbageState::DestroyWhenOutOfSight))
        return;
    const Vector3 astray = Chance().Vector(Vector3::One() * -scatter, Vector3::One() * scatter);
    body.SetVelocity((GetLaunchDirection() + astray) * VelocityMagnitude);
    if (const double now = Time().Now; now - std::exchange(_lastTimeRepulsedGarbage, now) < noticedWithin)
        createVFX();
}

void JumpPad::SpawnTestBall()
{
    if (_currentTestBall)
        _currentTestBall->Self().Destroy();
    createVFX();
    Object& ball = App::Current().World.Instantiate(TestBallTemplate->Self(), Position() + GetLaunchDirection());
    _currentTestBall = ball.Find<RigidBody>();
    _currentTestBall->SetVelocity(GetLaunchDirection() * VelocityMagnitude);
}

void JumpPadTestBall::OnPhysicsStep()
{
    Find<RigidBody>()->AddVelocity({0, PhysicsManager::Instance()->Gravity * Time().Step, 0});
}

// --- Reference and spawner ---

void JumpPadReference::Describe(TypeOf<JumpPadReference>& type) { type.Field("JumpPad", &JumpPadReference::JumpPad); }

void JumpPadSpawner::Describe(TypeOf<JumpPadSpawner>& type)
{
    type.Base<TemplateInstantiator>();
    type.Field("VelocityMagnitude", &JumpPadSpawner::VelocityMagnitude);
    type.Field("AIMaxSeekDistance", &JumpPadSpawner::AIMaxSeekDistance);
}

void JumpPadSpawner::OnTemplateInstantiated(Object& instance)
{
    JumpPad& pad = *instance.FindBelow<JumpPad>(Look::Everywhere);
    pad.VelocityMagnitude = VelocityMagnitude;
    pad.AIMaxSeekDistance = AIMaxSeekDistance;
}

} // namespace tarnwick
