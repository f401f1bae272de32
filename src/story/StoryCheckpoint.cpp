#include "story/StoryCheckpoint.h"
#include "ai/CharacterTracker.h"
#include "flow/GameModeManager.h"
#include "flow/records/GameDataManager.h"
#include "flow/records/MetagameProgressManager.h"
#include "level/sections/LevelSectionManager.h"
#include "level/sections/SectionMember.h"
#include "robot/character/FirstPersonMover.h"
#include "upgrades/ArmorManager.h"

namespace tarnwick
{

void StoryCheckpoint::Describe(TypeOf<StoryCheckpoint>& type)
{
    using T = StoryCheckpoint;
    type.Base<LevelEditorBaseTrigger>();
    type.Field("IsFirstCheckpoint", &T::IsFirstCheckpoint).IncludeInLevelEditor();
    type.Field("PreserveEnemyTypeAndTransferCount", &T::PreserveEnemyTypeAndTransferCount).IncludeInLevelEditor();
    type.Field("DontSpawnPlayer", &T::DontSpawnPlayer).IncludeInLevelEditor();
    type.Field("SpawnStoryAlly", &T::SpawnStoryAlly).IncludeInLevelEditor();
    type.Field("MindTransferToNearestEnemy", &T::MindTransferToNearestEnemy).IncludeInLevelEditor();
    type.Field("RestoreTransferTypeFromSnapshot", &T::RestoreTransferTypeFromSnapshot).IncludeInLevelEditor();
}

void StoryCheckpoint::OnPlayerAboutToSpawn()
{
    ArmorManager::Instance()->ClearPlayerArmorData();
    setBodyAndTransfers();
    showSections();
}

void StoryCheckpoint::setBodyAndTransfers() const
{
    if (!PreserveEnemyTypeAndTransferCount)
        MetagameProgressManager::Instance()->SetCharacterTypeAndTransfersToStartOfChapter4(
            IsFirstCheckpoint ? EnemyType::Swordsman1 : EnemyType::Spear1);
    else if (RestoreTransferTypeFromSnapshot)
        GameDataManager::Instance()->RestoreMindTransferTypeSnapshot();
}

void StoryCheckpoint::showSections() const
{
    const SectionMember* member = Find<SectionMember>();
    if (!member || member->Sections.empty())
        return;
    LevelSectionManager& sections = *LevelSectionManager::Instance();
    const std::vector<std::string> ids = member->GetSectionGUIDs();
    if (!ids.front().empty() && GameModeManager::ShouldOnlyShowCheckpointSectionsOnLoad())
        sections.SetAllShowing(false);
    for (const std::string& id : ids)
        sections.SetShowing(id, true);
}

void StoryCheckpoint::OnPlayerSpawned() { Start(fireAtEndOfFrame()); }

Routine StoryCheckpoint::fireAtEndOfFrame()
{
    co_await EndOfFrame();
    triggerAllReceiversAndEnemies(false);
}

void StoryCheckpoint::TriggerMindTransferToNearestEnemy() { Start(moveMindIntoNearestEnemy()); }

Routine StoryCheckpoint::moveMindIntoNearestEnemy()
{
    co_await Seconds(0.5);
    const Ref<FirstPersonMover> target =
        CharacterTracker::Instance()->GetClosestLivingEnemyMindTransferTarget(Position());
    while (target && target->IsAlive() && !target->IsInitialized())
        co_await EndOfFrame();
    if (!target || !target->IsAlive())
    {
        TheLog().Message("Checkpoint " + DisplayName + " has no robot that the player can take over.");
        co_return;
    }
    target->SetToBeMainPlayer();
    target->MatchSpeedAndUpgradesToPlayerAfterTransfer();
    target->OnMindTransferFinished();
}

} // namespace tarnwick
