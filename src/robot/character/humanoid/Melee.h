#pragma once
#include "robot/character/AttackDirection.h"
#include "robot/character/humanoid/Faculty.h"
#include "robot/character/humanoid/RecentAttacks.h"

namespace tarnwick
{

class WeaponModel;

/// Strokes with sword, hammer and spear. During a swing, the weapon only does damage while the clip says so.
class Melee : public Faculty
{
public:
    using Faculty::Faculty;

    /// True if it has a melee weapon in its hand.
    bool IsArmed() const;
    void Execute(const CommandStep& step);
    /// Call this in each frame. It turns off the damage once the upper body no longer strikes, in case the clip was
    /// interrupted, for example by an ability.
    void RestoreUpperBodyAfterAttack();

    /// Also true during the pause after a stroke. A negative frame means the current one.
    bool IsSwinging(int serverFrame = -1) const;
    bool IsSwingingHorizontally() const;
    bool IsWeaponDamageActive() const;
    bool CantAttackInDirection(AttackDirection attackDirection) const;
    bool IsAirCleaving() const { return _isAirCleaving; }
    void StopAirCleaving();
    float GetAttackSpeed() const;
    /// Seconds from the start of a stroke with the current weapon to the start of the next.
    float GetWeaponDisabledTimeAfterCut() const;
    int GetLatestAttackServerFrame() const { return _latestAttackServerFrameRendered; }
    /// Returns how many seconds ago a stroke or kick began, since this peer may hear of it late.
    static float GetAttackSkipDuration(int attackServerFrame);
    int GetAttackCount() const { return _numAttacksRendered; }
    /// How far a rider's chest has turned into the stroke, in degrees.
    float GetRidingTorsoOffset() const { return _ridingTorsoRotationOffset; }
    void ForgetRidingTorsoOffset() { _ridingTorsoRotationOffset = 0; }

    // Events of clips.
    void OnSwordSwingStarted();
    void OnDualWieldingSwingStarted();
    void OnSecondaryWeaponSwingStarted();
    void OnAirCleaveIntroFinished();
    void TurnDamageOff();
    void ForceDamageActive(bool value);

    // Attacks that have hit the robot, and its own attacks that have hit.
    void TrackAttackIDLanded(int attackID) { _landed.Add(attackID); }
    bool HasJustLanded(int attackID) const { return _landed.Has(attackID); }

    // A hammer at rest swings to the side as the robot turns: 0 is left, 1 is right.
    void UpdateHammerIdleRight(const CommandStep& step);
    void SetIdleHammerRight(float value);
    void IncreaseIdleHammerRight(float value) { SetIdleHammerRight(Clamp01(_hammerIdleRight + value)); }

    void Listen(FirstPersonMoverState& state) override;

private:
    AttackDirection chooseAttackDirection(const Push& push);
    void tryRenderAttack(int attackServerFrame, AttackDirection attackDirection);
    bool isWaitingForMeleeStrikeToFinish(int serverFrame) const;
    bool isCutting() const;
    bool startDamage(WeaponModel* weapon);
    void playSwordSwingSound(WeaponModel& weapon);
    bool isUpperBodyIn(std::string_view state) const;
    void onLatestAttackServerFrameChanged();
    void onIsAirCleavingChanged();
    void onHammerIdleRightChanged();

    int _latestAttackServerFrameRendered = 0;
    int _numAttacksRendered = 0;
    bool _isAirCleaving = false;
    bool _isDamageForced = false;
    float _ridingTorsoRotationOffset = 0;
    float _hammerIdleRight = 0.5f;
    RecentAttacks _landed;
};

} // namespace tarnwick
