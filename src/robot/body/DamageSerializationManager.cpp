/*
 * Keeps a damage entry per body part for each recorded robot and replays the player's entries on a
 * new one. The Add methods all go through record, which first asks whether damage counts at the
 * moment and then edits the entry from GetDamageDataFor. The player's entries live in
 * GameDataManager, those of other robots in _enemyDamageDictionary, and
 * CopyDamageFromEnemyToPlayerData moves a list from the second to the first. The events registered
 * in OnStarted empty these stores.
 */
#include "robot/body/DamageSerializationManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "flow/GameFlowManager.h"
#include "flow/GameModeManager.h"
#include "flow/records/GameDataManager.h"
#include "robot/body/MechBodyPart.h"
#include "robot/character/Character.h"
#include "robot/character/FirstPersonMover.h"
#include "upgrades/UpgradeManager.h"
#include "upgrades/UpgradeStation.h"

namespace tarnwick
{

namespace
{
// Returns a pointer into the vector, which holds only until the vector grows, or null if the part
// has no entry.
MechBodyPartDamage* find(std::vector<MechBodyPartDamage>& damages, const MechBodyPartID& bodyPartID)
{
    auto found = std::find_if(damages.begin(), damages.end(),
                              [&](const MechBodyPartDamage& damage) { return damage.BodyPartID == bodyPartID; });
    return found == damages.end() ? nullptr : &*found;
}

bool isRepairInProgress()
{
    // Having no upgrade station counts as no repair in progress.
    const UpgradeStation* station = UpgradeManager::Instance()->UpgradeStation;
    return station && station->IsRepairInProgress();
}
} // namespace

// A new level clears only the enemies' entries. The player's must outlast it, and go when a clone
// is activated or the player dies.
void DamageSerializationManager::OnStarted()
{
    GlobalEventManager& events = *GlobalEventManager::Instance();
    events.AddEventListener(GlobalEvents::CloneActivated, this, &DamageSerializationManager::ClearPlayerDamageData);
    events.AddEventListener(GlobalEvents::PlayerDied, this, &DamageSerializationManager::ClearPlayerDamageData);
    events.AddEventListener(GlobalEvents::LevelSpawned, this, &DamageSerializationManager::ClearAllEnemyDamageData);
}

// Damage to other robots counts only in modes where the player can move into one of them, as it
// may then become the player's own. Nothing is recorded during a repair or after a lost round.
bool DamageSerializationManager::DamageToCharacterShouldBeSerialized(const Character* damagedCharacter) const
{
    // Called for every voxel that any robot loses, so the checks that rule out most robots come first.
    return damagedCharacter &&
           (damagedCharacter->IsMainPlayer() || GameModeManager::ConsciousnessTransferToKillerEnabled()) &&
           damagedCharacter->IsAlive() && GameModeManager::SupportsSavingPlayerDamage() &&
           !GameFlowManager::Instance()->HasLostRound() && !isRepairInProgress();
}

template <class Change>
void DamageSerializationManager::record(Character& damagedCharacter, const MechBodyPartID& bodyPartID,
                                        const Change& change)
{
    // Must come before GetDamageDataFor, which would otherwise leave an empty entry for damage
    // that does not count.
    if (!DamageToCharacterShouldBeSerialized(&damagedCharacter))
        return;
    change(GetDamageDataFor(damagedCharacter, bodyPartID));
    // Entries of other robots are not part of the game data, so they give no reason to save it.
    if (damagedCharacter.IsMainPlayer())
        GameDataManager::Instance()->SetDirtyLater();
}

void DamageSerializationManager::AddDamagePointToPlayerData(Character& damagedCharacter,
                                                            const MechBodyPartID& bodyPartID,
                                                            const CubelithPoint& point)
{
    record(damagedCharacter, bodyPartID, [&](MechBodyPartDamage& damage) { damage.AddDamagePoint(point); });
}

void DamageSerializationManager::AddPartDetachment(Character& damagedCharacter, const MechBodyPartID& bodyPartID)
{
    // Voxels recorded earlier stay in the entry, but ApplyDamageTo ignores them once the part is
    // severed.
    record(damagedCharacter, bodyPartID, [](MechBodyPartDamage& damage) { damage.IsSevered = true; });
}

void DamageSerializationManager::AddPartDamaged(Character& damagedCharacter, const MechBodyPartID& bodyPartID)
{
    record(damagedCharacter, bodyPartID, [](MechBodyPartDamage& damage) { damage.IsDamaged = true; });
}

MechBodyPartDamage& DamageSerializationManager::GetDamageDataFor(Character& character, const MechBodyPartID& bodyPartID)
{
    // For a robot without a list, operator[] creates an empty one.
    std::vector<MechBodyPartDamage>& damages = character.IsMainPlayer()
                                                   ? GameDataManager::Instance()->GetPlayerBodyPartDamages()
                                                   : _enemyDamageDictionary[&character];
    if (MechBodyPartDamage* known = find(damages, bodyPartID))
        return *known;
    // Growing the vector can move its entries, which is why a reference from an earlier call must
    // not be kept.
    return damages.emplace_back(bodyPartID);
}

void DamageSerializationManager::ApplyDamageTo(FirstPersonMover& mainPlayer)
{
    // A copy, since the changes to the robot can be recorded again.
    std::vector<MechBodyPartDamage> damages = GameDataManager::Instance()->GetPlayerBodyPartDamages();
    for (MechBodyPart* part : mainPlayer.Self().AllBelow<MechBodyPart>(Look::Everywhere))
    {
        const MechBodyPartDamage* damage = find(damages, part->GetBodyPartID());
        if (!damage)
            continue;
        if (damage->IsSevered)
        {
            // The whole part is switched off, so its missing voxels need not be applied one by
            // one.
            part->SeverConnectionWithParent();
            part->Self().SetActive(false);
        }
        else if (damage->HasHiddenVoxels())
            part->ApplyDamage(damage->HiddenVoxels);
        // Separate from the branches above: a severed part can be marked as damaged too. The mark
        // goes by the type of the part, not by its full ID.
        if (damage->IsDamaged)
            mainPlayer.SetBodyPartDamaged(damage->BodyPartID.Type);
    }
}

void DamageSerializationManager::CopyDamageFromEnemyToPlayerData(Character& enemy)
{
    auto known = _enemyDamageDictionary.find(&enemy);
    // A robot without recorded damage leaves the player's data as it is.
    if (known == _enemyDamageDictionary.end())
        return;
    // The list is handed over before the erase destroys it.
    GameDataManager::Instance()->SetPlayerBodyPartDamages(known->second);
    _enemyDamageDictionary.erase(known);
}

void DamageSerializationManager::ClearEnemyDamageData(Character& enemy) { _enemyDamageDictionary.erase(&enemy); }

void DamageSerializationManager::ClearPlayerDamageData() { GameDataManager::Instance()->ClearPlayerDamageData(); }

} // namespace tarnwick
