#include "level/hazards/LavaFloor.h"
#include "combat/effects/FireManager.h"
#include "combat/effects/FireSoundManager.h"
#include "combat/effects/PlayerNoCatchOnFireArea.h"
#include "engine/physics/Contact.h"
#include "engine/physics/RigidBody.h"
#include "flow/GameModeManager.h"
#include "robot/body/MechBodyPart.h"
#include "robot/character/Character.h"

namespace tarnwick
{

namespace
{
bool isSafeFromLava(const Character& robot)
{
    const RigidBody* body = robot.Find<RigidBody>();
    return body && robot.IsPlayerTeam && robot.IsAlive() &&
           std::ranges::any_of(PlayerNoCatchOnFireArea::Areas(),
                               [&](const PlayerNoCatchOnFireArea* area)
                               {
                                   const Collider* collider = area->Find<Collider>();
                                   return collider && collider->Box().Contains(body->CentreOfMass());
                               });
}
} // namespace

void LavaFloor::OnTriggerEnter(Collider& other)
{
    if (!GameModeManager::IsInLevelEditor())
        beginContact(other, DamageSourceType::Lava);
}

void LavaFloor::OnContactBegin(const Contact& contact) { OnTriggerEnter(contact.Other); }
void LavaFloor::OnContactEnd(const Contact& contact) { endContact(contact.Other); }

void LavaFloor::OnDestroyed()
{
    BurningBodyParts::OnDestroyed();
    _beenSetOnFireBefore.clear();
}

void LavaFloor::ignite(const Vector3& point, MechBodyPart& bodyPart) { SetBodyPartOnFire(point, bodyPart); }

void LavaFloor::hearFirstDip(Character& robot, const BaseBodyPart& bodyPart)
{
    if (std::ranges::count(_beenSetOnFireBefore, &robot, &Ref<Character>::Get) > 0)
        return;
    _beenSetOnFireBefore.emplace_back(robot);
    FireSoundManager::Instance()->PlayFirstDipInLavaSound(bodyPart);
}

void LavaFloor::SetBodyPartOnFire(const Vector3& collisionPoint, BaseBodyPart& bodyPart)
{
    auto* part = dynamic_cast<MechBodyPart*>(&bodyPart);
    if (!part || part->IsAnyVoxelWaitingtoBeDestroyed() || GameModeManager::IsInLevelEditor())
        return;
    Character* robot = part->GetOwner();
    if (robot)
    {
        if (isSafeFromLava(*robot))
            return;
        hearFirstDip(*robot, *part);
    }
    const FireSpreadDefinition* fire = FireManager::Instance()->GetFireSpreadDefinition(FireType::Lava);
    const bool wasBurning = part->HasVoxelsToSetOnFire();
    if (robot && robot->IsAlive())
    {
        part->SetFireSpreadMultiplier(1);
        part->TrySetOnFire(collisionPoint, fire, DamageSourceType::Lava);
    }
    else
        part->ConsumeByFire(fire, DamageSourceType::Lava);
    if (!wasBurning && part->HasVoxelsToSetOnFire())
        FireSoundManager::Instance()->KeepBubbling(part->Position());
}

} // namespace tarnwick
