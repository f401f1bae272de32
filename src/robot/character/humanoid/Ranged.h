#pragma once
#include "engine/base/Vector.h"
#include "engine/world/Routine.h"
#include "robot/character/humanoid/Faculty.h"

namespace tarnwick
{

class ArrowProjectile;
class FireArrowEvent;
class Grenade;
class WorldAudioSource;

/// Bow and grenade. The peer whose keys move a robot shows its arrow immediately. The server's own arrow is ahead of
/// the messages that other peers receive about it. Only the server controls grenades.
class Ranged : public Faculty
{
public:
    using Faculty::Faculty;

    void ExecuteBow(const CommandStep& step);
    void ExecuteGrenade(const CommandStep& step);
    /// Aiming in slow motion costs energy.
    void DrainAimEnergy();

    /// True if there is an arrow on the string.
    bool IsAimingBow() const { return _nockedArrow; }
    /// With an id of -1 the arrow keeps its own.
    void CreateArrowAndDrawBow(int newArrowID);
    void ReleaseNockedArrow(int serverFrame, const Vector3& startPosition, const Vector3& startFlyDirection,
                            float rotationZ);
    void ProcessFireArrowEvent(const FireArrowEvent& fireArrowEvent);
    /// Puts the arrow away and refunds its energy.
    void CancelArrowDrawn();
    /// Also puts away a grenade.
    void UnEquipNockedArrow();
    void PutAwayGrenade();
    void StopSlowMoAiming();
    float GetNockedArrowRotation() const;
    /// The frame in which it last shot an arrow; 0 if it never has.
    int GetLatestArrowServerFrame() const { return _lastestArrowReleasedServerFrame; }
    /// While its player draws the bow, the model slides sideways to this position, out of the player's line of sight.
    float GetModelTargetX() const { return _characterModelTargetX; }

    bool IsAimingGrenade() const { return _isAimingGrenade; }
    /// Where a grenade would start: in its hand or, if there is a wall between chest and hand, right in front of the
    /// chest.
    Vector3 GetGrenadeLaunchPosition() const;
    /// The velocity at which a grenade would leave its hand.
    Vector3 GetGrenadeLaunchVelocity() const;

    void Listen(FirstPersonMoverState& state) override;
    void ShowState() override;

private:
    /// What the state's AttackDirection tells observers about a grenade. Strokes and kicks only use numbers up to 7.
    enum class GrenadeMove
    {
        PutAway,
        Aim = 8,
        Throw,
        NextThrow
    };

    bool isBarred(const CommandStep& step) const;
    /// True if it shoots along its player's line of sight, and not from the bow.
    bool isAimedByPlayer() const;
    void tryTurnArrow(const CommandStep& step);
    void tryDrawBow(const CommandStep& step);
    void tryReleaseNockedArrow(const CommandStep& step);
    bool seesOpponent() const;
    Vector3 startInSight(const Vector3& eye, const Vector3& direction) const;
    void tryEngageAimTime(const CommandStep& step);
    void showAim(bool hasNockedArrow);
    void tryAimGrenade();
    void holdGrenade();
    void tryThrowGrenade();
    /// Shows the move here, and tells observers.
    void moveArm(GrenadeMove move);
    void showArm(GrenadeMove move);
    Routine followArmAtEndOfFrame();
    bool canPay(float energyCost, bool tellsPlayer) const;
    void onNockedArrowRotationChanged();
    void onAttackDirectionChanged();

    Ref<ArrowProjectile> _nockedArrow;
    int _serverFrameBowDrawStarted = 0;
    int _lastestArrowReleasedServerFrame = 0;
    Ref<WorldAudioSource> _bowDrawSound;
    float _lastArrowRotationTime = 0;
    bool _isSlowMoAiming = false;
    float _slowMoAimEnergyDrain = 0;
    float _characterModelTargetX = 0;
    bool _isAimingGrenade = false;
    GrenadeMove _latestThrow = GrenadeMove::PutAway;
    /// Only on the server.
    Ref<Grenade> _aimingGrendade;
};

} // namespace tarnwick
