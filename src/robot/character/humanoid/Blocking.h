#pragma once
#include "engine/base/Vector.h"
#include "robot/character/BlockingDirection.h"
#include "robot/character/humanoid/Faculty.h"
#include "robot/character/humanoid/RecentAttacks.h"

namespace tarnwick
{

class BlockSwordEvent;
class UnbalanceOpponentUpgrade;

/// What happens when its weapon hits another weapon, a wall, armour or an arrow, and when its own armour breaks. The
/// server decides what happens between two blades, and clients show the result. In co-op, a player's client decides
/// about the player's fights with enemies.
class Blocking : public Faculty
{
public:
    using Faculty::Faculty;

    // Blade on blade.
    void OnSwordHitSword(FirstPersonMover& opponent, BlockSwordEvent* event, bool isPlayer1);
    void ProcessBlockEvent(const BlockSwordEvent& event, bool isPlayer1);
    const UnbalanceOpponentUpgrade* GetUnbalanceUpgrade() const;
    void FallFromOpponentSwordSwing(const FirstPersonMover& opponent);

    /// While unbalanced, it staggers until its upper body is back at rest.
    bool IsUnbalanced() const { return _isUnbalanced; }
    void RegainBalance() { _isUnbalanced = false; }

    /// Ends its swing, if there is one.
    void Bounce();
    bool BouncesOffEnvironment() const;
    bool HasJustBounced() const;

    // Armour.
    void OnWeaponCollidedWithArmor(const Vector3& impactDirection);
    void OnOwnArmorShattered(const Vector3& impactDirection);

    // Projectiles.
    void PlayBlockProjectileAnimation();
    void TrackAttackIDDeflected(int attackID) { _deflected.Add(attackID); }
    bool WasAttackIDJustDeflected(int attackID) const { return _deflected.Has(attackID); }

private:
    /// Returns false if its stroke continues.
    bool beBlocked(FirstPersonMover& blocker);
    BlockingDirection block(FirstPersonMover& striker);
    void setUnbalanced(float recoveryMultiplier, float waitBeforeRestore);
    void playBlockAnimation(BlockingDirection direction);
    void playBounceAnimation();
    void bePushedByArmor(const Vector3& direction);

    bool _isUnbalanced = false;
    double _lastSwordBounceTime = -1;
    RecentAttacks _deflected;
};

} // namespace tarnwick
