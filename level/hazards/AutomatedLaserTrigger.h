#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class Character;

/// A box in which the level's lasers fire at robots: at those who come in, at all that are lower than its top, or at
/// all that leave its square as seen from above. It only chooses whom, on the server; see AutomatedLaserManager.
class AutomatedLaserTrigger : public Component
{
public:
    /// A beam gives up once its target is outside of all zones.
    bool AbortOnExit = true;
    bool AutoKillOnLowerElevation = false, AutoKillIfOutsideXZ = false;
    /// Both together mean everybody, as none does.
    bool OnlyDamageEnemies = false, OnlyDamagePlayers = false;

    static void Describe(TypeOf<AutomatedLaserTrigger>& type);

    /// Where it would be fired at, and a little farther.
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
    bool isOutsideXZ(const Vector3& point) const;
    bool isWanted(const Character& robot) const;
    void fireAt(Character* robot) const;
    void fireAtUpgradeDrops() const;

    double _timeCreated = 0, _timeToCheckForAutoKills = 0;
    float _boundsMaxY = 0;
    bool _hasRegisteredWithManager = false, _hasBeenDisabled = false;
};

} // namespace tarnwick
