#include "combat/weapons/SwordBlockArea.h"
#include "combat/PeerRole.h"
#include "combat/effects/AttackManager.h"
#include "combat/effects/GlobalFireParticleSystem.h"
#include "combat/projectiles/ArrowProjectile.h"
#include "combat/weapons/ArrowCutArea.h"
#include "combat/weapons/HammerImpactMeleeArea.h"
#include "combat/weapons/IsEmperor.h"
#include "combat/weapons/SwordHitArea.h"
#include "core/audio/AudioManager.h"
#include "core/util/PhysicsManager.h"
#include "core/util/Tags.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "flow/GameModeManager.h"
#include "level/props/LevelEditorDestructibleBlock.h"
#include "match/MultiplayerDamageManager.h"
#include "net/schema/MeleeEvents.h"
#include "robot/body/MechBodyPart.h"
#include "robot/character/FirstPersonMover.h"
#include "robot/model/CharacterModel.h"

namespace tarnwick
{

namespace
{
/// True in a dash and in flight. The whole robot then leans forward, so that a level thrust points at the ground.
bool leansForward(const FirstPersonMover& robot)
{
    constexpr float mostInRun = 20; // degrees
    const CharacterModel* model = robot.GetCharacterModel();
    return model && model->SpineTransform && AngleBetween(model->SpineTransform->Up(), Vector3::Up()) > mostInRun;
}

/// True if there is nothing but ground between a robot's chest and the point of its weapon. Whatever is too high to
/// step onto is not ground.
bool hasOnlyReachedGround(const Vector3& point, const FirstPersonMover& robot)
{
    constexpr float chest = 2, beyondPoint = 1, lowestWall = 0.9f;
    const Vector3 from = robot.Position() + Vector3::Up() * chest, way = point - from;
    const Hit hit = PhysicsManager::FindWallOrFloor(Cast::Along(from, way.Unit(), way.Length() + beyondPoint));
    return hit && hit.Normal.Y > hit.Normal.Flat().Length() && hit.Point.Y < robot.Position().Y + lowestWall;
}
} // namespace

void SwordBlockArea::Describe(TypeOf<SwordBlockArea>& type)
{
    type.Field("ShieldingBodyPart", &SwordBlockArea::ShieldingBodyPart);
    type.Field("SwordHitArea", &SwordBlockArea::SwordHitArea);
    type.Field("BlockHammers", &SwordBlockArea::BlockHammers);
    type.Field("DestroyProjectilesOnImpact", &SwordBlockArea::DestroyProjectilesOnImpact);
    type.Field("BounceWeaponOnEnvironmentImpact", &SwordBlockArea::BounceWeaponOnEnvironmentImpact);
    type.Field("BounceIfAttackStartsInWall", &SwordBlockArea::BounceIfAttackStartsInWall);
    type.Field("IsMindSpaceWeapon", &SwordBlockArea::IsMindSpaceWeapon);
}

void SwordBlockArea::OnCreated()
{
    if (ShieldingBodyPart)
        ShieldingBodyPart->SetSwordBlockArea(*this);
}

FirstPersonMover* SwordBlockArea::GetOwner() const { return SwordHitArea ? SwordHitArea->GetOwner() : nullptr; }

FirstPersonMover* SwordBlockArea::getAliveOwner() const
{
    FirstPersonMover* owner = GetOwner();
    return owner && owner->IsAlive() ? owner : nullptr;
}

bool SwordBlockArea::IsWeaponType(WeaponType weaponType) const
{
    const FirstPersonMover* owner = GetOwner();
    return owner && owner->GetEquippedWeaponType() == weaponType;
}

// Other robots' weapons.

bool SwordBlockArea::TryProcessBlockCollision(MeleeImpactArea& otherMeleeImpactArea, const Vector3& impactDirection)
{
    if (BladeCutArea* blade = otherMeleeImpactArea.As<BladeCutArea>())
        return TryProcessBlockCollision(*blade);
    HammerImpactMeleeArea* hammer = otherMeleeImpactArea.As<HammerImpactMeleeArea>();
    return BlockHammers && hammer && tryBlockHammer(*hammer, impactDirection);
}

bool SwordBlockArea::tryBlockHammer(HammerImpactMeleeArea& hammer, const Vector3& impactDirection)
{
    FirstPersonMover *striker = hammer.GetOwner(), *bearer = getAliveOwner();
    const PeerRole role = CurrentPeerRole();
    if (!striker || !striker->IsAlive() || hammer.IgnoreArmor || !bearer)
        return false;
    const bool isLaser = hammer.DamageSourceType == DamageSourceType::Laser;
    if (isLaser)
    {
        // It strikes in every tick. The shield saves its bearer from the rest of the beam, but nobody else.
        hammer.AddImmuneCharacter(*bearer);
        hammer.ClearBodyPartsTouched();
    }
    if (role == PeerRole::Client)
    {
        // This client has calculated the blow, so it must not go on. The server does the rest when it hears of it.
        striker->OnWeaponCollidedWithSwordBlockArea();
        return false;
    }
    if (role == PeerRole::Server)
    {
        if (striker->IsPlayer() && bearer->IsPlayer() && !MultiplayerDamageManager::Instance()->IsFriendlyFireEnalbed())
            return false;
        auto event = HammerHitShieldEvent::Create(GlobalTargets::Everyone, Reliability::ReliableOrdered);
        event->HammerOwnerID = striker->GetNetworkID();
        event->ImpactPosition = Position();
        event->Send();
    }
    else
    {
        striker->OnWeaponCollidedWithSwordBlockArea();
        AttackManager::Instance()->CreateArmorBreakVFX(Position());
        AudioManager::Instance()->PlayAt("HammerHitShield", Position());
    }
    const Vector3 away = (bearer->Position() - striker->Position()).Flat().Unit();
    bearer->SendFalling(isLaser ? away : impactDirection, 2, 1, 0.5f, striker);
    return true;
}

bool SwordBlockArea::DecidesParry(const FirstPersonMover& bearer, const FirstPersonMover& striker)
{
    return CurrentPeerRole() != PeerRole::Client ||
           (GameModeManager::IsCoop() && bearer.IsPlayer() != striker.IsPlayer() &&
            (bearer.HasLocalControl() || striker.HasLocalControl()));
}

bool SwordBlockArea::TryProcessBlockCollision(BladeCutArea& otherBladeCutArea)
{
    const PeerRole role = CurrentPeerRole();
    if (const ArrowCutArea* arrow = otherBladeCutArea.As<ArrowCutArea>(); arrow && DestroyProjectilesOnImpact)
    {
        if (role == PeerRole::Server)
            arrow->ArrowProjectile->OnArrowCollidedWithArmor(); // also ends its flight on clients
        else
            arrow->ArrowProjectile->OnEnvironmentCollided(true);
        return true;
    }
    FirstPersonMover *striker = otherBladeCutArea.GetOwner(), *bearer = GetOwner();
    if (!striker || !bearer || !striker->IsAlive() || striker->HasFallenDown() || bearer->HasFallenDown() ||
        !(DestroyProjectilesOnImpact || DecidesParry(*bearer, *striker)))
        return false;
    const Vector3 where = Lerp(SwordHitArea->GetEdgePointCenter(), otherBladeCutArea.GetEdgePointCenter(), 0.5f);
    const auto tellBoth = [&](BlockSwordEvent* event)
    {
        if (auto* sword = otherBladeCutArea.As<tarnwick::SwordHitArea>())
            sword->OnCollidedWithSword(*bearer, event, false);
        bearer->OnSwordHitSword(*striker, event, true);
    };
    if (role != PeerRole::Server)
    {
        tellBoth(nullptr);
        AttackManager::Instance()->CreateSwordBlockVFX(where);
        return true;
    }
    auto event = BlockSwordEvent::Create(GlobalTargets::AllClients, Reliability::Unreliable);
    event->Player1ID = bearer->GetNetworkID();
    event->Player2ID = striker->GetNetworkID();
    event->VFXPosition = where;
    tellBoth(&*event);
    event->Send();
    return true;
}

// Walls and floors.

void SwordBlockArea::OnTriggerEnter(Collider& other)
{
    constexpr double betweenImpacts = 0.3;
    FirstPersonMover* owner = GetOwner();
    if (!owner || !SwordHitArea->IsDamageActive() || !BounceWeaponOnEnvironmentImpact ||
        !Tags::IsEnvironment(other.Self().Tag) || other.IsTrigger() ||
        LevelEditorDestructibleBlock::IsPartOfWhole(other))
        return;
    if (BounceIfAttackStartsInWall && leansForward(*owner) &&
        hasOnlyReachedGround(SwordHitArea->GetEdgePointCenter(), *owner))
        return;
    owner->OnWeaponCollidedWithEnvironment();
    if (Time().Now - std::exchange(_lastEnvironmentImpactTime, Time().Now) > betweenImpacts)
        showEnvironmentImpact(*owner, SwordHitArea->GetEdgePointCenter());
}

void SwordBlockArea::OnTriggerStay(Collider& other)
{
    constexpr float chest = 2, reach = 3;
    const FirstPersonMover* owner = GetOwner();
    if (!BounceIfAttackStartsInWall || !owner || !SwordHitArea->IsDamageActive())
        return;
    // Only a wall right in front of the robot counts, not a floor that the point grazes.
    const Hit ahead = PhysicsManager::FindWallOrFloor(
        Cast::Along(owner->Position() + Vector3::Up() * chest, owner->Forward().Flat().Unit(), reach));
    if (ahead && ahead.Who == &other)
        OnTriggerEnter(other);
}

void SwordBlockArea::showEnvironmentImpact(const FirstPersonMover& owner, const Vector3& impactPoint)
{
    AudioManager& sounds = *AudioManager::Instance();
    const float pitch = owner.WeaponEnvironmentImpactPitch;
    if (owner.HasUpgrade(UpgradeType::FireSword))
    {
        sounds.PlayOn("FireSwordEnvironmentImpacts", Self());
        GlobalFireParticleSystem::CreateGroundImpactVFX(impactPoint);
    }
    else if (IsEmperor(owner))
    {
        AttackManager::Instance()->CreateEmperorWeaponEnvironmentImpactVFX(impactPoint);
        sounds.PlayOn("SwordEnvironmentImpacts_Emperor", Self(), 1, pitch);
    }
    else
    {
        sounds.PlayOn(IsMindSpaceWeapon ? "MindSpaceEnvironmentSwordImpact" : "SwordBlocks", Self(), 1, pitch);
        AttackManager::Instance()->CreateSwordBlockVFX(impactPoint);
    }
}

} // namespace tarnwick
