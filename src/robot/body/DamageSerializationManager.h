#pragma once
#include "core/foundation/Singleton.h"
#include "robot/body/MechBodyPartDamage.h"
#include <map>

namespace tarnwick
{

class Character;
class FirstPersonMover;

/// Carries the damage of the player's robot over to the next level. The damage is saved with the run (GameDataManager),
/// so it also survives a restart of the game. In modes where the player's mind can move into the robot that killed
/// them, this also remembers the damage of all other robots until the next level.
class DamageSerializationManager : public Singleton<DamageSerializationManager>
{
public:
    bool DamageToCharacterShouldBeSerialized(const Character* damagedCharacter) const;
    void AddDamagePointToPlayerData(Character& damagedCharacter, const MechBodyPartID& bodyPartID,
                                    const CubelithPoint& point);
    void AddPartDetachment(Character& damagedCharacter, const MechBodyPartID& bodyPartID);
    void AddPartDamaged(Character& damagedCharacter, const MechBodyPartID& bodyPartID);
    /// The reference is valid until the next call.
    MechBodyPartDamage& GetDamageDataFor(Character& character, const MechBodyPartID& bodyPartID);

    /// Applies the saved damage to the player's newly built robot.
    void ApplyDamageTo(FirstPersonMover& mainPlayer);
    /// Call this when the player's mind has moved into that robot.
    void CopyDamageFromEnemyToPlayerData(Character& enemy);
    void ClearPlayerDamageData();
    void ClearEnemyDamageData(Character& enemy);
    void ClearAllEnemyDamageData() { _enemyDamageDictionary.clear(); }

    void OnStarted() override;

private:
    template <class Change>
    void record(Character& damagedCharacter, const MechBodyPartID& bodyPartID, const Change& change);

    std::map<Ref<Character>, std::vector<MechBodyPartDamage>> _enemyDamageDictionary;
};

} // namespace tarnwick
