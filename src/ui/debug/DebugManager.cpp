/*
 * Carries out debug commands on the running game. The methods for players, enemies, upgrades and
 * level objects act directly on the managers of this process. OnEvent is the way in for a remote
 * administrator: it checks the sender on the server, then calls one of the methods here or a match
 * or spectator manager. Server log lines go out to all clients, but only after EnableServerLogging
 * has run. DebugSphereManager stands apart from this and places marker objects in the world.
 */
#include "ui/debug/DebugManager.h"

#include "ai/CharacterTracker.h"
#include "ai/EnemyFactory.h"
#include "combat/effects/DamageSourceType.h"
#include "combat/effects/SwordCutVisualizationManager.h"
#include "engine/session/Connection.h"
#include "engine/session/Session.h"
#include "engine/world/App.h"
#include "flow/CloneManager.h"
#include "level/movers/MoveGroupMember.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "level/sections/SectionMember.h"
#include "match/MultiplayerPlayerInfoManager.h"
#include "match/MultiplayerSpectateManager.h"
#include "modes/BattleRoyaleManager.h"
#include "robot/character/Character.h"
#include "robot/character/FirstPersonMover.h"
#include "upgrades/UpgradeDescription.h"
#include "upgrades/UpgradeManager.h"

namespace tarnwick
{

namespace
{
/// Clears the field of every member that has one, including in the level's document. Returns how many were not empty.
template <class Member>
int clearMemberships(std::string Member::*field, const char* componentName, const char* fieldName)
{
    int count = 0;
    // The exchange empties the field and hands back the old text, so a member that was already
    // empty is neither counted nor written to the level. With the values "A", "" and "B" the
    // result is 2.
    for (Member* member : App::Current().World.All<Member>(Look::Everywhere))
        if (!std::exchange(member->*field, {}).empty())
        {
            ++count;
            if (ObjectPlacedInLevel* placed = member->template Find<ObjectPlacedInLevel>())
                placed->SetCustomInspectorStringValue(componentName, fieldName, "");
        }
    return count;
}

void showSwordCuts(bool value)
{
    // Also on the server, which sends its computed cuts to the clients.
    if (SwordCutVisualizationManager* lines = SwordCutVisualizationManager::Instance())
        value ? lines->TurnOn() : lines->TurnOff();
    // The clients are told even if this process has no visualization manager of its own.
    ServerToClientsAdminCommand::Post(GlobalTargets::AllClients,
                                      value ? ServerToClientAdminCommandType::ActivateDebugSwordCutVisualization
                                            : ServerToClientAdminCommandType::DeactivateDebugSwordCutVisualization);
}
} // namespace

void DebugManager::Describe(TypeOf<DebugManager>& type)
{
    using T = DebugManager;
    type.Field("ShowBodyPartSeams", &T::ShowBodyPartSeams);
    type.Field("HideUI", &T::HideUI);
    type.Field("DisableRotationSmoothing", &T::DisableRotationSmoothing);
    type.Method("KillPlayer", &T::KillPlayer);
    type.Method("KillClosestEnemy", &T::KillClosestEnemy);
    type.Method("KillAllEnemies", &T::KillAllEnemies);
    type.Method("CreateClone", &T::CreateClone);
    type.Method("MakePlayInvulnerable", &T::MakePlayInvulnerable);
    type.Method("RemoveAllSectionsAndMoveGroups", &T::RemoveAllSectionsAndMoveGroups);
}

void DebugManager::KillPlayer()
{
    if (Character* player = CharacterTracker::Instance()->GetPlayer())
        player->Kill(nullptr, DamageSourceType::None, -1);
}

// Does nothing without a player or a living enemy. The player goes to Kill as the first argument,
// where the other kill commands pass null.
void DebugManager::KillClosestEnemy()
{
    const CharacterTracker& robots = *CharacterTracker::Instance();
    if (Character* player = robots.GetPlayer())
        if (Character* enemy = robots.GetClosestLivingEnemyCharacter(player->Position()))
            enemy->Kill(player, DamageSourceType::None, -1);
}

void DebugManager::KillAllEnemies()
{
    // Inactive enemies are skipped, as well as dead ones.
    for (Character* enemy : CharacterTracker::Instance()->GetEnemyCharacters())
        if (enemy->Self().IsActive() && enemy->IsAlive())
            enemy->Kill(nullptr, DamageSourceType::None, -1);
}

void DebugManager::MakeOneEnemyBeOnPlayerTeam()
{
    // The exchange sets the flag and returns its old value, so robots already on the player's team
    // are passed over and the loop ends after the first one that changes sides.
    for (const Ref<Character>& robot : CharacterTracker::Instance()->GetAllLivingCharacters())
        if (robot && !std::exchange(robot->IsPlayerTeam, true))
            return;
}

void DebugManager::CreateClone() { CloneManager::Instance()->CreateClone(false); }

void DebugManager::MakePlayInvulnerable()
{
    if (FirstPersonMover* player = CharacterTracker::Instance()->GetPlayerRobot())
        player->MakeImmuneToDamage();
}

void DebugManager::DebugAddUpgrade(UpgradeType upgradeType, int level)
{
    UpgradeManager& upgrades = *UpgradeManager::Instance();
    upgrades.IncreaseSkillPoints();
    for (const Ref<UpgradeDescription>& upgrade : upgrades.UpgradeDescriptions)
        if (upgrade->UpgradeType == upgradeType && upgrade->Level == level)
        {
            // The upgrade counts as visible just for the attempt. Afterwards it gets its old
            // setting back, so that the tree looks as before.
            const bool wasVisible = std::exchange(upgrade->IsUpgradeVisible, true);
            upgrades.TryUpgradeAbility(*upgrade, false);
            upgrade->IsUpgradeVisible = wasVisible;
            return;
        }
}

void DebugManager::RemoveAllSectionsAndMoveGroups()
{
    const int sections = clearMemberships(&SectionMember::Sections, "SectionMember", "Sections");
    const int groups = clearMemberships(&MoveGroupMember::MoveGroup, "MoveGroupMember", "MoveGroup");
    TheLog().Message("Removed " + std::to_string(sections) + " sections and " + std::to_string(groups) +
                     " move groups!");
}

void DebugManager::SpawnEnemyFromAdminCommand(EnemyType enemyType, const std::string& requestedByPlayfabID)
{
    if (!TheSession().IsServer() || TheSession().IsSinglePlayer())
        return;
    // An asker who is dead or unknown gets no enemy, since the spot is worked out from a living
    // robot.
    const Character* asker = CharacterTracker::Instance()->TryGetLivingCharacterWithPlayFabID(requestedByPlayfabID);
    if (!asker)
        return;
    // With the asker at (0, 0, 0) and facing (0, 0, 1), the enemy is placed at (0, 0, 5). If the
    // spawn returns null, there is no AI to activate.
    if (Object* enemy = EnemyFactory::Instance()->SpawnEnemy(enemyType, asker->Position() + asker->Forward() * 5,
                                                             asker->Position()))
        enemy->Find<Character>()->WaitThenActivateAI(1);
}

void DebugManager::EnableServerLogging()
{
    // Set first, because the message below would be dropped while the flag is false.
    _isServerLoggingEnabled = true;
    TryLogServerDebugMessage("Server logging enabled!");
}

void DebugManager::TryLogServerDebugMessage(const std::string& message)
{
    // Unreliable, so a message may be lost on the way.
    if (_isServerLoggingEnabled)
        DebugServerLogEvent::Post({GlobalTargets::AllClients, Reliability::Unreliable}, message);
}

void DebugManager::TryLogServerDebugMessageThrottled(const std::string& message)
{
    // Times are rounded to whole seconds: 3.6 and 4.4 both give 4, so the second of these messages
    // is dropped.
    const auto second = static_cast<int>(std::lround(Time().Now));
    if (std::exchange(_lastThrottledServerDebugMessageSeconds, second) != second)
        TryLogServerDebugMessage(message);
}

void DebugManager::OnEvent(BattleRoyaleAdminCommandEvent& event)
{
    const Connection* sender = event.Source();
    // Goes on only if this is the server, the event has a sender, and the administrator test is
    // set and accepts that sender. The null checks must stay ahead of the call that relies on
    // them.
    if (!TheSession().IsServer() || !sender || !_isAdministrator || !_isAdministrator(*sender))
        return;
    using enum BattleRoyaleAdminCommandType;
    switch (const auto command = static_cast<BattleRoyaleAdminCommandType>(static_cast<int>(event.CommandType)))
    {
    case StartMatch:
        if (BattleRoyaleManager* match = BattleRoyaleManager::Instance())
            match->SetCountdownToDebugStartLevel();
        return;
    case TurnOnServerLogging:
        return EnableServerLogging();
    case MakeOneEnemyPlayerTeam:
        return MakeOneEnemyBeOnPlayerTeam();
    case ForcePlayerToSpectate:
        // The player is found from the sender's connection, so administrators can make only
        // themselves spectate.
        if (MultiplayerSpectateManager* spectators = MultiplayerSpectateManager::Instance())
            spectators->StartSpectatingForAdmin(MultiplayerPlayerInfoManager::Instance()->GetPlayFabID(*sender));
        return;
    case TurnOnSwordVisualization:
    case TurnOffSwordVisualization:
        return showSwordCuts(command == TurnOnSwordVisualization);
    // Other commands are ignored, among them MakeServerCrash, which DebugMenu can send.
    default:
        return;
    }
}

void DebugSphereManager::Describe(TypeOf<DebugSphereManager>& type)
{
    type.Field("DebugSphereTemplate", &DebugSphereManager::DebugSphereTemplate);
}

// Each call adds another copy of the template; no reference to it is kept here.
void DebugSphereManager::SpawnDebugSphere(const Vector3& worldPosition)
{
    App::Current().World.Instantiate(*DebugSphereTemplate, Placement(worldPosition, {}, &Self()));
}

} // namespace tarnwick
