#include "ai/AIController.h"
#include "ai/CharacterTracker.h"
#include "combat/effects/AttackManager.h"
#include "combat/effects/FireManager.h"
#include "combat/weapons/HammerImpactMeleeArea.h"
#include "core/audio/AudioManager.h"
#include "core/foundation/TimeManager.h"
#include "engine/audio/SoundSource.h"
#include "engine/physics/RigidBody.h"
#include "engine/session/Session.h"
#include "match/MultiplayerDamageManager.h"
#include "net/schema/ArmourEvents.h"
#include "net/schema/DamageEvents.h"
#include "robot/body/DamageSerializationManager.h"
#include "robot/body/MechBodyPart.h"
#include "robot/character/FirstPersonMover.h"
#include "robot/character/PlayerCameraManager.h"
#include "story/garbage/GarbageTarget.h"
#include "upgrades/ArmorPiece.h"

namespace tarnwick
{

namespace
{
/// The player feels damage that is closer than this: time slows down, and their camera shakes.
constexpr float feltWoundDistance = 20;
constexpr float woundTimeScale = 0.7f, woundShake = 0.15f, woundSeconds = 0.3f;
/// How long the dead robots of a match stay known to all peers, so that the messages about their death and last damage
/// can arrive.
constexpr double secondsDeadInSession = 5;
} // namespace

// --- Body parts ---

bool Character::isChildTransformSeparateEntity(const Object& childTransform) const
{
    const Character* robot = childTransform.Find<Character>();
    return robot && robot != this;
}

std::vector<BaseBodyPart*> Character::GetAllBaseBodyParts() const
{
    if (!_cachedBaseBodyParts)
    {
        _cachedBaseBodyParts.emplace();
        Self().Walk(
            [this](const Object& object)
            {
                if (isChildTransformSeparateEntity(object))
                    return false;
                if (BaseBodyPart* part = object.Find<BaseBodyPart>())
                    _cachedBaseBodyParts->emplace_back(part);
                return true;
            });
    }
    std::vector<BaseBodyPart*> parts;
    parts.reserve(_cachedBaseBodyParts->size());
    for (BaseBodyPart* part : *_cachedBaseBodyParts)
        if (part)
            parts.push_back(part);
    return parts;
}

std::vector<MechBodyPart*> Character::GetAllBodyParts() const
{
    std::vector<MechBodyPart*> parts;
    for (BaseBodyPart* part : GetAllBaseBodyParts())
        if (MechBodyPart* ofVoxels = part->As<MechBodyPart>())
            parts.push_back(ofVoxels);
    return parts;
}

MechBodyPart* Character::GetBodyPart(const MechBodyPartID& partID) const
{
    for (MechBodyPart* part : GetAllBodyParts())
        if (part->GetBodyPartID() == partID)
            return part;
    return nullptr;
}

MechBodyPart* Character::GetBodyPart(const std::string& bodyPartName, MechBodyPartType bodyPartType) const
{
    return GetBodyPart(MechBodyPartID{bodyPartName, bodyPartType});
}

MechBodyPart* Character::GetBodyPart(MechBodyPartType partType) const
{
    for (MechBodyPart* part : GetAllBodyParts())
        if (part->PartType == partType)
            return part;
    return nullptr;
}

Object* Character::GetBodyPartParent(const std::string& bodyPartName) const { return Self().FindNamed(bodyPartName); }

bool Character::HasAttachedBodyPart(MechBodyPartType partType) const
{
    return std::ranges::any_of(GetAllBaseBodyParts(),
                               [partType](const BaseBodyPart* part) { return part->PartType == partType; });
}

std::vector<MechBodyPartID> Character::GetMissingBodyParts() const
{
    std::vector<MechBodyPartID> missing(_severedBodyParts.begin(), _severedBodyParts.end());
    std::erase_if(missing, [this](const MechBodyPartID& id) { return GetBodyPart(id); });
    return missing;
}

// --- Damage ---

void Character::OnBodyPartsDamaged(BaseBodyPart&, std::span<const Ref<BaseBodyPart>> disconnectedBodyParts,
                                   const Vector3&, int attackID, bool, Character*, DamageSourceType)
{
    if (!_isAlive)
        return;
    _cachedBaseBodyParts.reset(); // before the listeners, which may ask what is left
    for (const Ref<BaseBodyPart>& part : disconnectedBodyParts)
        if (part && part->GetOwner() == this) // otherwise, it is only a piece of one
            _severedBodyParts.insert(part->GetBodyPartID());
    if (!_damagedByAttackIDs.insert(attackID).second)
        return;
    if (IsMainPlayer() || CharacterTracker::Instance()->GetDistanceToPlayer(Position()) < feltWoundDistance)
    {
        TimeManager::Instance()->SetTimeScaleForSeconds(woundTimeScale, woundSeconds);
        PlayerCameraManager::Instance()->ShakeCamera(woundShake, woundSeconds);
    }
    _damagedListeners(disconnectedBodyParts);
}

void Character::ProcessDamageEvent(const BodyPartDamageEvent& damageEvent)
{
    if (MechBodyPart* part = GetBodyPart(damageEvent.BodyPartName, damageEvent.BodyPartType.As<MechBodyPartType>()))
        part->ProcessDamageEvent(damageEvent);
}

void Character::ProcessEarlierDamageEvent(const EarlierDamageEvent& earlierDamageEvent)
{
    const auto token = earlierDamageEvent.VoxelPositionsToken.Get();
    MechBodyPart* damaged =
        GetBodyPart(earlierDamageEvent.BodyPartName, earlierDamageEvent.BodyPartType.As<MechBodyPartType>());
    if (!damaged || !damaged->GetCurrentFrame() || !token)
        return;
    // No voxels mean that the whole part has come off.
    const std::vector<int32_t> voxels =
        token->VoxelPositions.empty() ? damaged->GetLivingVoxels() : token->VoxelPositions;
    const std::vector<Ref<MechBodyPart>> lost = damaged->LoseSilently(voxels);
    _cachedBaseBodyParts.reset();
    if (FirstPersonMover* humanoid = As<FirstPersonMover>())
        for (const Ref<MechBodyPart>& part : lost)
            humanoid->SetBodyPartDamaged(part->PartType);
}

void Character::ProcessHammerImpactEvent(const HammerImpactEvent& hammerImpactEvent)
{
    MechBodyPart* part =
        GetBodyPart(hammerImpactEvent.BodyPartName, hammerImpactEvent.BodyPartType.As<MechBodyPartType>());
    if (!part)
        return;
    if (!_damagedByAttackIDs.contains(hammerImpactEvent.AttackID))
        AttackManager::Instance()->CreateHammerHitEffectVFX(part->Position());
    const Ref<MechBodyPart> struck = *part;
    const size_t before = part->GetLivingVoxels().size();
    part->ProcessHammerImpactEvent(hammerImpactEvent);
    // Otherwise a client could let its robot fly with blows that strike nothing.
    if (!struck || struck->GetLivingVoxels().size() < before)
        HammerImpactMeleeArea::AddKnockBackVelocity(*this, hammerImpactEvent.ImpactDirection);
}

void Character::ProcessDestroyArmorEvent(const std::string& bodyPartName, MechBodyPartType bodyPartType,
                                         const Vector3& impactDirection)
{
    // If this peer has already broken the piece, this would destroy a neighbour's armour as well.
    if (MechBodyPart* part = GetBodyPart(bodyPartName, bodyPartType); part && part->IsProtectedByArmor())
        part->DestroyArmor(impactDirection);
}

void Character::ProcessDestroyAllArmorFromEMPEvent(const AllArmorDestroyedFromEMPEvent& allArmorDestroyedEvent)
{
    if (GetArmorPieces().empty())
        return; // this peer has seen the blow itself
    DestroyAllArmor(allArmorDestroyedEvent.ImpactDirection);
    AttackManager::Instance()->CreateEMPExplosionVFX(allArmorDestroyedEvent.ImpactPosition);
    AudioManager::Instance()->PlayAt("ArmorDestroyed", allArmorDestroyedEvent.ImpactPosition);
}

void Character::ProcessFireSpreadEvent(
    const std::map<MechBodyPartID, std::vector<VoxelBeingDestroyed>>& bodyPartOnFireDictionary)
{
    const auto partOf = [this](const MechBodyPartID& id)
    {
        // Pieces that have been cleared away are inactive, and wait to be used again.
        const auto part = std::ranges::find_if(_partsAtDeath, [&](const Ref<MechBodyPart>& one)
                                               { return one && one->Self().IsActive() && one->GetBodyPartID() == id; });
        return part == _partsAtDeath.end() ? GetBodyPart(id) : part->Get();
    };
    for (const auto& [id, voxels] : bodyPartOnFireDictionary)
        if (MechBodyPart* part = partOf(id))
            part->ProcessFireSpreadNetworkEvent(voxels);
        else // it may have come off while the message was on its way
            TheLog().Message("ProcessFireSpreadEvent: Couldn't find bodypart!!!!!!!!! " + id.Name);
}

// --- Armour ---

void Character::TrackArmorPiece(ArmorPiece& armorPiece) { _armorPieces.emplace_back(armorPiece); }

void Character::OnArmorPieceDestroyed(ArmorPiece& armorPiece)
{
    std::erase(_armorPieces, &armorPiece);
    _hasLostAnyArmor = true;
}

std::vector<ArmorPiece*> Character::GetArmorPieces() const
{
    std::vector<ArmorPiece*> pieces;
    for (ArmorPiece* piece : _armorPieces)
        if (piece)
            pieces.push_back(piece);
    return pieces;
}

std::vector<ArmorPiece*> Character::GetArmorPiecesShieldingPart(MechBodyPartType shieldingBodyPart) const
{
    std::vector<ArmorPiece*> pieces = GetArmorPieces();
    std::erase_if(pieces, [&](const ArmorPiece* piece) { return piece->ShieldingBodyPart != shieldingBodyPart; });
    return pieces;
}

std::set<MechBodyPartType> Character::GetBodyPartTypesCoveredByArmor() const
{
    std::set<MechBodyPartType> types;
    for (const ArmorPiece* piece : GetArmorPieces())
        types.insert(piece->ShieldingBodyPart);
    return types;
}

void Character::DestroyAllArmor(const Vector3& impactDirection)
{
    for (BaseBodyPart* part : GetAllBaseBodyParts())
        if (part->IsProtectedByArmor())
            part->DestroyArmor(impactDirection, {.PlaySound = false, .CreateVFX = false});
}

// --- Death ---

void Character::Kill(Character* killer, DamageSourceType damageSourceType, int attackID)
{
    if (!_isAlive)
        return;
    _isAlive = false;
    onDeath(killer, damageSourceType, attackID);
}

void Character::onDeath(Character* killer, DamageSourceType damageSourceType, int attackID)
{
    _killer = killer;
    _killedByDamageSourceType = damageSourceType;
    _killedByAttackID = attackID;
    _timeOfDeath = Time().Now;
    if (_rigidBody)
    {
        _rigidBody->SetFrozen(0);
        _rigidBody->SetGravity(true);
        _rigidBody->SetKinematic(false);
    }
    CharacterTracker::Instance()->OnCharacterDied(*this);
    if (GarbageTarget* garbage = Find<GarbageTarget>())
        garbage->MarkReadyToCollect();
    for (SoundSource* engine : Self().AllBelow<SoundSource>())
        if (engine->Loops)
            engine->FadeOut(0.5);
    DamageSerializationManager::Instance()->ClearEnemyDamageData(*this);
    if (!IsDetached() && State())
        leaveSessionAfterDeath();
    const Vector3 away = killer ? (Position() - killer->Position()).Unit() : Vector3();
    for (ArmorPiece* piece : GetArmorPieces())
        piece->DestroyArmorPiece(away);
    if (_aiController)
        _aiController->OnDeath();
    _deathListeners();
    _deathListeners.Clear();
    _damagedListeners.Clear();
}

void Character::leaveSessionAfterDeath()
{
    const Session& session = TheSession();
    State()->Transform.Bind(nullptr);
    if (session.IsServer())
    {
        if (!session.IsSinglePlayer())
            MultiplayerDamageManager::Instance()->TellLastWound(*this);
        Net().RevokeControl();
        State()->HasBeenKilled = true;
        if (session.IsSinglePlayer())
            return Net().Detach();
        Start(waitThenLeaveSession());
        return;
    }
    // Damage by several peers can be fatal here but not on the server, no matter who struck last.
    if (MultiplayerDamageManager& damage = *MultiplayerDamageManager::Instance();
        !State()->HasBeenKilled &&
        (_hasLocalControl || (IsAIControlled() && damage.CanCalculateDamage(
                                                      {.IsAttackerPlayer = true, .IsAttackerLocalController = true}))))
        damage.TellServerEnemyDied(GetNetworkID());
    for (MechBodyPart* part : GetAllBodyParts())
        _partsAtDeath.emplace_back(*part);
    CharacterTracker::Instance()->RememberDeadCharacter(*this, GetNetworkID());
    Net().Detach();
}

Routine Character::waitThenLeaveSession()
{
    co_await Seconds(secondsDeadInSession);
    serverDestroyOrDetachCharacterAfterDeath();
}

void Character::serverDestroyOrDetachCharacterAfterDeath()
{
    if (!IsDetached())
        Net().Detach();
}

Character* Character::GetKiller() const
{
    const auto* mount = dynamic_cast<const FirstPersonMover*>(_killer.Get());
    FirstPersonMover* rider = mount ? mount->GetCharacterRidingUs() : nullptr;
    return rider && !rider->GetPlayFabID().empty() ? rider : _killer.Get();
}

void Character::ExplodeCharacter()
{
    if (!IsAttachedAndAlive())
        return;
    const FireSpreadDefinition* fire = FireManager::Instance()->GetFireSpreadDefinition(FireType::NonSpreading);
    for (BaseBodyPart* part : GetAllBaseBodyParts())
    {
        if (!part->Self().IsActive())
            continue;
        MechBodyPart* ofVoxels = part->As<MechBodyPart>();
        if (!ofVoxels)
            part->TrySetOnFire(Position(), nullptr, DamageSourceType::ScriptedKill);
        else if (ofVoxels->ParentConnection.ParentBodyPart && !ofVoxels->HasParentConnectionBeenSevered())
            for (int position : std::vector(ofVoxels->ParentConnection.PositionsInChild))
                ofVoxels->TrySetOnFire(position, fire, DamageSourceType::ScriptedKill);
    }
}

void Character::ExplodeAllBodyParts()
{
    if (!IsAttachedAndAlive())
        return;
    const Blow blow{AttackManager::Instance()->GetNextAttackID()};
    for (BaseBodyPart* part : GetAllBaseBodyParts())
        if (part->Self().IsActive())
            part->CrackVolumeAround(part->Position(), Vector3::Up(), blow, 2, nullptr);
}

} // namespace tarnwick
