#include "level/props/Pushers.h"
#include "ai/CharacterTracker.h"
#include "combat/weapons/BladeCutArea.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/physics/RigidBody.h"
#include "engine/world/RefValue.h"
#include "level/triggers/WhoEntered.h"
#include "presentation/effects/Rotator.h"
#include "robot/character/FirstPersonMover.h"
#include "story/garbage/GarbageManager.h"
#include "story/garbage/GarbageTarget.h"

namespace tarnwick
{

// --- Away from the centre ---

void RepulseRigidBodyOnTrigger::Describe(TypeOf<RepulseRigidBodyOnTrigger>& type)
{
    type.Field("VerticalVelocity", &RepulseRigidBodyOnTrigger::VerticalVelocity);
    type.Field("HorizontalVelocity", &RepulseRigidBodyOnTrigger::HorizontalVelocity);
}

void RepulseRigidBodyOnTrigger::OnTriggerEnter(Collider& other)
{
    RigidBody* body = other.Body();
    if (!body || body->IsKinematic() || IsPassedOver(other))
        return;
    const Vector3 away = (other.Position() - Position()).Flat().Unit();
    const float horizontal = HorizontalVelocity.GetRandomValue(), vertical = VerticalVelocity.GetRandomValue();
    body->SetVelocity({horizontal * away.X, vertical, horizontal * away.Z});
}

// --- Everybody at once ---

void WorldImpactCharacterPusher::Describe(TypeOf<WorldImpactCharacterPusher>& type)
{
    type.Base<SimpleTriggerReceiver>();
    type.Field("VelocityToAdd", &WorldImpactCharacterPusher::VelocityToAdd).IncludeInLevelEditor();
    type.Method("pushAllActiveCharacters", &WorldImpactCharacterPusher::PushAllActiveCharacters).CallFromAnimation();
}

void WorldImpactCharacterPusher::PushAllActiveCharacters()
{
    const Vector3 push = Forward() * VelocityToAdd;
    for (Character* robot : std::vector(CharacterTracker::Instance()->GetAllLivingCharacters()))
    {
        if (!robot || !robot->Self().IsActive() || CharacterTracker::IsInRoomsBelowArena(*robot))
            continue;
        robot->AddVelocity(push);
        if (FirstPersonMover* humanoid = robot->As<FirstPersonMover>())
            humanoid->PlayImpactReactAnimation(push);
    }
    for (GarbageTarget* garbage : GarbageManager::Instance()->GetAllGarbageReadyForCollection())
        if (RigidBody* body = garbage->Find<RigidBody>())
            body->AddVelocity(push);
}

// --- The chute and its blades ---

void DisposalArea::OnTriggerEnter(Collider& other)
{
    const RigidBody* body = other.Body();
    if (!body)
        return;
    const GarbageTarget* garbage = body->Find<GarbageTarget>();
    if (garbage && garbage->State == GarbageState::InGarbageShute)
        garbage->Self().Destroy();
}

void ShredderBlade::Describe(TypeOf<ShredderBlade>& type)
{
    type.Field("BladeCutAreas", &ShredderBlade::BladeCutAreas);
    type.Field("StopAtEndOfLevel", &ShredderBlade::StopAtEndOfLevel).IncludeInLevelEditor();
}

void ShredderBlade::OnStarted()
{
    for (const Ref<BladeCutArea>& area : BladeCutAreas)
        area->SetDamageActive(true);
    if (StopAtEndOfLevel)
        GlobalEventManager::Instance()->AddEventListener(GlobalEvents::LevelDefeated, this, &ShredderBlade::rest);
}

void ShredderBlade::rest()
{
    for (const Ref<BladeCutArea>& area : BladeCutAreas)
        area->SetDamageActive(false);
    for (Rotator* turning : Self().AllBelow<Rotator>())
        turning->SetEnabled(false);
}

} // namespace tarnwick
