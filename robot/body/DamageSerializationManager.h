#pragma once
#include "core/foundation/Singleton.h"
#include "robot/body/MechBodyPartDamage.h"
#include <map>

namespace tarnwick
{

class Character;
class FirstPersonMover;

/// Carries the wounds of the player's robot to the next level, and over a restart of the game: they are a part of the
/// run (GameDataManager). Where the player's mind can move into the robot that killed him, it also remembers the wounds
/// of the others, until the next level.
class DamageSerializationManager : public Singleton<DamageSerializationManager>
{
public:
    bool DamageToCharacterShouldBeSerialized(const Character* damagedCharacter) const;
    void AddDamagePointToPlayerData(Character& damagedCharacter, const MechBodyPartID& bodyPartID,
                                    const CubelithPoint& point);
    void AddPartDetachment(Character& damagedCharacter, const MechBodyPartID& bodyPartID);
    void AddPartDamaged(Character& damagedCharacter, const MechBodyPartID& bodyPartID);
    /// Good until the next call.
    MechBodyPartDamage& GetDamageDataFor(Character& character, const MechBodyPartID& bodyPartID);

    /// Gives the newly built robot of the player its old wounds.
    void ApplyDamageTo(FirstPersonMover& mainPlayer);
    /// The player's mind has moved there.
    void CopyDamageFromEnemyToPlayerData(Character& enemy);
    void ClearPlayerDamageData();
    void ClearEnemyDamageData(Character& enemy);
    void ClearAllEnemyDamageData() { _enemyDamageDictionary.clear(); }

    void OnStarted() override;
    void OnDestroyed() override;

private:
    template <class Change>
    void record(Character& damagedCharacter, const MechBodyPartID& bodyPartID, const Change& change);

    std::map<Ref<Character>, std::vector<MechBodyPartDamage>> _enemyDamageDictionary;
};

} // namespace tarnwick
