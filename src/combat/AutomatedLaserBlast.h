#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "engine/world/RefValue.h"

namespace tarnwick
{

class Animator;
class Character;
class UpgradeDropRobotStationLaserTarget;

/// One beam of AutomatedLaserManager. It follows its target, blinks faster and faster, and then fires. The target
/// breaks a tenth of a second later. The beam's object is one unit long, along z, and is scaled to its length.
class AutomatedLaserBlast : public Component
{
public:
    /// How far the beam extends behind the target once it fires, in units.
    float ScaleBeyondCharacter = 0;
    /// Its final blinking speed. The initial speed is 1.
    float MaxTargetSpeedMultiplier = 3;

    static void Describe(TypeOf<AutomatedLaserBlast>& type);

    void AimAt(Character& targetCharacter, bool abortOnExit, int laserBlastServerID, float timeToActivateLaser);
    void AimAt(UpgradeDropRobotStationLaserTarget& dropStationTarget, float timeToActivateLaser);
    void ActivateLaser();
    /// Returns the beam to its pool.
    void DestroyObject();

    /// -1 if the beam is aimed at a station.
    int GetLaserBlastServerID() const { return _laserBlastServerID; }
    bool IsTargetingCharacter(const Character& character) const { return _targetCharacter.Get() == &character; }
    bool HasFired() const { return !_isStillTargeting; }

    // Called by its animation clips.
    void OnTargetingBeamVisible();
    void OnLaserFinished() { DestroyObject(); }

    void OnFrame() override;

private:
    void start(float timeToActivateLaser);
    void aim();
    void aimAt(const Vector3& point);
    Routine shatterTarget();
    void shatterStation();
    void shatterCharacter();
    /// On a client: kills the target once the server has cracked it, or after a short time.
    Routine killWhenCracked();
    bool giveUp();

    Ref<Character> _targetCharacter;
    Ref<UpgradeDropRobotStationLaserTarget> _dropStationTarget;
    bool _isStillTargeting = false;
    float _timeTargetedPlayer = 0, _timeToActivateLaser = 1;
    Ref<Animator> _animator;
    bool _abortOnExit = false;
    bool _isTargetingCharacter = false;
    double _timeTargetCharacterDisappeared = -1;
    int _laserBlastServerID = -1;
};

} // namespace tarnwick
