#pragma once
#include "robot/character/AttackDirection.h"
#include "robot/character/humanoid/Faculty.h"
#include "robot/character/humanoid/RecentAttacks.h"

namespace tarnwick
{

class WeaponModel;

/// Strokes of sword, hammer and spear. A swing that is under way damages only while its clip says so.
class Melee : public Faculty
{
public:
    using Faculty::Faculty;

    /// A melee weapon is in its hand.
    bool IsArmed() const;
    void Execute(const CommandStep& step);
    /// In each frame. Whatever has interrupted the clip: at rest nothing cuts.
    void RestoreUpperBodyAfterAttack();

    /// Also while it rests from the last stroke. A frame below zero is the present one.
    bool IsSwinging(int serverFrame = -1) const;
    bool IsSwingingHorizontally() const;
    bool IsWeaponDamageActive() const;
    bool CantAttackInDirection(AttackDirection attackDirection) const;
    bool IsAirCleaving() const { return _isAirCleaving; }
    void StopAirCleaving();
    float GetAttackSpeed() const;
    /// Seconds from the beginning of a stroke with the weapon in its hand to the next.
    float GetWeaponDisabledTimeAfterCut() const;
    int GetLatestAttackServerFrame() const { return _latestAttackServerFrameRendered; }
    /// Seconds of a stroke or kick that are over when this peer hears of it.
    static float GetAttackSkipDuration(int attackServerFrame);
    int GetAttackCount() const { return _numAttacksRendered; }
    /// Degrees by which a rider's chest has turned into his stroke.
    float GetRidingTorsoOffset() const { return _ridingTorsoRotationOffset; }
    void ForgetRidingTorsoOffset() { _ridingTorsoRotationOffset = 0; }

    // What clips tell.
    void OnSwordSwingStarted();
    void OnDualWieldingSwingStarted();
    void OnSecondaryWeaponSwingStarted();
    void OnAirCleaveIntroFinished();
    void TurnDamageOff();
    void ForceDamageActive(bool value);

    // Attacks that have hit it, or of its own that have hit.
    void TrackAttackIDLanded(int attackID) { _landed.Add(attackID); }
    bool HasJustLanded(int attackID) const { return _landed.Has(attackID); }

    // The hammer at rest swings to the side as the robot turns: 0 is left, 1 right.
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
    float _ridingTorsoRotationOffset = 0;
    float _hammerIdleRight = 0.5f;
    RecentAttacks _landed;
};

} // namespace tarnwick
