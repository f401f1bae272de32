/*
 * Keeps lists of damage by body part: the main player's in the game data, the other robots' in a
 * map here. The Add methods go through one template, which asks whether the loss counts, finds or
 * makes the part's entry, changes it and marks the player's data as dirty. ApplyDamageTo plays the
 * player's list back onto a robot, and CopyDamageFromEnemyToPlayerData turns another robot's list
 * into the player's. Global events empty both stores.
 */
#include "robot/body/DamageSerializationManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/persistence/GameDataManager.h"
#include "flow/GameModeManager.h"
#include "robot/body/MechBodyPart.h"

namespace tarnwick
{

namespace
{
// Null when the part has no entry. The pointer leads into the vector, so it is good only until
// that grows.
MechBodyPartDamage* find(std::vector<MechBodyPartDamage>& damages, const MechBodyPartID& bodyPartID)
{
    auto found = std::find_if(damages.begin(), damages.end(),
                              [&](const MechBodyPartDamage& damage) { return damage.BodyPartID == bodyPartID; });
    return found == damages.end() ? nullptr : &*found;
}
} // namespace

void DamageSerializationManager::OnStarted()
{
    GlobalEventManager& events = *GlobalEventManager::Instance();
    events.AddEventListener(GlobalEvents::CloneActivated, this, &DamageSerializationManager::ClearPlayerDamageData);
    events.AddEventListener(GlobalEvents::PlayerDied, this, &DamageSerializationManager::ClearPlayerDamageData);
    events.AddEventListener(GlobalEvents::LevelSpawned, this, &DamageSerializationManager::ClearAllEnemyDamageData);
}

// Has to mirror OnStarted, pair by pair. The event manager may be gone before this one, hence the
// check.
void DamageSerializationManager::OnDestroyed()
{
    GlobalEventManager* events = GlobalEventManager::Instance();
    if (!events)
        return;
    events->RemoveEventListener(GlobalEvents::CloneActivated, this, &DamageSerializationManager::ClearPlayerDamageData);
    events->RemoveEventListener(GlobalEvents::PlayerDied, this, &DamageSerializationManager::ClearPlayerDamageData);
    events->RemoveEventListener(GlobalEvents::LevelSpawned, this, &DamageSerializationManager::ClearAllEnemyDamageData);
}

// Another robot counts only where the mind can move to its killer. Nothing is recorded once a
// robot is dead, the round is lost or a repair is going on, nor for null.
bool DamageSerializationManager::DamageToCharacterShouldBeSerialized(const Robot* damagedCharacter) const
{
    // Asked for every voxel that any robot loses: what is true of most comes first.
    return damagedCharacter &&
           (damagedCharacter->IsMainPlayer() || GameModeManager::ConsciousnessTransferToKillerEnabled()) &&
           damagedCharacter->IsAlive() && GameModeManager::SupportsSavingPlayerDamage() &&
           !Neighbour<RunningGame>().HasLostRound() && !Neighbour<UpgradeDefinitions>().IsRepairInProgress();
}

// The question comes before GetDamageDataFor because that one adds an entry for a part it does not
// know; a refused loss thus leaves no empty entry behind.
template <class Change>
void DamageSerializationManager::record(Robot& damagedCharacter, const MechBodyPartID& bodyPartID, const Change& change)
{
    if (!DamageToCharacterShouldBeSerialized(&damagedCharacter))
        return;
    change(GetDamageDataFor(damagedCharacter, bodyPartID));
    if (damagedCharacter.IsMainPlayer())
        GameDataManager::Instance()->SetDirtyLater();
}

// Called per voxel: three voxels lost from one part are three calls, but all land in the same
// entry.
void DamageSerializationManager::AddDamagePointToPlayerData(Robot& damagedCharacter, const MechBodyPartID& bodyPartID,
                                                            const CubelithPoint& point)
{
    record(damagedCharacter, bodyPartID, [&](MechBodyPartDamage& damage) { damage.AddDamagePoint(point); });
}

void DamageSerializationManager::AddPartDetachment(Robot& damagedCharacter, const MechBodyPartID& bodyPartID)
{
    record(damagedCharacter, bodyPartID, [](MechBodyPartDamage& damage) { damage.IsSevered = true; });
}

void DamageSerializationManager::AddPartDamaged(Robot& damagedCharacter, const MechBodyPartID& bodyPartID)
{
    record(damagedCharacter, bodyPartID, [](MechBodyPartDamage& damage) { damage.IsDamaged = true; });
}

MechBodyPartDamage& DamageSerializationManager::GetDamageDataFor(Robot& character, const MechBodyPartID& bodyPartID)
{
    // For another robot's first wound, the index operator makes its empty list.
    std::vector<MechBodyPartDamage>& damages = character.IsMainPlayer()
                                                   ? GameDataManager::Instance()->GetPlayerBodyPartDamages()
                                                   : _enemyDamageDictionary[&character];
    if (MechBodyPartDamage* known = find(damages, bodyPartID))
        return *known;
    // Growing the vector may move its entries, which ends the life of references handed out
    // earlier.
    return damages.emplace_back(bodyPartID);
}

void DamageSerializationManager::ApplyDamageTo(Robot& mainPlayer)
{
    // A copy: what the robot makes of them may be recorded again.
    std::vector<MechBodyPartDamage> damages = GameDataManager::Instance()->GetPlayerBodyPartDamages();
    const Object& robot = dynamic_cast<Component&>(mainPlayer).Self();
    for (MechBodyPart* part : robot.AllBelow<MechBodyPart>(Look::Everywhere))
    {
        const MechBodyPartDamage* damage = find(damages, part->GetBodyPartID());
        if (!damage)
            continue;
        // A severed part is hidden whole, so its recorded voxels no longer matter and are skipped.
        if (damage->IsSevered)
        {
            part->SeverConnectionWithParent();
            part->Self().SetActive(false);
        }
        else if (damage->HasHiddenVoxels())
            part->ApplyDamage(damage->HiddenVoxels);
        // Stands outside the choice above: a severed part can be marked as damaged too.
        if (damage->IsDamaged)
            mainPlayer.SetBodyPartDamaged(damage->BodyPartID.Type);
    }
}

// Without recorded wounds the player's data stays as it is. Otherwise the list is handed over
// before its entry is erased, as it lives in that entry.
void DamageSerializationManager::CopyDamageFromEnemyToPlayerData(Robot& enemy)
{
    auto known = _enemyDamageDictionary.find(&enemy);
    if (known == _enemyDamageDictionary.end())
        return;
    GameDataManager::Instance()->SetPlayerBodyPartDamages(known->second);
    _enemyDamageDictionary.erase(known);
}

void DamageSerializationManager::ClearPlayerDamageData() { GameDataManager::Instance()->ClearPlayerDamageData(); }

} // namespace tarnwick
