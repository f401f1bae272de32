/*
 * Turns the first damage, the loss of a body part or the death of its robot into one explosion.
 * OnStarted connects these events, and they all end in Explode, which runs once per component.
 * Explode first decides whether the robot dies, because that also decides which parts burn off and
 * how large the holes are. Hiding parts and lighting joints happens immediately, while the holes
 * are torn over the following frames by a static routine that no longer needs this component.
 */
#include "combat/effects/ExplodeWhenCut.h"
#include "combat/effects/FireManager.h"
#include "core/audio/AudioManager.h"
#include "core/foundation/StaticRoutineRunner.h"
#include "flow/LevelSpecificWorldRoot.h"
#include "robot/body/MechBodyPart.h"
#include "robot/character/Character.h"

namespace tarnwick
{

void ExplodeWhenCut::Describe(TypeOf<ExplodeWhenCut>& type)
{
    type.Field("ExplosionVFXTemplate", &ExplodeWhenCut::ExplosionVFXTemplate);
    type.Field("ExplosionSpawnPoint", &ExplodeWhenCut::ExplosionSpawnPoint);
    type.Field("OwnerCharacter", &ExplodeWhenCut::OwnerCharacter);
    type.Field("ExplosionRadius", &ExplodeWhenCut::ExplosionRadius);
    type.Field("KillingExplosionRadius", &ExplodeWhenCut::KillingExplosionRadius);
    type.Field("BodyPartsToExplode", &ExplodeWhenCut::BodyPartsToExplode);
    type.Field("BodyPartsToHide", &ExplodeWhenCut::BodyPartsToHide);
    type.Field("SetFireToHiddenConnectionPoints", &ExplodeWhenCut::SetFireToHiddenConnectionPoints);
    type.Field("HiddenFireDefinition", &ExplodeWhenCut::HiddenFireDefinition);
    type.Field("DetachOnlyWhenKilled", &ExplodeWhenCut::DetachOnlyWhenKilled);
    type.Field("BodyPartsToDetach", &ExplodeWhenCut::BodyPartsToDetach);
    type.Field("DetachedFireDefinition", &ExplodeWhenCut::DetachedFireDefinition);
    type.Field("OthersRequiredToKill", &ExplodeWhenCut::OthersRequiredToKill);
}

void ExplodeWhenCut::OnStarted()
{
    // The component needs a MechBodyPart that Find can reach, since its two events are the main
    // triggers.
    MechBodyPart& part = *Find<MechBodyPart>();
    part.BodyPartDamaged.Add(this, &ExplodeWhenCut::Explode);
    part.BodyPartDisconnected.Add(this, &ExplodeWhenCut::explodeBySelf);
    // With an owner set by hand, the death of that owner does not trigger the explosion. Only an
    // owner found above gets the listener.
    if (OwnerCharacter)
        return;
    OwnerCharacter = FindAbove<Character>();
    if (OwnerCharacter)
        OwnerCharacter->AddDeathListener(Callback<>(this, &ExplodeWhenCut::explodeBySelf));
}

// A disconnection and a death bring no attack data with them, so this fills in -1, an upward
// impact, no origin and no source.
void ExplodeWhenCut::explodeBySelf() { Explode(-1, Vector3::Up(), nullptr, DamageSourceType::None); }

void ExplodeWhenCut::Explode(int attackID, const Vector3& impactDirection, Character* damageOrigin,
                             DamageSourceType damageSourceType)
{
    // The flag is set before anything else happens. If the kill below calls the death listener,
    // Explode is entered a second time and must return here.
    if (std::exchange(_hasExploded, true))
        return;
    if (MechBodyPart* part = Find<MechBodyPart>())
    {
        part->BodyPartDamaged.Remove(this, &ExplodeWhenCut::Explode);
        part->BodyPartDisconnected.Remove(this, &ExplodeWhenCut::explodeBySelf);
    }
    // Parts that were cut off are destroyed after a while, so null counts as exploded.
    const bool kills = std::ranges::all_of(OthersRequiredToKill, [](const Ref<ExplodeWhenCut>& other)
                                           { return !other || other->HasExploded(); });
    // With an empty OthersRequiredToKill, all_of is true and this explosion kills alone. With two
    // others listed, the kill waits for whichever of the group explodes last, provided that each
    // lists the others. This component is not in the check unless it is listed, and its own flag
    // is already set by then.
    if (kills)
        OwnerCharacter->Kill(damageOrigin, damageSourceType, attackID);

    const Vector3 here = ExplosionSpawnPoint ? ExplosionSpawnPoint->Position() : Position();
    Object& explosion = App::Current().World.Instantiate(*ExplosionVFXTemplate, Placement(here));
    // Under the level's root, the effect does not depend on this object, which may disappear with
    // its robot.
    explosion.SetParent(LevelSpecificWorldRoot::Root());
    AudioManager::Instance()->PlayAt("MortarWalkerExplosion", here);
    for (const Ref<MechBodyPart>& part : BodyPartsToHide)
        if (part)
            hide(*part, damageSourceType);
    // This must come after the hiding. A part in both lists has its joint marked as severed by
    // then, so burnJoint leaves it alone.
    if (!DetachOnlyWhenKilled || kills)
        for (const Ref<MechBodyPart>& part : BodyPartsToDetach)
            if (part)
                burnJoint(*part, damageSourceType);
    if (BodyPartsToExplode.empty())
        return;
    // The arguments are copies or Refs, because the routine runs on after this call has returned.
    // For the radius, take an ExplosionRadius of 2: a killing explosion also uses 2 while
    // KillingExplosionRadius is -1, but uses 3 if that is set to 3.
    StaticRoutineRunner::StartStaticRoutine(explodeVoxels(
        BodyPartsToExplode, explosion, kills && KillingExplosionRadius > 0 ? KillingExplosionRadius : ExplosionRadius,
        {attackID, nullptr, damageSourceType}, damageOrigin, impactDirection));
}

namespace
{
/// Sets one side of a joint on fire.
void burn(MechBodyPart* part, const std::vector<int>& contactVoxels, const FireSpreadDefinition& fire,
          DamageSourceType damageSourceType)
{
    // The voxels get the copy that FireManager keeps and not the component's own definition,
    // because the fire can outlast this component.
    if (part)
        for (const int voxel : contactVoxels)
            part->TrySetOnFire(voxel, &FireManager::Instance()->Keep(fire), damageSourceType);
}
} // namespace

// Switches a part off and cuts it from its parent. Depending on SetFireToHiddenConnectionPoints,
// the stumps on the parent and on the children catch fire.
void ExplodeWhenCut::hide(MechBodyPart& part, DamageSourceType damageSourceType) const
{
    part.Self().SetActive(false);
    BodyPartConnection& joint = part.ParentConnection;
    if (joint.ParentBodyPart && !joint.HasBeenSevered())
    {
        if (SetFireToHiddenConnectionPoints)
            burn(joint.ParentBodyPart, joint.PositionsInParent, HiddenFireDefinition, damageSourceType);
        // The joint is marked even when nothing is set on fire, so that later checks no longer
        // take the hidden part for an attached one.
        joint.MarkSevered();
    }
    if (!SetFireToHiddenConnectionPoints)
        return;
    // Joints that were cut earlier are skipped, so a child that has already come off does not
    // catch fire here.
    for (const BodyPartConnection* child : part.GetChildrenBodyPartConnections())
        if (!child->HasBeenSevered())
            burn(child->ChildBodyPart, child->PositionsInChild, HiddenFireDefinition, damageSourceType);
}

// Lights both sides of the joint to the parent. It does not cut the joint itself; the part comes
// off when the fire has eaten through. Without a parent, or with a severed joint, nothing happens.
void ExplodeWhenCut::burnJoint(MechBodyPart& part, DamageSourceType damageSourceType) const
{
    const BodyPartConnection& joint = part.ParentConnection;
    if (!joint.ParentBodyPart || joint.HasBeenSevered())
        return;
    burn(joint.ParentBodyPart, joint.PositionsInParent, DetachedFireDefinition, damageSourceType);
    burn(&part, joint.PositionsInChild, DetachedFireDefinition, damageSourceType);
}

// Continues after its object has been destroyed.
Routine ExplodeWhenCut::explodeVoxels(std::vector<Ref<MechBodyPart>> parts, Ref<Object> explosion, float radius,
                                      Blow blow, Ref<Character> damageOrigin, Vector3 impactDirection)
{
    // The position is read before the first wait, so the explosion object may be gone later.
    const Vector3 here = explosion->Position();
    co_await EndOfFrame();
    for (const Ref<MechBodyPart>& part : parts)
    {
        // Each part is checked again on its turn, because frames pass between the parts and any of
        // them may have been destroyed.
        if (!part)
            continue;
        std::vector<CubelithPoint> cuts;
        const Batch blown = part->GetMyVolume().Explode(here, radius);
        // Passes on every second blown voxel as a cut point, starting with the second. Of five
        // voxels, those at index 1 and 3 are used.
        for (size_t i = 1; i < blown.Voxels.size(); i += 2)
            cuts.push_back(blown.Voxels[i].ArrayPosition);
        co_await EndOfFrame();
        // The part can also disappear during the wait between the blast and the disconnecting.
        if (!part)
            continue;
        // The origin travels as a Ref and enters the blow only after the wait, so a character
        // destroyed in the meantime arrives as null.
        blow.DamageOrigin = damageOrigin;
        part->DisconnectSegmentsAfterCut(cuts, blow, impactDirection, true);
    }
}

} // namespace tarnwick
