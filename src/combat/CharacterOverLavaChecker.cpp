#include "combat/CharacterOverLavaChecker.h"
#include "combat/PeerRole.h"
#include "combat/effects/AttackManager.h"
#include "core/util/PhysicsManager.h"
#include "engine/describe/EnumNames.h"
#include "level/hazards/LavaFloor.h"
#include "robot/body/MechBodyPart.h"
#include "robot/character/FirstPersonMover.h"
#include "robot/walkers/MortarWalker.h"

namespace tarnwick
{

void CharacterOverLavaChecker::Describe(TypeOf<CharacterOverLavaChecker>& type)
{
    type.Field("TimeBetweenChecks", &CharacterOverLavaChecker::TimeBetweenChecks);
    type.Field("BodyPartToSetOnFireOrder", &CharacterOverLavaChecker::BodyPartToSetOnFireOrder);
    type.Field("OverrideRaycastDistance", &CharacterOverLavaChecker::OverrideRaycastDistance);
}

void CharacterOverLavaChecker::OnCreated()
{
    _firstPersonMover = Find<FirstPersonMover>();
    _mortarWalker = Find<MortarWalker>();
    _character = _firstPersonMover;
    if (_mortarWalker)
        _character = _mortarWalker;
    _timeForNextCheck = Time().Now + TimeBetweenChecks.GetRandomValue();
}

void CharacterOverLavaChecker::OnFrame()
{
    if (CurrentPeerRole() == PeerRole::Client || !_character || !_character->IsAttachedAndAlive())
        return;
    if (beginsToRise())
        return check();
    if (Time().Now <= _timeForNextCheck)
        return;
    check();
    _timeForNextCheck = Time().Now + TimeBetweenChecks.GetRandomValue();
}

bool CharacterOverLavaChecker::beginsToRise()
{
    const bool rises = _mortarWalker && _mortarWalker->GetVelocity().Y > 0;
    return !std::exchange(_wasVelocityYPositive, rises) && rises;
}

bool CharacterOverLavaChecker::mayCheck() const
{
    if (_mortarWalker)
        return _mortarWalker->GetHeadDistanceToGround() <= OverrideRaycastDistance;
    return _firstPersonMover->WasOnGroundLastMove() && !_firstPersonMover->IsAnyVoxelWaitingToBeDestroyed();
}

void CharacterOverLavaChecker::check() const
{
    if (!mayCheck())
        return;
    constexpr float heightWithoutAnchor = 5;
    const Vector3 feet = _character->Position();
    const Object* anchor = _character->GetNameTagAttachOverride();
    const Vector3 top = anchor ? anchor->Position() : feet + Vector3(0, heightWithoutAnchor, 0);
    const float length = OverrideRaycastDistance > 0 ? OverrideRaycastDistance : top.Y - feet.Y;
    std::array<Hit, 32> hits;
    for (const Hit& hit :
         PhysicsManager::FindWallsAndFloors(Cast::Along(top, -Vector3::Up(), length).WithTriggers(), hits))
        if (LavaFloor* lava = hit.IsTrigger && hit.What().Name.starts_with("Lava") ? hit.What().Find<LavaFloor>()
                                                                                   : Found<LavaFloor>();
            lava && burn(*lava))
            return;
}

bool CharacterOverLavaChecker::burn(LavaFloor& lava) const
{
    if (_mortarWalker)
    {
        _mortarWalker->Kill(nullptr, DamageSourceType::Lava, AttackManager::Instance()->GetNextAttackID());
        return true;
    }
    for (const MechBodyPartType type : BodyPartToSetOnFireOrder)
        if (MechBodyPart* part = _character->GetBodyPart(type))
        {
            TheLog().Message("CharacterOverLavaChecker setting fire to " + std::string(EnumName(type)));
            lava.SetBodyPartOnFire(_character->Position(), *part);
            return true;
        }
    return false;
}

} // namespace tarnwick
