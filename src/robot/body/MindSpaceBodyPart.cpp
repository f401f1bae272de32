/*
 * Turns every kind of hit on a part into the same result: the cut, stab, crack and fire handlers
 * only work out a direction and pass it to tryExplodeBodyPart, which severs the part and reports
 * the damage. The detaching walks down `_childBodyParts`, to which children add themselves in
 * OnCreated, and `_isDisconnectedFromBody` marks the parts it has dealt with. UpdateMe does what
 * has to wait: it breaks up a dead robot after a delay and destroys severed parts when their time
 * is up.
 */
#include "robot/body/MindSpaceBodyPart.h"
#include "combat/effects/AttackManager.h"
#include "core/audio/AudioLibrary.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/MeshRenderer.h"
#include "flow/LevelSpecificWorldRoot.h"
#include "robot/character/FirstPersonMover.h"

namespace tarnwick
{

void MindSpaceBodyPart::Describe(TypeOf<MindSpaceBodyPart>& type)
{
    type.Base<BaseBodyPart>();
    type.Field("ParentBodyPart", &MindSpaceBodyPart::ParentBodyPart);
    type.Field("TakingDamageMaterial", &MindSpaceBodyPart::TakingDamageMaterial);
    type.Field("WaitBeforeDestroy", &MindSpaceBodyPart::WaitBeforeDestroy);
    type.Field("DeathDetachWaitTime", &MindSpaceBodyPart::DeathDetachWaitTime);
}

void MindSpaceBodyPart::OnCreated()
{
    BaseBodyPart::OnCreated();
    _collider = Find<Collider>();
    _renderer = Find<MeshRenderer>();
    if (_renderer)
        _originalMaterial = _renderer->Material;
    if (ParentBodyPart)
        ParentBodyPart->AddChildBodyPart(*this);
}

// --- Hits ---

bool MindSpaceBodyPart::TryCutVolume(const SweptEdge& edge, const Blow& blow, bool, const FireSpreadDefinition*, bool)
{
    // The movements of both ends of the edge are added to get the direction. If one end moves by
    // (1, 0, 0) and the other by (3, 0, 0), the sum (4, 0, 0) is scaled to (1, 0, 0).
    return tryExplodeBodyPart((edge.New1 - edge.Last1 + edge.New2 - edge.Last2).Unit(), blow, true);
}

bool MindSpaceBodyPart::TryStabVolume(const Vector3& lastWorldPosition, const Vector3& newWorldPosition,
                                      const Blow& blow, int, FireType, bool)
{
    return tryExplodeBodyPart((newWorldPosition - lastWorldPosition).Unit(), blow, true);
}

void MindSpaceBodyPart::CrackVolumeAround(const Vector3&, const Vector3& impactDirection, const Blow& blow, int,
                                          const FireSpreadDefinition*, int, std::optional<CubelithPoint>)
{
    tryExplodeBodyPart(impactDirection, blow, true);
}

void MindSpaceBodyPart::TrySetOnFire(const Vector3& worldPosition, const FireSpreadDefinition*,
                                     DamageSourceType damageSourceType)
{
    // The part is pushed away from the fire. The blow names no origin, so no attacker is credited.
    tryExplodeBodyPart((Position() - worldPosition).Unit(), {-1, nullptr, damageSourceType}, false);
}

bool MindSpaceBodyPart::tryExplodeBodyPart(const Vector3& impactDirection, const Blow& blow, bool knockbackOnImpact)
{
    // Null if the blow has no origin or comes from something other than a FirstPersonMover. The
    // permission check then runs without an attacker.
    const Character* attacker = dynamic_cast<FirstPersonMover*>(blow.DamageOrigin);
    if (!CanBeDamaged || _isDisconnectedFromBody || !IsAllowedToCalculateDamage(attacker, false))
        return false;
    // Fetched while the part still hangs on the robot, because detaching moves it to the level's
    // root.
    const Ref<Character> robot = GetOwner();
    _lastDamagedByAttackID = blow.AttackID;
    _numTimesCut = 1;
    // Has to come before the detaching, which clears ParentBodyPart. Otherwise the parent would go
    // on listing this part, and HasAnyConnectionToChildBodyParts would still count it.
    if (ParentBodyPart)
        std::erase(ParentBodyPart->_childBodyParts, this);
    Start(blink());
    std::vector<Ref<BaseBodyPart>> disconnected;
    DetachSelfAndChildrenFromParent(impactDirection, &disconnected);
    BodyPartDamaged(blow.AttackID, impactDirection, blow.DamageOrigin, blow.DamageSourceType);
    // The list now holds this part first and then its descendants, each parent before its
    // children. A robot that is dead by now is not told.
    if (robot && robot->IsAlive())
        robot->OnBodyPartsDamaged(*this, disconnected, impactDirection, blow.AttackID, knockbackOnImpact,
                                  blow.DamageOrigin, blow.DamageSourceType);
    return true;
}

Routine MindSpaceBodyPart::blink()
{
    constexpr double phase = 0.07;
    if (!_renderer)
        co_return;
    for (int i = 0; i < 4; ++i)
    {
        _renderer->Material = TakingDamageMaterial;
        co_await Seconds(phase);
        _renderer->Material = _originalMaterial;
        co_await Seconds(phase);
    }
}

const std::vector<AudioClipDefinition>* MindSpaceBodyPart::GetSwordHitSoundOverrides() const
{
    return &AudioLibrary::Instance()->MindSpaceSwordImpact;
}

const std::vector<AudioClipDefinition>* MindSpaceBodyPart::GetHammerHitSoundOverrides() const
{
    return &AudioLibrary::Instance()->MindSpaceHammerImpact;
}

// --- Coming off ---

void MindSpaceBodyPart::DetachSelfAndChildrenFromParent(const Vector3& impactDirection,
                                                        std::vector<Ref<BaseBodyPart>>* disconnectedBodyParts)
{
    // A part can be reached twice, for example by its own death timer and later through its
    // parent's list. The first time counts, so its speed and lifetime are not drawn again.
    if (_isDisconnectedFromBody)
        return;
    _isDisconnectedFromBody = true;
    _timeToDestroy = Time().Now + WaitBeforeDestroy.GetRandomValue();
    ParentBodyPart = nullptr;
    Self().SetParent(LevelSpecificWorldRoot::Root());
    RigidBody* body = Find<RigidBody>();
    if (!body)
        body = &Self().Add<RigidBody>();
    body->SetKinematic(false);
    // With a direction of (1, 0, 0) and a draw of 10, the part flies off at (10, 5, 0). Each
    // descendant draws its own number and has its own body, so the pieces of a limb separate.
    body->SetVelocity(impactDirection * Chance().Float(5, 15) + Vector3(0, 5, 0));
    MakeBodyPartSolidOnDeath();
    if (disconnectedBodyParts)
        disconnectedBodyParts->emplace_back(*this);
    // The list is emptied before the recursion, so the loop runs over a vector that nothing else
    // can change, and this part no longer counts as connected to its children.
    for (const Ref<MindSpaceBodyPart>& child : std::exchange(_childBodyParts, {}))
        if (child)
            child->DetachSelfAndChildrenFromParent(impactDirection, disconnectedBodyParts);
    if (IsProtectedByArmor())
        DestroyArmor(impactDirection);
}

void MindSpaceBodyPart::MakeBodyPartSolidOnDeath()
{
    // A trigger reports contacts but stops nothing, so a severed part that stayed one would fall
    // through the ground.
    if (_collider)
        _collider->SetTrigger(false);
}

void MindSpaceBodyPart::UpdateMe()
{
    // The owner is looked up in each update until there is one, and the listener is then added
    // once. It only notes a time; the detaching happens in a later update.
    if (Character* owner = _hasAddedDeathListener ? nullptr : GetOwner())
    {
        _hasAddedDeathListener = true;
        owner->AddDeathListener({*this, [this] { _timeToDetachFromOwner = Time().Now + DeathDetachWaitTime; }});
    }
    if (_isDisconnectedFromBody && Time().Now > _timeToDestroy)
    {
        AttackManager::Instance()->CreateMindSpaceCubeVFX(Position(), _renderer ? _renderer->Material : nullptr);
        Self().Destroy();
        return;
    }
    // The initial -1 means that no death has been reported yet.
    if (_timeToDetachFromOwner <= 0 || _isDisconnectedFromBody || Time().Now <= _timeToDetachFromOwner)
        return;
    const float x = Chance().Float(-0.2f, 0.2f), z = Chance().Float(-0.2f, 0.2f);
    // This direction is much shorter than a unit vector, so the parts slump instead of shooting
    // away: the upward speed is 0.2 * (5 to 15) + 5, which is 6 to 8, and the speed along X or Z
    // is at most 3.
    DetachSelfAndChildrenFromParent({x, 0.2f, z}, nullptr);
}

// --- Structure ---

BaseBodyPart* MindSpaceBodyPart::GetRootParent() { return ParentBodyPart ? ParentBodyPart->GetRootParent() : this; }

// Only the topmost part is compared with `root`, so a part halfway up the chain gives false. A
// severed part has no parent and is therefore connected only to itself.
bool MindSpaceBodyPart::IsConnectedToRootParent(const BaseBodyPart* root) const
{
    return ParentBodyPart ? ParentBodyPart->IsConnectedToRootParent(root) : root == this;
}

std::optional<Vector3> MindSpaceBodyPart::GetWorldPositionOfMinLocalY() const
{
    return _collider ? std::optional(_collider->Box().Min) : std::nullopt;
}

std::optional<Vector3> MindSpaceBodyPart::GetLocalPositionOfMinLocalY() const
{
    const std::optional<Vector3> lowest = GetWorldPositionOfMinLocalY();
    return lowest ? std::optional(Self().PointToLocal(*lowest)) : std::nullopt;
}

// --- Armour ---

bool MindSpaceBodyPart::CanApplyArmorPiece(const ArmorPiece& armorPiece) const
{
    return PartType != MechBodyPartType::Weapon && BaseBodyPart::CanApplyArmorPiece(armorPiece);
}

std::vector<BaseBodyPart*> MindSpaceBodyPart::getChildBodyPartsThatCouldTakeHitToArmor() const
{
    std::vector<BaseBodyPart*> covering;
    for (MindSpaceBodyPart* child : _childBodyParts)
        if (child && child->IsArmorProtectingParent())
            covering.push_back(child);
    return covering;
}

bool MindSpaceBodyPart::hasChildProtectingParentWithArmor() const
{
    return !getChildBodyPartsThatCouldTakeHitToArmor().empty();
}

} // namespace tarnwick
