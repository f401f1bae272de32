#include "combat/weapons/MeleeImpactArea.h"
#include "combat/PeerRole.h"
#include "combat/effects/AttackManager.h"
#include "combat/weapons/SwordBlockArea.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "core/audio/WorldAudioSource.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/util/PhysicsManager.h"
#include "core/util/Tags.h"
#include "editor/LevelEditorScreenshotManager.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "flow/GameModeManager.h"
#include "match/MultiplayerDamageManager.h"
#include "robot/body/MechBodyPart.h"
#include "robot/character/FirstPersonMover.h"
#include "upgrades/ArmorManager.h"

namespace tarnwick
{

namespace
{
bool isAmong(const std::vector<Ref<Character>>& robots, const Character* robot)
{
    return robot && std::find(robots.begin(), robots.end(), robot) != robots.end();
}

SwordBlockArea* blockAreaOf(const Collider& collider)
{
    if (SwordBlockArea* own = collider.Find<SwordBlockArea>())
        return own;
    const RigidBody* body = collider.Body();
    return body ? body->Find<SwordBlockArea>() : Found<SwordBlockArea>();
}

bool isProofAgainstLevels(const BaseBodyPart& bodyPart)
{
    const auto* part = dynamic_cast<const MechBodyPart*>(&bodyPart);
    return part && !part->CanBeDamagedByEnvironment;
}
} // namespace

void MeleeImpactArea::Describe(TypeOf<MeleeImpactArea>& type)
{
    type.Field("DamageSourceType", &MeleeImpactArea::DamageSourceType);
    type.Field("StartEnabled", &MeleeImpactArea::StartEnabled);
    type.Field("IsEnvironmentBlade", &MeleeImpactArea::IsEnvironmentBlade);
    type.Field("DontCutPiecesAbove", &MeleeImpactArea::DontCutPiecesAbove);
    type.Field("OnlyDamageOncePerAttackID", &MeleeImpactArea::OnlyDamageOncePerAttackID);
    type.Field("DontCutAfterDeflection", &MeleeImpactArea::DontCutAfterDeflection);
    type.Field("IgnoreArmor", &MeleeImpactArea::IgnoreArmor);
    type.Field("BypassBlockAreaForType", &MeleeImpactArea::BypassBlockAreaForType);
}

void MeleeImpactArea::OnCreated() { _collider = Find<Collider>(); }

void MeleeImpactArea::OnStarted()
{
    if (StartEnabled && !LevelEditorScreenshotManager::IsTakingScreenshots())
        SetDamageActive(true);
}

void MeleeImpactArea::SetOwner(FirstPersonMover& owner)
{
    _owner = owner;
    AddImmuneCharacter(owner);
    SetDamageOrigin(&owner);
}

FirstPersonMover* MeleeImpactArea::GetOwner() const { return _owner; }

void MeleeImpactArea::AddImmuneCharacter(Character& character)
{
    if (!isAmong(_immuneCharacters, &character))
        _immuneCharacters.emplace_back(character);
}

void MeleeImpactArea::RemoveImmuneCharacter(Character& character) { std::erase(_immuneCharacters, &character); }
void MeleeImpactArea::SetDamageOrigin(Character* character) { _damageOrigin = character; }

DamageSourceType MeleeImpactArea::GetDamageSourceType() const
{
    return _overrideDamageSourceType != tarnwick::DamageSourceType::None ? _overrideDamageSourceType : DamageSourceType;
}

void MeleeImpactArea::SetIsEMPDamage(bool value, float empStunDuration)
{
    _isEMPDamage = value;
    _empStunDuration = empStunDuration;
}

void MeleeImpactArea::SetDamageActive(bool value)
{
    _isDamageActive = value;
    _touched.clear();
    _potentialBlockAreaCollision = nullptr;
    _framesSinceBlockAreaTouched = 0;
    if (_collider)
        _collider->SetEnabled(value);
    if (value)
        _attackID = AttackManager::Instance()->GetNextAttackID();
}

void MeleeImpactArea::TemporarilyDisableCutting(float timeToWait)
{
    _cuttingDisabledUntilTime = Time().Now + timeToWait;
}

Blow MeleeImpactArea::blow() const { return {_attackID, _damageOrigin, GetDamageSourceType()}; }

bool MeleeImpactArea::isAllowedToDamage(const BaseBodyPart& bodyPart, bool allowClientForAliveCharacter) const
{
    return bodyPart.IsAllowedToCalculateDamage(_damageOrigin ? _damageOrigin->As<FirstPersonMover>() : nullptr,
                                               allowClientForAliveCharacter);
}

// Collecting contacts.

bool MeleeImpactArea::isNoticed(const Collider& other) const
{
    return _isDamageActive && other.Self().Tag != Tags::Environment && !GameModeManager::IsInLevelEditor();
}

void MeleeImpactArea::OnTriggerEnter(Collider& other)
{
    if (!isNoticed(other))
        return;
    if (SwordBlockArea* block = blockAreaOf(other);
        block && (!_owner || block->GetOwner() != GetOwner()) && !block->IsWeaponType(BypassBlockAreaForType))
    {
        _potentialBlockAreaCollision = block;
        _framesSinceBlockAreaTouched = 0;
    }
    touch(other);
}

// Uses ticks instead of frames, so that a swing cuts the same voxels on every screen.
void MeleeImpactArea::OnTriggerStay(Collider& other)
{
    if (isNoticed(other))
        touch(other);
}

void MeleeImpactArea::touch(const Collider& other)
{
    BaseBodyPart* part = MechBodyPart::TryGetFromCollider(other);
    if (!part)
        part = other.Find<BaseBodyPart>();
    if (!part || isAmong(_immuneCharacters, part->GetOwner()))
        return;
    const auto known =
        std::ranges::find_if(_touched, [&](const Touched& touched) { return touched.Part.Get() == part; });
    if (known == _touched.end())
        _touched.push_back({*part, 0});
    else
        known->TicksSince = 0;
}

void MeleeImpactArea::forgetOldContacts()
{
    constexpr int ticksToForgetParts = 3, ticksToForgetBlock = 10;
    for (Touched& touched : _touched)
        ++touched.TicksSince;
    std::erase_if(_touched, [](const Touched& touched) { return touched.TicksSince >= ticksToForgetParts; });
    if (_potentialBlockAreaCollision && ++_framesSinceBlockAreaTouched >= ticksToForgetBlock)
    {
        _potentialBlockAreaCollision = nullptr;
        _framesSinceBlockAreaTouched = 0;
    }
}

// Dealing damage. Anything called here can end the attack, which clears the list.

void MeleeImpactArea::OnPhysicsStep()
{
    if (_isDamageActive && Time().Now > _cuttingDisabledUntilTime)
    {
        OnBodyPartDamageEvaluationStarted();
        spareWhoIsBehindWall();
        if (tryHitShield() || tryHitBlockArea() || (!IgnoreArmor && tryHitArmor()))
            return;
        hitBodyParts();
    }
    forgetOldContacts();
    OnBodyPartDamageEvaluationEnded();
}

bool MeleeImpactArea::IsBehindWall(const Vector3& place, const FirstPersonMover& striker)
{
    const Vector3 chest = striker.GetCenterOfChestPosition(), eyes = chest + (chest - striker.Position()) * 0.5f;
    return PhysicsManager::FindWallOrFloor(Cast::Between(chest, place)) &&
           PhysicsManager::FindWallOrFloor(Cast::Between(eyes, place));
}

bool MeleeImpactArea::IsBehindWall(const FirstPersonMover& robot, const FirstPersonMover& striker)
{
    const float halfWidth = robot.CollisionRadius * robot.Self().WorldScale().X * 0.75f;
    const Vector3 chest = robot.GetCenterOfChestPosition(),
                  side = Cross(Vector3::Up(), chest - striker.Position()).Unit() * halfWidth;
    return IsBehindWall(chest, striker) && IsBehindWall(chest - side, striker) && IsBehindWall(chest + side, striker);
}

/// A wall does not throw back a weapon that is already in it when the blow begins, but it protects whoever is behind.
/// Lasers end at walls by themselves.
void MeleeImpactArea::spareWhoIsBehindWall()
{
    if (!_owner || _touched.empty() || DamageSourceType == tarnwick::DamageSourceType::Laser ||
        !IsBehindWall(_collider->Box().Centre(), *_owner))
        return;
    std::erase_if(_touched,
                  [&](const Touched& touched)
                  {
                      const BaseBodyPart* part = touched.Part;
                      const FirstPersonMover* robot =
                          part ? part->FindAbove<FirstPersonMover>() : Found<FirstPersonMover>();
                      return robot && IsBehindWall(*robot, *_owner);
                  });
}

bool MeleeImpactArea::tryHitShield()
{
    for (size_t i = 0; i < _touched.size(); ++i)
    {
        BaseBodyPart* part = _touched[i].Part;
        SwordBlockArea* block = part ? part->GetSwordBlockArea().Get() : nullptr;
        const MechBodyPart* shield = block && block->Self().IsActive() ? block->ShieldingBodyPart.Get() : nullptr;
        if (!shield || !shield->CanBeDamaged ||
            (OnlyDamageOncePerAttackID && shield->GetLastDamageByAttackID() == _attackID) || !tryDamageBodyPart(*part))
            continue;
        block->TryProcessBlockCollision(*this, GetImpactDirection(nullptr));
        return true;
    }
    return false;
}

bool MeleeImpactArea::tryHitBlockArea()
{
    SwordBlockArea* block = _potentialBlockAreaCollision;
    // A blade that has since been dropped or put away cannot parry. If the attack goes on, because the blade's robot
    // staggers or has never learned to parry, it also hits what is behind the blade.
    return block && block->Self().IsActive() && !block->ShieldingBodyPart &&
           DidHitAreaIntersectWithBlockAreaLastFrame(*block) &&
           block->TryProcessBlockCollision(*this, GetImpactDirection(nullptr)) && !_isDamageActive;
}

bool MeleeImpactArea::tryHitArmor()
{
    const auto covered = std::ranges::find_if(_touched,
                                              [&](const Touched& touched)
                                              {
                                                  const BaseBodyPart* part = touched.Part;
                                                  return part && part->IsProtectedByArmor() &&
                                                         isAllowedToDamage(*part, canClientCalculateDamage()) &&
                                                         wouldAttackDamageBodyPart(*part);
                                              });
    if (covered == _touched.end())
        return false;
    BaseBodyPart& part = *covered->Part;
    const Vector3 direction = GetImpactDirection(&part);
    Character* victim = part.GetOwner();
    if (!_isEMPDamage)
        destroyArmorForBodyPartAndDispatchMultiplayerEvent(part, direction, knocksDownThroughArmor());
    else if (victim)
        destroyAllArmor(part, *victim, direction);
    if (_owner)
        _owner->OnWeaponCollidedWithArmor(direction);
    if (victim && !victim->IsDetached())
    {
        if (_isEMPDamage)
            victim->SetStunned(_empStunDuration);
        onArmorDestroyedForCharacter(*victim, direction, part);
    }
    _armorCollisionCallback();
    if (IsEnvironmentBlade)
    {
        constexpr float rest = 2;
        _touched.clear();
        TemporarilyDisableCutting(rest);
        DispatchEvent(GlobalEvents::EnvironmentBladeFailedToCut);
    }
    return true;
}

void MeleeImpactArea::destroyArmorForBodyPartAndDispatchMultiplayerEvent(BaseBodyPart& bodyPart,
                                                                         const Vector3& direction,
                                                                         bool sendFallingFromHammer)
{
    bodyPart.DestroyArmor(direction);
    if (CurrentPeerRole() != PeerRole::Alone)
        MultiplayerDamageManager::Instance()->DispatchMultiplayerDestroyArmorEvent(
            bodyPart, bodyPart.GetOwner(), direction, GetOwner(), sendFallingFromHammer);
}

void MeleeImpactArea::destroyAllArmor(BaseBodyPart& bodyPart, Character& victim, const Vector3& direction)
{
    const PeerRole role = CurrentPeerRole();
    // In other modes the server sees the blow itself. It knows the weapon, and destroys the rest of the armour too.
    if (role == PeerRole::Client && GameModeManager::IsCoop())
        MultiplayerDamageManager::Instance()->DispatchMultiplayerDestroyArmorEvent(
            bodyPart, &victim, direction, GetOwner(), knocksDownThroughArmor());
    victim.DestroyAllArmor(direction);
    if (role == PeerRole::Server)
        return ArmorManager::Instance()->DispatchMultiplayerDestroyAllArmorFromEMPEvent(bodyPart, victim, direction,
                                                                                        GetOwner());
    AttackManager::Instance()->CreateEMPExplosionVFX(bodyPart.Position() - direction * 0.1f);
    AudioManager::Instance()->PlayAt("ArmorDestroyed", bodyPart.Position());
}

bool MeleeImpactArea::mayHit(const BaseBodyPart& bodyPart, const Character* robot) const
{
    return bodyPart.CanBeDamaged && !(OnlyDamageOncePerAttackID && bodyPart.GetLastDamageByAttackID() == _attackID) &&
           !(DontCutPiecesAbove >= 0 && !robot && bodyPart.GetNumTimesCut() >= DontCutPiecesAbove) &&
           !(DontCutAfterDeflection && robot && robot->WasAttackIDJustDeflected(_attackID));
}

void MeleeImpactArea::hitBodyParts()
{
    std::vector<Ref<Character>> struck;
    bool hasHit = false;
    for (size_t i = 0; i < _touched.size(); ++i)
    {
        BaseBodyPart* part = _touched[i].Part;
        // Read before the hit, which can cut the part off.
        Character* robot = part ? part->FindAbove<Character>() : Found<Character>();
        if (part && IsEnvironmentBlade && isProofAgainstLevels(*part))
        {
            if (robot)
                DispatchEvent(GlobalEvents::EnvironmentBladeFailedToCut);
            continue;
        }
        if (!part || !mayHit(*part, robot) || !tryDamageBodyPart(*part))
            continue;
        if (robot && !isAmong(struck, robot))
            struck.emplace_back(*robot);
        if (!robot && _owner && _owner->IsMainPlayer())
            DispatchEvent(GlobalEvents::PlayerAttackedGarbage, _attackID);
        if (AttackManager::Instance()->IsFirstReportOfHit(blow(), robot))
            TryPlayImpactSoundForAttackID(_attackID, *part, robot);
        hasHit = true;
        DamagedBodyPart(*part);
    }
    if (hasHit)
        onHitAnything();
    for (const Ref<Character>& robot : struck)
        if (robot)
        {
            if (FirstPersonMover* humanoid = robot->As<FirstPersonMover>())
                humanoid->TrackAttackIDLanded(_attackID);
            if (_isEMPDamage)
                robot->SetStunned(_empStunDuration);
            onStruckOpponent(*robot);
        }
}

// Sounds.

bool MeleeImpactArea::TryPlayImpactSoundForAttackID(int attackID, BaseBodyPart& bodyPartHit, Character* limbOwner)
{
    std::vector<Ref<Character>>& heard = _playedSoundForTheseLimbOwners;
    // In a match, IsFirstReportOfHit decides, because ids of several peers can be equal.
    if (std::exchange(_lastAttackIDPlayedSoundFor, attackID) != attackID || CurrentPeerRole() != PeerRole::Alone)
        heard.clear();
    else if (!limbOwner || isAmong(heard, limbOwner))
        return false;
    if (limbOwner)
        heard.emplace_back(*limbOwner);
    AudioManager& sounds = *AudioManager::Instance();
    Object& at = bodyPartHit.Self();
    if (const Sounds& primary = GetPrimaryImpactSounds(bodyPartHit); !primary.empty())
        if (WorldAudioSource* impact = sounds.PlayClipAtTransform(primary, at))
            impact->SetDopplerLevel(0);
    if (_fireSpreadDefinition)
        sounds.PlayOn("FireSwordImpactsCrunch", at);
    if (const Sounds& secondary = GetSecondaryImpactSounds(); !secondary.empty())
        sounds.PlayClipAtTransform(secondary, at);
    onPlaySoundForBodyPart(bodyPartHit);
    return true;
}

const MeleeImpactArea::Sounds& MeleeImpactArea::silence()
{
    static const Sounds none;
    return none;
}

const MeleeImpactArea::Sounds& MeleeImpactArea::GetPrimaryImpactSounds(const BaseBodyPart& bodyPart) const
{
    if (const Sounds* own = bodyPart.GetSwordHitSoundOverrides(); own && !own->empty())
        return *own;
    const AudioLibrary& library = *AudioLibrary::Instance();
    return _fireSpreadDefinition ? library.FireSwordImpacts : library.SwordImpacts;
}

const MeleeImpactArea::Sounds& MeleeImpactArea::GetSecondaryImpactSounds() const
{
    return _fireSpreadDefinition ? AudioLibrary::Instance()->FireSwordImpactsSecondary : silence();
}

} // namespace tarnwick
