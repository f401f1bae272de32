#include "match/MultiplayerKillsManager.h"
#include "combat/effects/AttackManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/foundation/TimeManager.h"
#include "core/localization/LocalizationManager.h"
#include "engine/base/Text.h"
#include "engine/session/Session.h"
#include "flow/GameModeManager.h"
#include "match/MultiplayerPlayerInfoManager.h"
#include "modes/BattleRoyaleDialogueManager.h"
#include "modes/BattleRoyaleManager.h"
#include "net/schema/ArmourEvents.h"
#include "robot/character/FirstPersonMover.h"
#include "upgrades/UpgradeManager.h"

namespace tarnwick
{

namespace
{
FirstPersonMover* humanoid(Character* robot) { return robot ? robot->As<FirstPersonMover>() : nullptr; }
} // namespace

void MultiplayerKillsManager::Describe(TypeOf<MultiplayerKillsManager>& type)
{
    type.Field("MaxDoubleKillDelay", &MultiplayerKillsManager::MaxDoubleKillDelay).AtLeast(0);
}

void MultiplayerKillsManager::OnSessionStarted()
{
    if (TheSession().IsServer() && GameModeManager::ShouldTrackMultiplayerKills())
        InitializeServer();
}

void MultiplayerKillsManager::InitializeServer()
{
    if (std::exchange(_hasAddedEventListeners, true))
        return;
    GlobalEventManager::Instance()->AddEventListener(GlobalEvents::CharacterKilled, this,
                                                     &MultiplayerKillsManager::onCharacterKilled);
    _playfabIDToDouleKillData.clear();
}

// --- On the server ---

void MultiplayerKillsManager::onCharacterKilled(Character* deadCharacter)
{
    const FirstPersonMover* victim = humanoid(deadCharacter);
    // Whoever destroys himself, for example with a grenade, has had an accident.
    const auto somebodyElse = [&](Character* robot) { return robot == deadCharacter ? nullptr : humanoid(robot); };
    const FirstPersonMover* killer = somebodyElse(deadCharacter->GetKiller());
    const FirstPersonMover* kicker = victim && victim->IsDownFromKickByOtherCharacter()
                                         ? somebodyElse(victim->GetCharacterWhoKickedUsServer())
                                         : nullptr;
    // A player who kicks a robot into a hazard is already recorded as its killer.
    const DamageSourceType damage = deadCharacter->GetKilledByDamageSourceType();
    const bool wasKicked =
        kicker && (!killer || (killer == kicker && AttackManager::IsDamageFromEnvironmentHazard(damage)));
    if (wasKicked)
        killer = kicker;

    const int comboCount = killer && killer->IsAttached() && !killer->GetPlayFabID().empty() ? countKill(*killer) : 0;
    const BattleRoyaleManager* match = BattleRoyaleManager::Instance();
    if (GameModeManager::ShouldKillsAbsorbUpgrades() && match &&
        match->IsProgressAtLeast(BattleRoyaleMatchProgress::FightingStarted))
        transferUpgradesBetween(victim, killer);
    if (BattleRoyaleDialogueManager* commentary = BattleRoyaleDialogueManager::Instance();
        commentary && GameModeManager::IsBattleRoyale())
        commentary->CommentOnPlayerDeath(*deadCharacter, comboCount);

    auto report = MultiplayerKillEvent::Create(GlobalTargets::AllClients);
    report->DamageType = damage;
    report->WasKicked = wasKicked;
    report->VictimPlayFabID = deadCharacter->GetPlayFabID();
    report->VictimName = "[" + deadCharacter->CharacterName + "]";
    report->KillerPlayFabID = killer ? killer->GetPlayFabID() : std::string();
    sendWithNames(std::make_shared<Hold<MultiplayerKillEvent>>(std::move(report)));
}

int MultiplayerKillsManager::countKill(const FirstPersonMover& killer)
{
    const std::string playFabID = killer.GetPlayFabID();
    MultiplayerPlayerInfoManager::Instance()->IncreaseKillCount(playFabID);
    DoubleKillData& streak = _playfabIDToDouleKillData[playFabID];
    const float now = TimeManager::GetTavrinServerTime();
    const bool goesOn = streak.LastKillTime > 0 && now < streak.LastKillTime + MaxDoubleKillDelay;
    streak.ComboCount = goesOn ? streak.ComboCount + 1 : 1;
    streak.LastKillTime = now;
    return streak.ComboCount;
}

void MultiplayerKillsManager::transferUpgradesBetween(const FirstPersonMover* deadCharacter,
                                                      const FirstPersonMover* killer)
{
    if (deadCharacter && killer && killer->HasUpgrade(UpgradeType::KillsAbsorbsUpgrades) &&
        !deadCharacter->GetPlayFabID().empty() && !killer->GetPlayFabID().empty())
        UpgradeManager::Instance()->TransferUpgradesToPlayerAsMultiplayerServer(
            killer->GetPlayFabID(), deadCharacter->GetUpgradeTypesAndLevels());
}

void MultiplayerKillsManager::sendWithNames(const Report& report)
{
    const MultiplayerPlayerInfoManager& players = *MultiplayerPlayerInfoManager::Instance();
    players.TryGetDisplayName((*report)->VictimPlayFabID,
                              [&players, report](const std::string& victim)
                              {
                                  if (!*report)
                                      return;
                                  if (!victim.empty())
                                      (*report)->VictimName = victim;
                                  players.TryGetDisplayName((*report)->KillerPlayFabID,
                                                            [report](const std::string& killer)
                                                            {
                                                                if (*report)
                                                                    (*report)->KillerName = killer;
                                                                send(report);
                                                            });
                              });
    constexpr double patience = 2;
    if (*report)
        After(patience, [report] { send(report); });
}

void MultiplayerKillsManager::send(const Report& report)
{
    if (const Hold<MultiplayerKillEvent> event = std::exchange(*report, {}))
        event->Send();
}

// --- On the clients ---

void MultiplayerKillsManager::OnEvent(MultiplayerKillEvent& event)
{
    GlobalEventManager::Instance()->Dispatch(GlobalEvents::MultiplayerKillEventReceived, &event);
}

std::string MultiplayerKillsManager::GetKillFeedWeaponDescription(DamageSourceType damageSourceType, bool wasKicked)
{
    const LocalizationManager& texts = *LocalizationManager::Instance();
    const std::string weapon = texts.GetTranslatedString("killFeed" + EnumName(damageSourceType));
    return wasKicked ? Format(texts.GetTranslatedString("killFeedKick"), weapon) : weapon;
}

} // namespace tarnwick
