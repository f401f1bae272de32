#include "combat/projectiles/ArrowProjectile.h"
#include "ai/CharacterTracker.h"
#include "combat/PeerRole.h"
#include "combat/ProjectileManager.h"
#include "combat/effects/FireManager.h"
#include "combat/effects/GlobalFireParticleSystem.h"
#include "combat/weapons/BladeCutArea.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "core/util/Tags.h"
#include "core/util/WorldQueries.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/Lines.h"
#include "level/hazards/fire/SetFireOnTrigger.h"
#include "level/props/LevelEditorDestructibleBlock.h"
#include "net/schema/ArrowEvents.h"
#include "robot/character/Character.h"

namespace tarnwick
{

void ArrowProjectile::Describe(TypeOf<ArrowProjectile>& type)
{
    type.Base<Projectile>();
    type.Field("NormalVisuals", &ArrowProjectile::NormalVisuals);
    type.Field("FlamingVisuals", &ArrowProjectile::FlamingVisuals);
    type.Field("BladeCutArea", &ArrowProjectile::BladeCutArea);
    type.Field("BladeScaleTransforms", &ArrowProjectile::BladeScaleTransforms);
}

void ArrowProjectile::StartFlying(const Vector3& startPosition, const Vector3& flyDirection, bool makeFlyBySound,
                                  Character* owner, bool isFlaming, int serverFrame, float rotationZ)
{
    StartFlying(startPosition, flyDirection, makeFlyBySound, owner, serverFrame, rotationZ);
    tarnwick::BladeCutArea& blade = *BladeCutArea;
    blade.SetDamageActive(true);
    if (owner)
        blade.AddImmuneCharacter(*owner);
    blade.SetDamageOrigin(owner);
    blade.SetArmorCollisionCallback(Callback<>(this, &ArrowProjectile::OnArrowCollidedWithArmor));
    _isFlaming = isFlaming;
    if (!std::exchange(_hasAddedDamageListener, true))
        blade.DamagedBodyPart.Add(this, &ArrowProjectile::OnDamagedBodyPart);
}

void ArrowProjectile::SetInactive()
{
    Projectile::SetInactive();
    for (const Object* look : {NormalVisuals.Get(), FlamingVisuals.Get()}) // it may have caught fire in flight
        if (TrailRenderer* trail = look->Find<TrailRenderer>())
            trail->SetEnabled(false);
    BladeCutArea->SetDamageActive(false);
    BladeCutArea->ClearImmuneCharacters();
    _isSeekingTarget = false;
    _targetCharacter = nullptr;
}

int ArrowProjectile::GetAttackID() const { return BladeCutArea->GetAttackID(); }
FireType ArrowProjectile::GetFireType() const { return BladeCutArea->GetFireType(); }

// --- Appearance and sound ---

void ArrowProjectile::SetOnFire(const FireSpreadDefinition* fireSpreadDefinition)
{
    BladeCutArea->SetFireSpreadDefinition(fireSpreadDefinition);
    SetFlamingVisuals(true);
    setTrailEnabled(true);
}

void ArrowProjectile::SetFlamingVisuals(bool isOnFire)
{
    _isFlaming = isOnFire;
    NormalVisuals->SetActive(!isOnFire);
    FlamingVisuals->SetActive(isOnFire);
}

Object* ArrowProjectile::GetCurrentVisuals() const { return _isFlaming ? FlamingVisuals : NormalVisuals; }

Found<TrailRenderer> ArrowProjectile::GetTrailRenderer() const { return GetCurrentVisuals()->Find<TrailRenderer>(); }

const ArrowProjectile::Sounds& ArrowProjectile::GetFlyByAudioClips() const
{
    return _isFlaming ? AudioLibrary::Instance()->FireBowWhooshes : Projectile::GetFlyByAudioClips();
}

void ArrowProjectile::PlayExtraGroundImpactAudioClips()
{
    AudioManager& sounds = *AudioManager::Instance();
    if (_isFlaming && sounds.ShouldPlayLowPrioritySound())
        sounds.PlayAt("FireBowGroundImpacts", Position());
}

void ArrowProjectile::PlayGroundImpactVFX()
{
    if (!AudioManager::Instance()->ShouldPlayLowPrioritySound())
        return;
    if (_isFlaming)
        GlobalFireParticleSystem::CreateGroundImpactVFX(Position());
    ProjectileManager::Instance()->CreateArrowGroundImpactVFX(Position(), GetVelocity(), _isFlaming);
}

void ArrowProjectile::SetBladeWidth(float scale)
{
    for (const Ref<Object>& part : BladeScaleTransforms)
        part->SetLocalScale({scale, 1, std::max(1.0f, scale * 0.5f)});
}

// --- Hits ---

void ArrowProjectile::SetDamageTypeOverride(DamageSourceType value) { BladeCutArea->SetDamageTypeOverride(value); }

void ArrowProjectile::OnDamagedBodyPart(BaseBodyPart& bodyPartDamaged)
{
    if (bodyPartDamaged.DestroyArrowsOnDamage)
        OnEnvironmentCollided(true);
}

void ArrowProjectile::OnArrowCollidedWithArmor()
{
    if (CurrentPeerRole() == PeerRole::Server)
    {
        auto event = DestroyArrowEvent::Create(GlobalTargets::AllClients, Reliability::ReliableOrdered);
        event->ArrowID = GetProjectileID();
        event->CollisionPosition = Position();
        event->Send();
    }
    OnEnvironmentCollided(false);
}

void ArrowProjectile::OnFlamingDeflection(const FireSpreadDefinition& fireSpreadDefinition)
{
    SetOnFire(&fireSpreadDefinition);
}

void ArrowProjectile::OnProjectileDeflected(bool deflectionIsFromCharacter)
{
    constexpr float blunt = 0.05f; // seconds; it is still inside the robot that has deflected it
    tarnwick::BladeCutArea& blade = *BladeCutArea;
    blade.ClearBodyPartsTouched();
    blade.TemporarilyDisableCutting(blunt);
    blade.ClearImmuneCharacters();
    blade.SetDamageOrigin(GetOwner());
    SetDamageTypeOverride(deflectionIsFromCharacter ? DamageSourceType::DeflectedArrow
                                                    : DamageSourceType::SpawnCampDeflectedArrow);
    _isSeekingTarget = false;
}

// --- The flight ---

void ArrowProjectile::fly()
{
    const Vector3 lastPosition = Position();
    Projectile::fly();
    // A client whose time is behind the server's first sees it behind the archer, where no wall is in its way.
    if (!IsFlying() || Time().ServerFrame < GetStartServerFrame())
        return;
    const Vector3 edge = BladeCutArea->GetEdgePointCenter();
    const Hit wall = FindWall(lastPosition, edge);
    if (wall) // it must not cut what is behind it
        Self().SetPosition(Position() + wall.Point - edge);
    catchFireSince(lastPosition);
    if (wall)
        hitWall();
    else if (_isSeekingTarget)
        seek();
}

Hit ArrowProjectile::FindWall(const Vector3& from, const Vector3& to)
{
    App& app = App::Current();
    const uint32_t layers = app.Layers.Meeting(app.Layers.Of("Projectile"));
    std::array<Hit, 64> hits;
    for (const Hit& hit : app.Get<Physics>().All(Cast::Between(from, to).In(layers).WithTriggers(), hits))
        if (Tags::IsEnvironment(hit.What().Tag) && !LevelEditorDestructibleBlock::IsPartOfWhole(*hit.Who))
            return hit;
    return {};
}

void ArrowProjectile::hitWall()
{
    const Vector3 velocity = GetVelocity();
    BladeCutArea->OnPhysicsStep(); // hits whoever is in front of the wall
    if (GetVelocity() == velocity) // otherwise, they have sent it back
        OnEnvironmentCollided(true);
}

/// Its volume reaches ahead of it, also to those who lean on the other side of a thin wall. They do not send it back,
/// unlike those who stand behind a corner that it flies past.
void ArrowProjectile::OnTriggerEnter(Collider& other)
{
    const Vector3 place = other.Box().Centre(), ahead = Forward() * Dot(Forward(), place - Position());
    if (!FindWall(Position(), place) || !FindWall(Position(), Position() + ahead))
        Projectile::OnTriggerEnter(other);
}

/// Whoever hears late of a shot sees the arrow jump ahead in its first step, past fires near the archer. It only
/// catches fire from those in front of everybody whom it hits in this step.
void ArrowProjectile::catchFireSince(const Vector3& lastPosition)
{
    constexpr float longestStep = 2; // in ticks; fires notice every arrow that moves no further
    if (Distance(lastPosition, Position()) <= VelocityMagnitude * Time().Step * longestStep)
        return;
    App& app = App::Current();
    const uint32_t layers = app.Layers.Mask({"Default", "Environment", "BodyPart"});
    // Backwards, so that fire around the archer counts where the arrow leaves it. As wide as the blade, which also hits
    // robots beside the middle of its way.
    const float radius = Distance(BladeCutArea->EdgePoint1->Position(), BladeCutArea->EdgePoint2->Position()) / 2;
    const Cast way = Cast::Between(Position(), lastPosition).Ball(radius).In(layers).WithTriggers().FarthestFirst();
    std::array<Hit, 64> hits;
    const SetFireOnTrigger* fire = nullptr;
    for (const Hit& hit : app.Get<Physics>().All(way, hits))
    {
        if (const Character* robot = hit.What().FindAbove<Character>(); robot && robot != GetOwner())
            break;
        if (!fire)
            fire = hit.What().Find<SetFireOnTrigger>();
    }
    if (fire)
        SetOnFire(&FireManager::Instance()->Keep(fire->FireSpread));
}

// --- Seeking ---

void ArrowProjectile::SetSeekTargetAtSpeed(float seekSpeed)
{
    _seekTargetSpeed = seekSpeed;
    _isSeekingTarget = true;
}

void ArrowProjectile::seek()
{
    constexpr float maxAngle = 45, betweenSearches = 0.5f;
    if (_targetCharacter && _targetCharacter->IsAlive())
        return steerTowards(*_targetCharacter);
    const Character* owner = GetOwner();
    if (!owner || Time().Now <= _timeToTryToFindNextTarget)
        return;
    _targetCharacter = CharacterTracker::Instance()->GetEnemyAtClosestAngleYInDirection(*owner, Self(), maxAngle);
    if (!_targetCharacter)
        _timeToTryToFindNextTarget = Time().Now + betweenSearches;
}

void ArrowProjectile::steerTowards(const Character& target)
{
    using namespace WorldQueries;
    constexpr float maxAngle = 45, aimHeight = 1.4f, levelBelow = 0.3f;
    Vector3 aim = target.GetPositionForAIToAimAt(true) - Position();
    aim.Y += aimHeight;
    if (std::abs(aim.Y) < levelBelow)
        aim.Y = 0;
    const Vector3 heading = Forward();
    const float yaw = GetRotationYFromDirection(aim);
    const float yawError = DeltaAngle(GetRotationYFromDirection(heading), yaw);
    const float pitchError = DeltaAngle(GetRotationXFromDirection(heading), GetRotationXFromDirection(aim));
    if (std::abs(yawError) > maxAngle)
    {
        _targetCharacter = nullptr;
        return;
    }
    const auto turn = [&](float error, const Vector3& axis)
    {
        if (error != 0)
            Self().TurnInWorld(std::copysign(_seekTargetSpeed * Time().Step, error), axis);
    };
    turn(yawError, Vector3::Up());
    turn(pitchError, GetDirectionFromYRotation(yaw + 90));
    // This rotates the whole path around the point where the flight began.
    setVelocity(Forward() * VelocityMagnitude);
}

} // namespace tarnwick
