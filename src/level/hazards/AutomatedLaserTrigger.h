#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class Character;

/// A box that makes the level's lasers fire at robots: at those that enter it, at all that are below its top, or at all
/// that are outside it as seen from above. It only selects the targets, and only on the server; see
/// AutomatedLaserManager.
class AutomatedLaserTrigger : public Component
{
public:
    /// A beam stops once its target is outside all of these zones.
    bool AbortOnExit = true;
    bool AutoKillOnLowerElevation = false, AutoKillIfOutsideXZ = false;
    /// Setting both is the same as setting neither: everybody is a target.
    bool OnlyDamageEnemies = false, OnlyDamagePlayers = false;
    /// In levels with the arena, it only fires during the fight. Otherwise, it would hit players in the rooms below.
    bool SparesRoomsBelowArena = false;

    static void Describe(TypeOf<AutomatedLaserTrigger>& type);

    /// True if the robot is where the zone would fire at it, or slightly outside.
    bool IsCharacterInside(const Character& targetCharacter) const;

    void OnCreated() override;
    void OnStarted() override;
    void OnEnabled() override;
    void OnDisabled() override { _hasBeenDisabled = true; }
    void OnDestroyed() override;
    void OnFrame() override;
    void OnTriggerEnter(Collider& other) override;

private:
    void registerWithManager();
    bool isArmed() const;
    bool isOutsideXZ(const Vector3& point) const;
    bool isWanted(const Character& robot) const;
    void fireAt(Character* robot) const;
    void fireAtUpgradeDrops() const;

    double _timeCreated = 0, _timeToCheckForAutoKills = 0;
    float _boundsMaxY = 0;
    bool _hasRegisteredWithManager = false, _hasBeenDisabled = false;
};

} // namespace tarnwick
