#include "story/space/Asteroid.h"
#include "combat/effects/AttackManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/physics/RigidBody.h"
#include "engine/ui/FollowWorldPosition.h"
#include "flow/GameModeManager.h"
#include "robot/body/MechBodyPart.h"
#include "robot/character/Character.h"
#include "story/CutSceneManager.h"
#include "story/space/SpaceCombatManager.h"
#include "story/space/weapons/BattleCruiserMissile.h"
#include "ui/GameUIRoot.h"

namespace tarnwick
{

void Asteroid::Describe(TypeOf<Asteroid>& type)
{
    type.Field("Body", &Asteroid::Body);
    type.Field("LocationUIMarkerTemplate", &Asteroid::LocationUIMarkerTemplate);
    type.Field("LocationMarkerWorldOffset", &Asteroid::LocationMarkerWorldOffset);
}

void Asteroid::OnCreated() { _rigidbody = Find<RigidBody>(); }

void Asteroid::OnStarted()
{
    if (GameModeManager::IsInLevelEditorOrTakingScreenshots() || !_rigidbody)
        return;
    _rigidbody->SetKinematic(!Body->CanBeDamaged);
    Body->BodyPartDamaged.Add(this, &Asteroid::onBodyDamaged);
}

void Asteroid::onBodyDamaged(int, const Vector3&, Character*, DamageSourceType)
{
    _hasTakenDamage = true;
    DestroyLocationMarker();
    DispatchEvent(GlobalEvents::AsteroidDamaged);
}

void Asteroid::SetCanTakeDamage(bool value)
{
    if (Body)
        Body->CanBeDamaged = value;
    // A ship could push it out of reach before anybody can hit it, or among others that must be hit first.
    if (_rigidbody && !GameModeManager::IsInLevelEditorOrTakingScreenshots())
        _rigidbody->SetKinematic(!value);
}

void Asteroid::TryCreateLocationMarker()
{
    if (_locationMarker || !LocationUIMarkerTemplate || GameModeManager::IsInLevelEditorOrTakingScreenshots() ||
        CutSceneManager::Instance()->IsInCutscene())
        return;
    TheLog().Message("TryCreateLocationMarker " + Name());
    FollowWorldTransform& marker =
        App::Current().World.Instantiate(*LocationUIMarkerTemplate, *GameUIRoot::Instance()->InstantiatedUIObject);
    marker.TargetTransform = Self();
    marker.WorldPositionOffset = LocationMarkerWorldOffset * Self().LocalScale().Y;
    _locationMarker = marker;
    SpaceCombatManager::Instance()->AddAsteroidThatCanBeTargeted(*this);
}

void Asteroid::DestroyLocationMarker()
{
    if (!_locationMarker)
        return;
    TheLog().Message("DestroyLocationMarker " + Name());
    _locationMarker->Self().Destroy();
    _locationMarker = nullptr;
    if (SpaceCombatManager* space = SpaceCombatManager::Instance())
        space->RemoveAsteroidThatCanBeTargeted(*this);
}

void Asteroid::OnHitByMissile(BattleCruiserMissile& missile)
{
    if (!Body || !Body->CanBeDamaged)
        return;
    constexpr int pieces = 3;
    Body->CrackVolumeAround(
        missile.Position(), missile.GetVelocity().Unit(),
        {AttackManager::Instance()->GetNextAttackID(), missile.GetOwner(), DamageSourceType::BattleCruiserMissile},
        pieces, nullptr);
}

void Asteroid::OnDisabled() { DestroyLocationMarker(); }

void Asteroid::OnDestroyed() { DestroyLocationMarker(); }

} // namespace tarnwick
