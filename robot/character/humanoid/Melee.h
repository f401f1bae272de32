#pragma once
#include "core/foundation/Unfinished.h"
#include "engine/base/Vector.h"
#include "robot/character/AttackDirection.h"
#include "robot/character/humanoid/Faculty.h"
#include <map>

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
    bool IsAirCleaving() const { return _isAirCleaving; }
    void StopAirCleaving();
    float GetAttackSpeed() const;
    int GetAttackCount() const { return _numAttacksRendered; }
    /// Degrees by which a rider's chest has turned into his stroke.
    float GetRidingTorsoOffset() const { return _ridingTorsoRotationOffset; }

    // What clips tell.
    void OnSwordSwingStarted();
    void OnDualWieldingSwingStarted();
    void OnSecondaryWeaponSwingStarted();
    void OnAirCleaveIntroFinished();
    void TurnDamageOff();

    // Hits.
    void TrackAttackIDLanded(int attackID);
    bool WasAttackIDJustDeflected(int /*attackID*/) const
    {
        NotYet();
        return false;
    }
    void OnOwnArmorShattered(const Vector3& /*impactDirection*/) { NotYet(); }
    void OnWeaponCollidedWithArmor(const Vector3& /*impactDirection*/) { NotYet(); }

    // The hammer at rest swings to the side as the robot turns.
    void UpdateHammerIdleRight(const CommandStep&) { NotYet(); }
    void IncreaseIdleHammerRight(float /*value*/) { NotYet(); }

    void Listen() override;

private:
    AttackDirection chooseAttackDirection();
    void tryRenderAttack(int attackServerFrame, AttackDirection attackDirection);
    static float getAttackSkipDuration(int attackServerFrame);
    float getWeaponDisabledTimeAfterCut() const;
    bool isWaitingForMeleeStrikeToFinish(int serverFrame) const;
    bool isCutting() const;
    bool startDamage(WeaponModel* weapon);
    void playSwordSwingSound(WeaponModel& weapon);
    bool isUpperBodyIn(std::string_view state) const;
    void onLatestAttackServerFrameChanged();
    void onIsAirCleavingChanged();
    void onHammerIdleRightChanged() { NotYet(); }

    int _latestAttackServerFrameRendered = 0;
    int _numAttacksRendered = 0;
    bool _isAirCleaving = false;
    float _ridingTorsoRotationOffset = 0;
    /// With the time at which each hit.
    std::map<int, double> _lastAttackIDsLanded;
    double _lastLandedAttackTime = 0;
};

} // namespace tarnwick
