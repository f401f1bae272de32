#pragma once
#include "core/foundation/Singleton.h"
#include "core/persistence/BodyDamageKeeper.h"
#include "robot/body/MechBodyPartDamage.h"
#include <map>

namespace tarnwick
{

/// Carries the wounds of the player's robot to the next level, and over a restart of the game: they are a part of the
/// run (GameDataManager). Where the player's mind can move into the robot that killed him, it also remembers the wounds
/// of the others, until the next level.
class DamageSerializationManager : public Singleton<DamageSerializationManager, BodyDamageKeeper>
{
public:
    bool DamageToCharacterShouldBeSerialized(const Robot* damagedCharacter) const;
    void AddDamagePointToPlayerData(Robot& damagedCharacter, const MechBodyPartID& bodyPartID,
                                    const CubelithPoint& point) override;
    void AddPartDetachment(Robot& damagedCharacter, const MechBodyPartID& bodyPartID) override;
    void AddPartDamaged(Robot& damagedCharacter, const MechBodyPartID& bodyPartID) override;
    /// Good until the next call.
    MechBodyPartDamage& GetDamageDataFor(Robot& character, const MechBodyPartID& bodyPartID);

    void ApplyDamageTo(Robot& mainPlayer) override;
    void CopyDamageFromEnemyToPlayerData(Robot& enemy) override;
    void ClearPlayerDamageData();
    void ClearEnemyDamageData(Robot& enemy) override { _enemyDamageDictionary.erase(&enemy); }
    void ClearAllEnemyDamageData() { _enemyDamageDictionary.clear(); }

    void OnStarted() override;
    void OnDestroyed() override;

private:
    template <class Change>
    void record(Robot& damagedCharacter, const MechBodyPartID& bodyPartID, const Change& change);

    std::map<Ref<Robot>, std::vector<MechBodyPartDamage>> _enemyDamageDictionary;
};

} // namespace tarnwick
