#include "modes/BattleRoyaleDialogueManager.h"
#include "ai/CharacterTracker.h"
#include "engine/describe/EnumNames.h"
#include "match/MultiplayerPlayerInfoManager.h"
#include "modes/BattleRoyaleManager.h"
#include "modes/BattleRoyaleUpgradeDropManager.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "robot/character/FirstPersonMover.h"
#include "ui/AnalyticsManager.h"

namespace tarnwick
{

namespace
{
bool isMelee(DamageSourceType type)
{
    return type == DamageSourceType::Sword || type == DamageSourceType::Hammer || type == DamageSourceType::Spear;
}

bool wasOnFire(const FirstPersonMover* killer, DamageSourceType type)
{
    static const std::map<DamageSourceType, UpgradeType> fires{{DamageSourceType::Sword, UpgradeType::FireSword},
                                                               {DamageSourceType::Hammer, UpgradeType::FireHammer},
                                                               {DamageSourceType::Arrow, UpgradeType::FireArrow},
                                                               {DamageSourceType::Spear, UpgradeType::FireSpear}};
    const auto fire = fires.find(type);
    return killer && fire != fires.end() && killer->HasUpgrade(fire->second);
}

int killsOf(const Character* robot)
{
    return robot ? MultiplayerPlayerInfoManager::Instance()->GetKillCount(robot->GetPlayFabID()) : 0;
}
} // namespace

void BattleRoyaleDialogueManager::Describe(TypeOf<BattleRoyaleDialogueManager>& type)
{
    using T = BattleRoyaleDialogueManager;
    type.Field("DelatBeforeKillCommentary", &T::DelatBeforeKillCommentary);
    type.Field("MinWaitBetweenKillAnnouncements", &T::MinWaitBetweenKillAnnouncements);
    type.Field("DelayBeforeDoubleKillAnnouncement", &T::DelayBeforeDoubleKillAnnouncement);
    type.Field("ChanceToCommentOnFirstBlood", &T::ChanceToCommentOnFirstBlood);
    type.Field("ChanceToCommentOnTwoKills", &T::ChanceToCommentOnTwoKills);
    type.Field("ChanceToCommentOnThreeOrMoreKills", &T::ChanceToCommentOnThreeOrMoreKills);
}

bool BattleRoyaleDialogueManager::ShouldCommentOnKillCount(int killCount) const
{
    return Chance().Value() < (killCount == 2 ? ChanceToCommentOnTwoKills : ChanceToCommentOnThreeOrMoreKills);
}

void BattleRoyaleDialogueManager::CommentOnPlayerDeath(const Character& killedCharacter, int /*killerComboCount*/)
{
    const BattleRoyaleManager* match = BattleRoyaleManager::Instance();
    const auto* victimRobot = dynamic_cast<const FirstPersonMover*>(&killedCharacter);
    Death death{.Victim = killedCharacter,
                .VictimRobot = victimRobot,
                .Killer = dynamic_cast<const FirstPersonMover*>(killedCharacter.GetKiller()),
                .DamageType = killedCharacter.GetKilledByDamageSourceType(),
                .IsInFight = match && match->IsProgressAtLeast(BattleRoyaleMatchProgress::FightingStarted),
                .KillsOfVictim = 0,
                .KillsOfKiller = 0,
                .PlayersAlive = CharacterTracker::Instance()->GetNumPlayerCharactersAlive(),
                .IsFirst = false};
    death.KillsOfKiller = killsOf(death.Killer);
    if (death.IsInFight)
    {
        death.KillsOfVictim = killsOf(&killedCharacter);
        if (death.PlayersAlive == 3)
            return;
        if (death.PlayersAlive == 1)
        {
            Start(announceWinner(death.DamageType, death.KillsOfVictim,
                                 victimRobot && victimRobot->IsDownFromKickByOtherCharacter()));
            return;
        }
        death.IsFirst = !std::exchange(_hasAnyoneDiedAfterMatchStart, true);
    }
    SpeechAudioManager& speech = *SpeechAudioManager::Instance();
    if (speech.GetTimeSinceLastSequenceStartServer() < MinWaitBetweenKillAnnouncements)
        return;
    if (const std::string sequence = chooseSequence(death); !sequence.empty())
        speech.PlaySequence(sequence, true, DelatBeforeKillCommentary);
}

std::string BattleRoyaleDialogueManager::chooseSequence(const Death& death)
{
    constexpr int streak = 3;
    const FirstPersonMover* killer = death.Killer;
    if (death.Victim.CharacterType == EnemyType::FireRaptor)
        return "BR_KilledRaptor";
    if (death.PlayersAlive < 2)
        return {};
    if (death.IsInFight)
    {
        if (death.PlayersAlive == 2)
            return "BR_Killed_OnlyTwoHumansLeft";
        if (death.KillsOfKiller > 1 && death.KillsOfKiller > _highestKillCountCommentedOn)
        {
            _highestKillCountCommentedOn = death.KillsOfKiller;
            return "BR_KillCount" + std::to_string(death.KillsOfKiller);
        }
        if (death.KillsOfVictim > 2)
            return killer ? "BR_HighKillCountPlayerKilledByPlayer" : "BR_HighKillCountPlayerDies";
        if (death.IsFirst && Chance().Value() < ChanceToCommentOnFirstBlood)
            return "BR_FirstBlood";
    }
    else if (death.KillsOfKiller == streak && _highWaitingRoomKillCountCommentedCount < 2)
        return ++_highWaitingRoomKillCountCommentedCount == 1 ? "BR_WaitingRoomFirstKillCountReaches3"
                                                              : "BR_WaitingRoomSecondKillCountReaches3";
    if (isMelee(death.DamageType) && killer && killer->HasLegDamage())
        return "BR_KilledBy_OneLeggedMelee";
    if (death.VictimRobot && death.VictimRobot->HasDamageOnlyTo(MechBodyPartType::Head))
        return "BR_KilledBy_Headshot";
    if (isMelee(death.DamageType) && killer && killer->IsJetpackEngaged())
        return "BR_KilledBy_JetpackMeleeKill";
    return composedName(death);
}

std::string BattleRoyaleDialogueManager::composedName(const Death& death)
{
    std::string name = death.IsInFight ? "BR_KilledBy_" : "BR_KilledInWaitingRoom_";
    if (death.VictimRobot && death.VictimRobot->IsDownFromKickByOtherCharacter())
        name += "Kicked";
    if (wasOnFire(death.Killer, death.DamageType))
        name += "Fire";
    return name + EnumName(death.DamageType);
}

Routine BattleRoyaleDialogueManager::announceWinner(DamageSourceType runnerUpKilledWithDamageType,
                                                    int runnerUpKillCount, bool runnerUpWasKicked)
{
    constexpr float untilSpeech = 2.5f;
    const FirstPersonMover* winner = CharacterTracker::Instance()->GetFirstLivingPlayerCharacter();
    if (!winner)
        co_return;
    const std::string playFabID = winner->GetPlayFabID();
    const BattleRoyaleUpgradeDropManager* upgrades = BattleRoyaleUpgradeDropManager::Instance();
    const int kills = killsOf(winner), drops = upgrades ? upgrades->GetDropClaimCount(playFabID) : 0;
    const bool wasLaser = runnerUpKilledWithDamageType == DamageSourceType::Laser;
    const char* sequence = wasLaser ? "BR_Victory_Laser" : "BR_Victory_NoUpgradeDrops";
    if (winner->IsRidingOtherCharacter())
        sequence = "BR_Victory_RidingRaptor";
    else if (kills == 0)
        sequence = "BR_Victory_NoKills";
    else if (winner->HasLegDamage())
        sequence = "BR_Victory_OneLeg";
    else if (runnerUpWasKicked)
        sequence = "BR_Victory_Kick";
    else if (runnerUpKillCount > 2 && runnerUpKillCount > kills)
        sequence = "BR_Victory_KilledHighKillCountPerson";
    else if (!wasLaser && drops > 0)
        sequence =
            upgrades->HasMostUpgradeDrops(playFabID, drops) ? "BR_Victory_HasMostUpgradeDrops" : "BR_Victory_Generic";
    if (AnalyticsManager* analytics = AnalyticsManager::Instance())
        analytics->LogLastBotStandingVictory(playFabID, runnerUpKilledWithDamageType, runnerUpWasKicked, kills,
                                             runnerUpKillCount, winner->HasLegDamage());
    co_await Seconds(untilSpeech);
    const BattleRoyaleManager* match = BattleRoyaleManager::Instance();
    if (CharacterTracker::Instance()->GetNumPlayerCharactersAlive() == 0 && !(match && match->GetWinner()))
        co_return; // the last two have died together
    SpeechAudioManager::Instance()->PlaySequence(sequence, true, 0);
}

} // namespace tarnwick
