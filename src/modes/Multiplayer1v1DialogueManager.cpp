/*
 * Chooses the commentary for a duel on the server. For each death, nameByClones first looks at the
 * clones both players have left and at the state of the match. If it returns an empty name,
 * nameByBlow builds one from the weapon and the condition of both robots. The clone counts are
 * read as they are at that moment, so the death must already have been counted.
 */
#include "modes/Multiplayer1v1DialogueManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/describe/EnumNames.h"
#include "flow/GameFlowManager.h"
#include "match/MultiplayerPlayerInfoManager.h"
#include "match/MultiplayerPlayerInfoState.h"
#include "modes/GameFlow1v1Manager.h"
#include "modes/Multiplayer1v1CustomGameManager.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "robot/character/FirstPersonMover.h"

namespace tarnwick
{

namespace
{
// None stands for a weapon without a fire upgrade; nameByBlow tests for it before it asks the
// killer for the upgrade.
UpgradeType fireUpgradeOf(DamageSourceType weapon)
{
    switch (weapon)
    {
    case DamageSourceType::Sword:
        return UpgradeType::FireSword;
    case DamageSourceType::Hammer:
        return UpgradeType::FireHammer;
    case DamageSourceType::Arrow:
        return UpgradeType::FireArrow;
    case DamageSourceType::Spear:
        return UpgradeType::FireSpear;
    default:
        return UpgradeType::None;
    }
}

// A player who is unknown or detached counts as having no clones.
int clonesOf(const std::string& playFabID)
{
    const MultiplayerPlayerInfoState* player = MultiplayerPlayerInfoManager::Instance()->GetPlayerInfoState(playFabID);
    return player && !player->IsDetached() ? player->State()->NumClones : 0;
}
} // namespace

void Multiplayer1v1DialogueManager::Describe(TypeOf<Multiplayer1v1DialogueManager>& type)
{
    using T = Multiplayer1v1DialogueManager;
    type.Field("DelayBeforeLevelIntro", &T::DelayBeforeLevelIntro).AtLeast(0);
    type.Field("DelatBeforeKillCommentary", &T::DelatBeforeKillCommentary).AtLeast(0);
    type.Field("ChanceToCommentOnFirstBlood", &T::ChanceToCommentOnFirstBlood);
    type.Field("ChanceToCommentOnLastClone", &T::ChanceToCommentOnLastClone);
    type.Field("ChanceToCommentNoClonesOpponentFull", &T::ChanceToCommentNoClonesOpponentFull);
}

void Multiplayer1v1DialogueManager::OnMultiplayerMatchStartedServer()
{
    // Sets the flag and tests its old value in one step, so that a second call cannot register the
    // listeners again and play each line twice.
    if (std::exchange(_hasInitialized, true))
        return;
    GameFlowManager::Instance()->PlayCurrentLevelIntroSpeech(DelayBeforeLevelIntro);
    GlobalEventManager& events = *GlobalEventManager::Instance();
    // The listener keeps only the pointer to the name, so pass string literals, which outlive it.
    const auto commentOn = [&](Event<> event, const char* sequence)
    {
        events.AddEventListener(
            event, Callback<>(*this, [sequence] { SpeechAudioManager::Instance()->PlaySequence(sequence, true, 0); }));
    };
    commentOn(GlobalEvents::PlayerSurvivedDamageButDroppedAllWeapons, "PlayerSurvivedDamageButLostAllWeapons");
    commentOn(GlobalEvents::PlayerSurvivedDamageButLostLeg, "PlayerSurvivedDamageButLostLeg");
    // A comeback only counts within one level.
    events.AddEventListener(GlobalEvents::LevelSpawned,
                            Callback<>(*this, [this] { _playerHasBeenClonelessWithOpponentFullOfClones.clear(); }));
}

void Multiplayer1v1DialogueManager::CommentOnPlayerDeath(const Character& killedCharacter)
{
    // Called exactly once per death, because it draws random numbers and records players for later
    // comebacks.
    const std::string ofMatch = nameByClones(killedCharacter);
    SpeechAudioManager::Instance()->PlaySequence(ofMatch.empty() ? nameByBlow(killedCharacter) : ofMatch, true,
                                                 DelatBeforeKillCommentary);
}

std::string Multiplayer1v1DialogueManager::nameByClones(const Character& victim)
{
    const std::string id = victim.GetPlayFabID(),
                      opponent = MultiplayerPlayerInfoManager::Instance()->GetPlayFabIDOfOtherPlayer(id);
    const int his = clonesOf(id), others = clonesOf(opponent),
              atStart = Multiplayer1v1CustomGameManager::Instance()->GetStartClones();
    // In a duel without clones, 0 would mean both none left and all left. Requiring atStart > 0
    // keeps all three flags false there.
    const bool isCloneless = atStart > 0 && his == 0, isOpponentCloneless = atStart > 0 && others == 0,
               isOpponentFull = atStart > 0 && others == atStart;
    // With 3 clones each, a player who is down to 0 against 3 is recorded below. If the opponent
    // later drops to 0 as well, that opponent is the victim here and the recorded player has come
    // back.
    const bool isComeback =
        isCloneless && isOpponentCloneless && _playerHasBeenClonelessWithOpponentFullOfClones.contains(opponent);
    if (isCloneless && isOpponentFull)
        _playerHasBeenClonelessWithOpponentFullOfClones.insert(id);

    // A settled match always ends the choice here. Comeback is tested before the cloneless case
    // because it implies it. If nobody won, the empty name leaves the line to nameByBlow.
    if (const GameFlow1v1Manager* duel = GameFlow1v1Manager::Instance(); duel && duel->IsMatchSettled())
        return duel->NobodyWon()     ? ""
               : isComeback          ? "Killed1v1_MatchOverComeback"
               : isOpponentCloneless ? "Killed1v1_MatchOverOpponentCloneless"
               : isOpponentFull      ? "Killed1v1_MatchOverFlawless"
                                     : "Killed1v1_MatchOver";
    // With 3 clones each, 5 are left after the first death. If the draw fails, the later cases
    // still get their turn.
    if (his + others == 2 * atStart - 1 && Chance().Value() < ChanceToCommentOnFirstBlood)
        return "Killed1v1_FirstBlood";
    if (isCloneless && isOpponentFull && Chance().Value() < ChanceToCommentNoClonesOpponentFull)
        return "Killed1v1_NoClonesOpponentFull";
    // Not left to chance, unlike the cases around it: from here on, neither player has a clone to
    // lose.
    if (isCloneless && isOpponentCloneless)
        return isComeback ? "Killed1v1_NobodyHasClonesComeback" : "Killed1v1_NobodyHasClones";
    return isCloneless && Chance().Value() < ChanceToCommentOnLastClone ? "Killed1v1_LastClone" : "";
}

// Goes from the most special circumstance to the plainest, and the first match wins. The last
// return always yields a name, so every death has a line.
std::string Multiplayer1v1DialogueManager::nameByBlow(const Character& victim)
{
    const std::string prefix = "KilledByDamage1v1_";
    // The casts give null if there is no killer or if the robot is of another class, hence the
    // checks below.
    const auto* killer = dynamic_cast<const FirstPersonMover*>(victim.GetKiller());
    const auto* fallen = dynamic_cast<const FirstPersonMover*>(&victim);
    const DamageSourceType weapon = victim.GetKilledByDamageSourceType();
    const bool isBladeOrHammer = weapon == DamageSourceType::Sword || weapon == DamageSourceType::Hammer;
    const bool isMelee = isBladeOrHammer || weapon == DamageSourceType::Spear;
    if (isBladeOrHammer && killer && killer->GetAttackCount() == 1)
        return prefix + "Single" + EnumName(weapon) + "Attack";
    if (isMelee && killer && killer->HasLegDamage())
        return prefix + "OneLeggedMelee";
    // Applies to every weapon, so a melee blow that damaged only the head counts too, even from a
    // killer in flight.
    if (fallen && fallen->HasDamageOnlyTo(MechBodyPartType::Head))
        return prefix + "Headshot";
    if (isMelee && killer && killer->IsJetpackEngaged())
        return prefix + "JetpackMeleeKill";
    const UpgradeType fire = fireUpgradeOf(weapon);
    // Both additions can apply: a kicked victim and a burning weapon give
    // KilledByDamage1v1_KickedFire, followed by the weapon's name.
    return prefix + (fallen && fallen->IsDownFromKickByOtherCharacter() ? "Kicked" : "") +
           (killer && fire != UpgradeType::None && killer->HasUpgrade(fire) ? "Fire" : "") + EnumName(weapon);
}

} // namespace tarnwick
