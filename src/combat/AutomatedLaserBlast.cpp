#include "combat/AutomatedLaserBlast.h"
#include "combat/AutomatedLaserManager.h"
#include "combat/PeerRole.h"
#include "combat/effects/AttackManager.h"
#include "core/audio/AudioManager.h"
#include "core/util/PooledTemplateReference.h"
#include "engine/animation/Animator.h"
#include "flow/run/Winners.h"
#include "robot/body/MechBodyPart.h"
#include "robot/character/Character.h"
#include "upgrades/UpgradeDropRobotStationLaserTarget.h"

namespace tarnwick
{

namespace
{
constexpr double secondsUntilItHits = 0.1;
constexpr double secondsWithoutTarget = 3;
constexpr int piecesOfTarget = 3;
} // namespace

void AutomatedLaserBlast::Describe(TypeOf<AutomatedLaserBlast>& type)
{
    type.Field("ScaleBeyondCharacter", &AutomatedLaserBlast::ScaleBeyondCharacter);
    type.Field("MaxTargetSpeedMultiplier", &AutomatedLaserBlast::MaxTargetSpeedMultiplier);
    type.Method("OnTargetingBeamVisible", &AutomatedLaserBlast::OnTargetingBeamVisible).ClipsMayCall();
    type.Method("OnLaserFinished", &AutomatedLaserBlast::OnLaserFinished).ClipsMayCall();
}

// --- Taking aim ---

void AutomatedLaserBlast::AimAt(Character& targetCharacter, bool abortOnExit, int laserBlastServerID,
                                float timeToActivateLaser)
{
    _isTargetingCharacter = true;
    _targetCharacter = targetCharacter;
    _dropStationTarget = nullptr;
    _abortOnExit = abortOnExit;
    _laserBlastServerID = laserBlastServerID;
    start(timeToActivateLaser);
}

void AutomatedLaserBlast::AimAt(UpgradeDropRobotStationLaserTarget& dropStationTarget, float timeToActivateLaser)
{
    _isTargetingCharacter = false;
    _targetCharacter = nullptr;
    _dropStationTarget = dropStationTarget;
    _abortOnExit = false;
    _laserBlastServerID = -1;
    start(timeToActivateLaser);
}

void AutomatedLaserBlast::start(float timeToActivateLaser)
{
    _timeTargetCharacterDisappeared = -1;
    _timeTargetedPlayer = 0;
    _isStillTargeting = true;
    _timeToActivateLaser = timeToActivateLaser;
    if (!_animator)
        _animator = Find<Animator>();
    _animator->Play("Targeting");
    _animator->SetFloat("TargetingSpeedMultiplier", 1);
    aim(); // otherwise the beam would show at its last position for a frame
}

void AutomatedLaserBlast::aim()
{
    if (_dropStationTarget)
        aimAt(_dropStationTarget->Position());
    else if (_targetCharacter && _targetCharacter->IsAttachedAndAlive())
        aimAt(_targetCharacter->GetPositionForAIToAimAt(true));
}

void AutomatedLaserBlast::aimAt(const Vector3& point)
{
    const Vector3 way = point - Position();
    Self().SetForward(way);
    Self().SetLocalScale({1, 1, way.Length() + (_isStillTargeting ? 0 : ScaleBeyondCharacter)});
}

void AutomatedLaserBlast::OnFrame()
{
    aim();
    _timeTargetedPlayer += Time().Delta;
    const bool decides = CurrentPeerRole() != PeerRole::Client;
    if ((decides || !_isTargetingCharacter) && _isStillTargeting && _timeTargetedPlayer > _timeToActivateLaser)
        ActivateLaser();
    if (_isStillTargeting)
        _animator->SetFloat("TargetingSpeedMultiplier",
                            1 + (MaxTargetSpeedMultiplier - 1) * _timeTargetedPlayer / _timeToActivateLaser);
    if ((decides && giveUp()) || !_isTargetingCharacter)
        return;
    if (_targetCharacter && _targetCharacter->IsAlive())
        return;
    const double now = Time().Now;
    if (_timeTargetCharacterDisappeared < 0)
        _timeTargetCharacterDisappeared = now;
    if (now > _timeTargetCharacterDisappeared + secondsWithoutTarget)
        DestroyObject();
}

bool AutomatedLaserBlast::giveUp()
{
    if (!_targetCharacter)
        return false;
    AutomatedLaserManager& lasers = *AutomatedLaserManager::Instance();
    const bool isSafe = _targetCharacter->IsGrabbedByGarbageBot() || IsWinner(*_targetCharacter);
    if (isSafe || (_abortOnExit && !lasers.IsInsideTriggerZone(*_targetCharacter)))
        lasers.DismissAutomatedLaserBlast(_laserBlastServerID);
    return isSafe;
}

void AutomatedLaserBlast::OnTargetingBeamVisible()
{
    if (_targetCharacter && _targetCharacter->IsAlive())
        AudioManager::Instance()->PlayOn("AutoLaserTargeting", _targetCharacter->Self());
}

// --- Firing ---

void AutomatedLaserBlast::ActivateLaser()
{
    if (_isTargetingCharacter && CurrentPeerRole() == PeerRole::Server)
        AutomatedLaserManager::Instance()->SendActivateLaserEvent(_laserBlastServerID);
    _animator->Play("Fire");
    _isStillTargeting = false;
    Start(shatterTarget());
}

Routine AutomatedLaserBlast::shatterTarget()
{
    co_await Seconds(secondsUntilItHits);
    if (_dropStationTarget)
        shatterStation();
    else if (_targetCharacter && _targetCharacter->IsAttachedAndAlive())
        shatterCharacter();
}

void AutomatedLaserBlast::shatterStation()
{
    const Vector3 point = _dropStationTarget->Position();
    AttackManager::Instance()->CreateEnergyBeamExplosionVFX(point, true);
    AudioManager::Instance()->PlayAt("LaserImpacts", point);
    _dropStationTarget->OnLaserExplosion();
}

void AutomatedLaserBlast::shatterCharacter()
{
    Character& target = *_targetCharacter;
    AttackManager& attacks = *AttackManager::Instance();
    // Read these first: the robot's death changes what there is to aim at.
    const Vector3 feet = target.Position(), middle = target.GetPositionForAIToAimAt(true);
    if (CurrentPeerRole() != PeerRole::Client)
    {
        if (MechBodyPart* core = target.GetCentralBodyPartForExplosion())
            core->CrackVolumeAround(
                core->Position(), Vector3::Up(),
                {.AttackID = attacks.GetNextAttackID(), .DamageSourceType = DamageSourceType::AutoLaser},
                piecesOfTarget, nullptr);
        target.Kill(nullptr, DamageSourceType::AutoLaser, -1);
    }
    else
        Start(killWhenCracked());
    AudioManager::Instance()->PlayAt("LaserImpacts", feet);
    attacks.CreateEnergyBeamExplosionVFX(middle, true);
}

Routine AutomatedLaserBlast::killWhenCracked()
{
    constexpr double patience = 0.3;
    const Ref<Character> target = _targetCharacter;
    for (const double start = Time().Now; target && !target->IsLastWoundTold() && Time().Now < start + patience;)
        co_await NextFrame();
    if (target && target->IsAttachedAndAlive())
        target->Kill(nullptr, DamageSourceType::AutoLaser, -1);
}

void AutomatedLaserBlast::DestroyObject() { Find<PooledTemplateReference>()->DestroyOrReturnToPool(); }

} // namespace tarnwick
