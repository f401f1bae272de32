#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "engine/world/RefValue.h"

namespace tarnwick
{

class Animator;
class Character;
class UpgradeDropRobotStationLaserTarget;

/// One beam of AutomatedLaserManager. It follows its target while it blinks faster and faster, fires, and breaks the
/// target a tenth of a second later. Its object is one unit long, along z, and is stretched.
class AutomatedLaserBlast : public Component
{
public:
    /// Units that it goes on behind the target once it fires.
    float ScaleBeyondCharacter = 0;
    /// How fast it blinks at last, in place of 1.
    float MaxTargetSpeedMultiplier = 3;

    static void Describe(TypeOf<AutomatedLaserBlast>& type);

    void AimAt(Character& targetCharacter, bool abortOnExit, int laserBlastServerID, float timeToActivateLaser);
    void AimAt(UpgradeDropRobotStationLaserTarget& dropStationTarget, float timeToActivateLaser);
    void ActivateLaser();
    /// Back to its pool.
    void DestroyObject();

    /// -1 for a beam at a station.
    int GetLaserBlastServerID() const { return _laserBlastServerID; }
    bool IsTargetingCharacter(const Character& character) const { return _targetCharacter.Get() == &character; }
    bool HasFired() const { return !_isStillTargeting; }

    // What its clips tell.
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
    /// On a client, once it has been cracked there.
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
