/*
 * Lets objects in a level change gravity, the way robots walk and their weight, for everything at
 * once instead of for one object. SpacewalkActivator acts immediately when an animation calls it.
 * The other two only set _needsUpdate when a value changes, write to PhysicsManager in their next
 * frame step, and put the normal values back when disabled. SpacewalkActivator and
 * SetGarbageGravity go through the same gravity override.
 */
#include "level/props/LevelGravity.h"
#include "ai/CharacterTracker.h"
#include "core/util/PhysicsManager.h"
#include "flow/GameModeManager.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "robot/body/SeveredVolumeGenerator.h"
#include "robot/character/FirstPersonMover.h"

namespace tarnwick
{

namespace
{
// Reaches only robots that are alive at the time of the call; one that spawns later is not changed
// by it.
void setAllOnMagBoots(bool areOn)
{
    constexpr float slowness = 0.7f;
    const CharacterTracker* tracker = CharacterTracker::Instance();
    if (!tracker)
        return;
    for (Character* robot : tracker->GetAllLivingCharacters())
        if (FirstPersonMover* humanoid = robot ? robot->As<FirstPersonMover>() : nullptr)
        {
            // A MaxSpeed of 10 becomes 7 with the boots and 10 without them. The run animation
            // gets the same factor, so that the steps fit the speed.
            const float pace = areOn ? slowness : 1;
            humanoid->SetIsUsingMagBoots(areOn);
            humanoid->OverrideBaseMoveSpeed(pace * humanoid->MaxSpeed);
            humanoid->SetRunAnimationSpeedMultiplier(pace);
        }
}

void setImpactVelocityCancelled(bool value)
{
    if (SeveredVolumeGenerator* pieces = SeveredVolumeGenerator::Instance())
        pieces->SetImpactVelocityCancelled(value);
}
} // namespace

// --- Space walks ---

void SpacewalkActivator::Describe(TypeOf<SpacewalkActivator>& type)
{
    type.Field("CancelBodyPartImpactVelocity", &SpacewalkActivator::CancelBodyPartImpactVelocity)
        .IncludeInLevelEditor();
    type.Method("Activate", &SpacewalkActivator::Activate).CallFromAnimation();
    type.Method("Deactivate", &SpacewalkActivator::Deactivate).CallFromAnimation();
}

void SpacewalkActivator::Activate()
{
    if (!GameModeManager::SupportsSpaceWalks())
        return;
    PhysicsManager::Instance()->OverrideRigidbodyGravity({});
    setAllOnMagBoots(true);
    // The setting matters only here. Deactivate always lifts the cancelling, so it does no harm if
    // the setting changes in between.
    if (CancelBodyPartImpactVelocity)
        setImpactVelocityCancelled(true);
    _hasActivated = true;
}

void SpacewalkActivator::Deactivate()
{
    // Without a space walk of its own, this must not touch gravity or speeds, which something else
    // may have set.
    if (!_hasActivated || !GameModeManager::SupportsSpaceWalks())
        return;
    _hasActivated = false;
    if (PhysicsManager* physics = PhysicsManager::Instance())
        physics->RestoreRigidBodyGravity();
    setAllOnMagBoots(false);
    setImpactVelocityCancelled(false);
}

// --- Gravity ---

void SetGarbageGravity::Describe(TypeOf<SetGarbageGravity>& type)
{
    type.Field("GarbageGravityX", &SetGarbageGravity::GarbageGravityX).IncludeInLevelEditor({.CanBeAnimated = true});
    type.Field("GarbageGravityY", &SetGarbageGravity::GarbageGravityY).IncludeInLevelEditor({.CanBeAnimated = true});
    type.Field("GarbageGravityZ", &SetGarbageGravity::GarbageGravityZ).IncludeInLevelEditor({.CanBeAnimated = true});
    type.Field("OverrideGravity", &SetGarbageGravity::OverrideGravity).IncludeInLevelEditor({.CanBeAnimated = true});
}

void SetGarbageGravity::OnStarted()
{
    if (GameModeManager::IsInLevelEditorOrTakingScreenshots())
        return;
    if (ObjectPlacedInLevel* placed = Find<ObjectPlacedInLevel>())
    {
        placed->AddFloatValueAnimationChangedListener({this, &SetGarbageGravity::onValueAnimated});
        placed->AddBoolValueAnimationChangedListener({this, &SetGarbageGravity::onValueAnimated});
    }
    // Applies the stored values once, even if no animation ever changes them.
    _needsUpdate = true;
}

void SetGarbageGravity::OnFrame()
{
    // Several values can be animated in the same frame; the flag turns them into a single write.
    if (!std::exchange(_needsUpdate, false))
        return;
    PhysicsManager& physics = *PhysicsManager::Instance();
    // The fields are multiples of the default strength. If the default Y is -10, a GarbageGravityY
    // of -0.5 gives -5. Thanks to std::abs, the sign of the field alone decides the direction, and
    // negative means down.
    if (OverrideGravity)
        physics.OverrideRigidbodyGravity(Vector3(GarbageGravityX, GarbageGravityY, GarbageGravityZ) *
                                         std::abs(physics.GetDefaultGravity().Y));
    else
        physics.RestoreRigidBodyGravity();
}

void SetGarbageGravity::OnDisabled()
{
    if (PhysicsManager* physics = PhysicsManager::Instance())
        physics->RestoreRigidBodyGravity();
}

// --- The weight of robots ---

void SetRobotWeight::Describe(TypeOf<SetRobotWeight>& type)
{
    type.Field("Weight", &SetRobotWeight::Weight).IncludeInLevelEditor({.MinValue = 0.1f, .CanBeAnimated = true});
}

void SetRobotWeight::OnStarted()
{
    if (ObjectPlacedInLevel* placed = Find<ObjectPlacedInLevel>())
        placed->AddFloatValueAnimationChangedListener(
            Callback<const std::string&>(*this, [this](const std::string&) { _needsUpdate = true; }));
    _needsUpdate = true;
}

// The exchange comes first in the condition, so the flag is also cleared in the editor, where
// nothing is written. Whatever value arrives, the lower limit holds: 0 and -2 both become 0.1.
void SetRobotWeight::OnFrame()
{
    // Without any weight, robots would never come down again.
    if (std::exchange(_needsUpdate, false) && !GameModeManager::IsInLevelEditorOrTakingScreenshots())
        PhysicsManager::Instance()->SetRobotWeight(std::max(Weight, 0.1f));
}

void SetRobotWeight::OnDisabled()
{
    // Goes back to 1, not to the weight that applied before this component started.
    if (PhysicsManager* physics = PhysicsManager::Instance())
        physics->SetRobotWeight(1);
}

} // namespace tarnwick
