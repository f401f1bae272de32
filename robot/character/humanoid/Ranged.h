#pragma once
#include "engine/base/Vector.h"
#include "robot/character/humanoid/Faculty.h"

namespace tarnwick
{

class ArrowProjectile;
class FireArrowEvent;
class Grenade;
class WorldAudioSource;

/// Bow and grenade. Whose keys move a robot sees his arrow fly at once, and the server's one flies ahead of what its
/// messages tell the others; the grenade is the server's alone.
class Ranged : public Faculty
{
public:
    using Faculty::Faculty;

    void ExecuteBow(const CommandStep& step);
    void ExecuteGrenade(const CommandStep& step);
    /// Aiming in slowed time costs energy.
    void DrainAimEnergy();

    /// An arrow is on the string.
    bool IsAimingBow() const { return _nockedArrow; }
    /// A number of -1 leaves it the one that it has.
    void CreateArrowAndDrawBow(int newArrowID);
    void ReleaseNockedArrow(int serverFrame, const Vector3& startPosition, const Vector3& startFlyDirection,
                            float rotationZ);
    void ProcessFireArrowEvent(const FireArrowEvent& fireArrowEvent);
    /// Takes it back to where it came from, and its energy too.
    void CancelArrowDrawn();
    /// And whatever else it was about to let fly.
    void UnEquipNockedArrow();
    void StopSlowMoAiming();
    float GetNockedArrowRotation() const;
    /// In which it last let an arrow go; 0 for never.
    int GetLatestArrowServerFrame() const { return _lastestArrowReleasedServerFrame; }
    /// While its player draws the bow the model slides there sideways, out of his line of sight.
    float GetModelTargetX() const { return _characterModelTargetX; }

    bool IsAimingGrenade() const { return _isAimingGrenade; }
    /// Where a grenade would fly from its hand.
    Vector3 GetGrenadeLaunchVelocity() const;

    void Listen(FirstPersonMoverState& state) override;

private:
    bool isBarred(const CommandStep& step) const;
    /// Along a player's line of sight, and not from the bow.
    bool isAimedByPlayer() const;
    void tryTurnArrow(const CommandStep& step);
    void tryDrawBow(const CommandStep& step);
    void tryReleaseNockedArrow(const CommandStep& step);
    void tryEngageAimTime(const CommandStep& step);
    void showAim(bool hasNockedArrow);
    void tryAimGrenade();
    void holdGrenade();
    void tryThrowGrenade();
    void putAwayGrenade();
    bool canPay(float energyCost, bool tellsPlayer) const;
    void onNockedArrowRotationChanged();

    Ref<ArrowProjectile> _nockedArrow;
    int _serverFrameBowDrawStarted = 0;
    int _lastestArrowReleasedServerFrame = 0;
    Ref<WorldAudioSource> _bowDrawSound;
    float _lastArrowRotationTime = 0;
    bool _isSlowMoAiming = false;
    float _slowMoAimEnergyDrain = 0;
    float _characterModelTargetX = 0;
    bool _isAimingGrenade = false;
    /// On the server.
    Ref<Grenade> _aimingGrendade;
};

} // namespace tarnwick
