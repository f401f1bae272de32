#include "ai/CharacterTracker.h"
#include "combat/effects/AttackManager.h"
#include "core/audio/AudioManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/util/ShuffleUtils.h"
#include "engine/physics/RigidBody.h"
#include "engine/ui/FollowWorldPosition.h"
#include "engine/ui/Sprite.h"
#include "flow/GameModeManager.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "robot/body/CharacterModelRepairer.h"
#include "robot/body/MechBodyPart.h"
#include "story/CutSceneManager.h"
#include "story/garbage/GarbageTarget.h"
#include "story/space/BattleCruiserCharacterModel.h"
#include "story/space/BattleCruiserController.h"
#include "story/space/BattleCruiserLocationUIMarker.h"
#include "story/space/BattleCruiserShields.h"
#include "story/space/SpaceCombatManager.h"
#include "story/space/SpaceRepairRobot.h"
#include "story/space/weapons/BattleCruiserMissile.h"
#include "ui/GameUIRoot.h"
#include "upgrades/EnergySource.h"

namespace tarnwick
{

namespace
{
/// Gives both ships time to separate after ramming.
constexpr double timeBetweenRams = 0.2;
/// The speed at which a wreck drifts away from the ship that destroyed it, and its rotation.
constexpr float wreckSpeed = 5, wreckSpin = 0.3f;

Vector3 anyVector(float most)
{
    const float x = Chance().Float(-most, most), y = Chance().Float(-most, most);
    return {x, y, Chance().Float(-most, most)};
}
} // namespace

// --- Weapons ---

void BattleCruiserController::fireWeaponsFromKeys()
{
    if (!_characterModel)
        return;
    _characterModel->SetWeaponsAttackKeyHeld(_attackShipLaserHold, _attackShipRocketHold);
    if ((_attackShipLaserDown || _attackShipLaserHold) && tryFireAllWeapons(true, !_attackShipLaserDown))
        _characterModel->SetWeaponsAttackKeyHeld(true, _attackShipRocketHold);
    if ((_attackShipRocketDown || _attackShipRocketHold) && tryFireAllWeapons(false, !_attackShipRocketDown))
        _characterModel->SetWeaponsAttackKeyHeld(_attackShipLaserHold, true);
}

bool BattleCruiserController::tryFireAllWeapons(bool isPrimaryAttack, bool isAttackKeyHeld)
{
    if (_characterModel->IsFiringAnyWeapon(isPrimaryAttack) ||
        !_characterModel->IsAnyWeaponReadyToFire(isPrimaryAttack))
        return false;
    const float cost = _characterModel->GetEnergyCostToActivateInactiveWeapons(isPrimaryAttack);
    if (CanAffordEnergyCost(cost))
    {
        _characterModel->FireAllWeapons(isPrimaryAttack, isAttackKeyHeld);
        return true;
    }
    GlobalEventManager::Instance()->Dispatch(GlobalEvents::InsufficientEnergyAttempt, cost);
    return false;
}

// --- Shields ---

BattleCruiserShields* BattleCruiserController::shields() const
{
    return _characterModel ? _characterModel->GetShields() : nullptr;
}

bool BattleCruiserController::HasShields() const
{
    const BattleCruiserShields* current = shields();
    return current && current->HasShieldPower();
}

void BattleCruiserController::DealShieldDamageFromLaser(float shieldDamageMultiplier)
{
    if (BattleCruiserShields* current = shields())
        current->DealShieldDamageFromLaser(shieldDamageMultiplier);
}

void BattleCruiserController::DealShieldDamage(float shieldDamage)
{
    if (BattleCruiserShields* current = shields())
        current->DealDamageToShield(shieldDamage);
}

void BattleCruiserController::OverrideShieldPower(float shieldPower)
{
    if (BattleCruiserShields* current = shields())
        current->SetShieldPower(shieldPower);
}

// --- Other ships ---

void BattleCruiserController::collideWithShips(float step)
{
    const double now = Time().Now;
    if (now < _lastRamCollisionTime + timeBetweenRams)
        return;
    if (now >= _pushBackCheckTimer)
    {
        _pushBackCheckTimer = now + 0.1;
        Character* nearest = CharacterTracker::Instance()->GetClosestLivingCharacterWithCollisionRadius(*this);
        _nearestCharacter = nearest ? nearest->As<BattleCruiserController>() : nullptr;
    }
    if (!_nearestCharacter)
        return;
    const Vector3 way = _nearestCharacter->Position() - (Position() + _velocity * step);
    // Ships that are already moving apart must not hold each other back.
    const bool isComingNearer = Dot(_velocity - _nearestCharacter->GetVelocity(), way) > 0;
    if (isComingNearer && way.Length() < CollisionRadius + _nearestCharacter->CollisionRadius)
        bounceOff(*_nearestCharacter, way);
}

void BattleCruiserController::bounceOff(BattleCruiserController& other, const Vector3& way)
{
    const Vector3 own = _velocity, others = other._velocity, direction = way.Unit();
    _velocity = -direction * others.Length();
    other.SetVelocity(direction * own.Length());
    for (BattleCruiserController* ship : {this, &other})
    {
        if (BattleCruiserShields* current = ship->shields())
            current->PlayShipCollision();
        ship->trySetTemporaryMaxVelocityFromCollision();
    }
    AttackManager::Instance()->CreateBattleCruiserShipCollisionVFX(Position() + way * 0.5f, direction);
    if ((_isDashing || other._isDashing) && Distance(own, others) > MinVelocityForRamDamage)
        ram(other);
}

void BattleCruiserController::ram(BattleCruiserController& other)
{
    _lastRamCollisionTime = other._lastRamCollisionTime = Time().Now;
    const bool isShielded = HasShields(), isOtherShielded = other.HasShields();
    if (!isShielded && (!_isDashing || other._isDashing))
        TakeDamageFromRamming(other);
    if (!isOtherShielded && (!other._isDashing || _isDashing))
        other.TakeDamageFromRamming(*this);
    if (isShielded && isOtherShielded)
    {
        shields()->DealDamageFromRamming();
        other.shields()->DealDamageFromRamming();
    }
}

void BattleCruiserController::TakeDamageFromRamming(Character& characterCollidingWithUs)
{
    const std::vector<MechBodyPart*> parts = GetAllBodyParts();
    const Vector3 impact = characterCollidingWithUs.Position();
    const auto nearest = std::ranges::min_element(
        parts, {}, [&](const MechBodyPart* part) { return SquaredDistance(part->Position(), impact); });
    if (nearest == parts.end())
        return;
    const Blow blow{AttackManager::Instance()->GetNextAttackID(), &characterCollidingWithUs,
                    DamageSourceType::BattleCruiserRam};
    (*nearest)->CrackVolumeAround(impact, Position() - impact, blow, 3, nullptr);
}

void BattleCruiserController::OnHitByMissile(BattleCruiserMissile& missile)
{
    _lastTimeHitByMissile = Time().Now;
    if (EnergySource* energy = GetEnergySource())
        energy->SetCurrentEnergy(0);
    if (!HasShields())
    {
        std::vector<MechBodyPart*> parts = GetAllBodyParts();
        std::erase_if(parts,
                      [](const MechBodyPart* part) {
                          return part->PartType == MechBodyPartType::CommandBridge ||
                                 part->PartType == MechBodyPartType::ShipBody;
                      });
        const Blow blow{AttackManager::Instance()->GetNextAttackID(), missile.GetOwner(),
                        DamageSourceType::BattleCruiserMissile};
        if (!parts.empty())
            ShuffleUtils::PickRandom(parts)->CrackVolumeAround(missile.Position(), missile.GetVelocity().Unit(), blow,
                                                               2, nullptr);
    }
    if (BattleCruiserShields* current = shields())
        current->TakeDamageFromMissile();
    _velocity = (Position() - missile.Position()).Unit() * (MaxSpeed / 2);
}

// --- Repairs ---

void BattleCruiserController::OnBodyPartsDamaged(BaseBodyPart& damagedBodyPart,
                                                 std::span<const Ref<BaseBodyPart>> disconnectedBodyParts,
                                                 const Vector3& impactDirection, int attackID, bool knockbackOnImpact,
                                                 Character* damageOrigin, DamageSourceType damageSourceType)
{
    Character::OnBodyPartsDamaged(damagedBodyPart, disconnectedBodyParts, impactDirection, attackID, knockbackOnImpact,
                                  damageOrigin, damageSourceType);
    _isHullDamaged = true;
}

void BattleCruiserController::trySendOutRepairRobot()
{
    Object* hatch = _characterModel->RepairRobotSpawnPosition;
    const SpaceCombatManager* space = SpaceCombatManager::Instance();
    if (_spaceRepairRobot || !hatch || !space || !space->RepairRobotTemplate)
        return;
    if (_timeOfRepairRobotDeath > 0 && Time().Now < _timeOfRepairRobotDeath + WaitBeforeReplacingRepairRobot)
        return;
    Object& model = _characterModel->Self();
    _spaceRepairRobot = App::Current().World.Instantiate(*space->RepairRobotTemplate, model);
    _spaceRepairRobot->Initialize(*this, *model.Find<CharacterModelRepairer>(), model.PointToLocal(hatch->Position()));
}

void BattleCruiserController::OnRepairRobotReturnedToShip()
{
    _spaceRepairRobot = nullptr;
    _isHullDamaged = false;
}

void BattleCruiserController::OnRepairRobotDestroyed()
{
    _spaceRepairRobot = nullptr;
    _timeOfRepairRobotDeath = Time().Now;
}

bool BattleCruiserController::isChildTransformSeparateEntity(const Object& childTransform) const
{
    return (_spaceRepairRobot && &_spaceRepairRobot->Self() == &childTransform) ||
           Character::isChildTransformSeparateEntity(childTransform);
}

// --- Death ---

void BattleCruiserController::onDeath(Character* killer, DamageSourceType damageSourceType, int attackID)
{
    Character::onDeath(killer, damageSourceType, attackID);
    constexpr float heardFarther = 5, deeper = 0.6f;
    AudioManager::Instance()->PlayAt("MortarWalkerExplosion", Position(), heardFarther, deeper);
    if (GarbageTarget* garbage = Find<GarbageTarget>())
        garbage->State = GarbageState::DestroyOnCollectStart;
    if (_rigidBody)
    {
        if (killer)
            _rigidBody->AddVelocity((Position() - killer->Position()).Unit() * wreckSpeed);
        _rigidBody->SetAngularVelocity(_rigidBody->AngularVelocity() + anyVector(wreckSpin));
    }
    if (_characterModel)
    {
        _characterModel->OnOwnerDied();
        _characterModel->SetDashVFXVisible(false);
        for (MechBodyPart* part : GetAllBodyParts())
            part->SetMeshColliderEnabled();
    }
    if (BattlecruiserGarbagePusher)
        BattlecruiserGarbagePusher->SetActive(false);
    setCameraFlag("IsDashing", false);
    if (IsMainPlayer() && _cameraHolderTransform)
        ReparentCameraAndAnimateForDeath(killer);
    destroyLocationMarker();
}

// --- Markers of other ships ---

void BattleCruiserController::OnEnabled()
{
    Character::OnEnabled();
    tryCreateLocationMarker();
}

void BattleCruiserController::tryCreateLocationMarker()
{
    const GameUIRoot* panels = GameUIRoot::Instance();
    if (IsPlayerTeam || _locationMarker || !LocationUIMarkerTemplate || !panels ||
        GameModeManager::IsInLevelEditorOrTakingScreenshots() || CutSceneManager::Instance()->IsInCutscene())
        return;
    _locationMarker = App::Current().World.Instantiate(*LocationUIMarkerTemplate, *panels->InstantiatedUIObject);
    _locationMarker->Find<FollowWorldTransform>()->TargetTransform = Self();
    _locationMarker->Initialize(PortraitSprite);
}

void BattleCruiserController::destroyLocationMarker()
{
    if (_locationMarker)
        _locationMarker->Self().Destroy();
    _locationMarker = nullptr;
}

void BattleCruiserController::PlaySpeechSequence(const std::string& sequenceID, Component* sender)
{
    SpeechAudioManager::Instance()->PlaySequence(sequenceID, true, 0, sender);
    showPortrait();
}

void BattleCruiserController::showPortrait()
{
    if (_locationMarker)
        _locationMarker->ShowPortraitUntilNoLongerSpeaking();
}

void BattleCruiserController::onSpeechSequenceStarted(Component* sender)
{
    if (SpeechAudioManager::Instance()->IsSpeaking(SpeakerName) && IsAttachedAndAlive() &&
        (!sender || &sender->Self() == &Self()))
        showPortrait();
}

} // namespace tarnwick
