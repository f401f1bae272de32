// Handles the network events of a match.
#include "ai/CharacterTracker.h"
#include "combat/PeerRole.h"
#include "combat/effects/AttackManager.h"
#include "combat/effects/SwordCutVisualizationManager.h"
#include "combat/weapons/SwordBlockArea.h"
#include "combat/weapons/WeaponKind.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "core/foundation/GameVersionManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "flow/ArenaLiftManager.h"
#include "flow/GameModeManager.h"
#include "level/objects/ToldToLatecomers.h"
#include "match/EmoteManager.h"
#include "match/MultiplayerMatchManager.h"
#include "match/MultiplayerPlayerInfoManager.h"
#include "match/MultiplayerPlayerInfoState.h"
#include "match/hub/MatchServer.h"
#include "modes/ArenaCoopManager.h"
#include "modes/BattleRoyaleManager.h"
#include "modes/CoopCustomGameManager.h"
#include "modes/Multiplayer1v1CustomGameManager.h"
#include "net/schema/ArmourEvents.h"
#include "net/schema/CustomGameEvents.h"
#include "net/schema/LevelObjectEvents.h"
#include "net/schema/LevelStreamingEvents.h"
#include "net/schema/MatchEvents.h"
#include "net/schema/MeleeEvents.h"
#include "online/GameModeExtensions.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "robot/character/FirstPersonMover.h"
#include "story/garbage/GarbageManager.h"
#include "upgrades/ArmorManager.h"
#include "upgrades/UpgradeManager.h"
#include "upgrades/abilities/GiveArmorAbility.h"

namespace tarnwick
{

namespace
{
FirstPersonMover* humanoidWithID(NetworkId id)
{
    Character* robot = id.IsNone() ? nullptr : CharacterTracker::Instance()->GetCharacterWithNetworkID(id);
    return robot ? robot->As<FirstPersonMover>() : nullptr;
}

bool isStriking(const FirstPersonMover& robot)
{
    return robot.GetCurrentAnimatorStateInfo().FullPath.starts_with("Base Layer.Strike");
}

/// In co-op, a player's own client decides about parries in the player's fights with enemies. But the server may have
/// seen the blades elsewhere. If it has stopped an enemy's stroke that still goes on here, both robots react as if
/// their blades had met here. But a player who has parried may already be striking back, and that stroke goes on. If
/// both were striking, the event can name either of them as the bearer.
void catchUpWithParry(const BlockSwordEvent& event, FirstPersonMover& bearer, FirstPersonMover& striker)
{
    const bool isBearerPlayer = bearer.IsPlayer();
    FirstPersonMover &player = isBearerPlayer ? bearer : striker, &enemy = isBearerPlayer ? striker : bearer;
    const bool isEnemyStopped = isBearerPlayer ? event.Player2BounceSword : event.Player1BounceSword,
               isPlayerStopped = isBearerPlayer ? event.Player1BounceSword : event.Player2BounceSword;
    if (!isEnemyStopped || !isStriking(enemy))
        return;
    if (!enemy.IsWeaponDamageActive() || player.HasFallenDown())
        return enemy.ProcessBlockEvent(event, !isBearerPlayer); // here, the stroke has not got that far yet
    enemy.OnSwordHitSword(player, nullptr, false); // first, because it may leave the player unable to parry
    // Only a stroke that already cuts can be the one that the server has stopped.
    if (!isStriking(player) || (isPlayerStopped && player.IsWeaponDamageActive()))
        player.OnSwordHitSword(enemy, nullptr, true);
    AttackManager::Instance()->CreateSwordBlockVFX(event.VFXPosition);
}

bool isFromHost(const NetworkEvent& event) { return MultiplayerPlayerInfoManager::Instance()->IsHost(event.Source()); }
} // namespace

// --- Requests from clients, for the server only ---

MultiplayerPlayerInfoState* MultiplayerMatchManager::senderOf(const NetworkEvent& event) const
{
    const Connection* sender = event.Source();
    MultiplayerPlayerInfoState* player = sender && TheSession().IsServer()
                                             ? MultiplayerPlayerInfoManager::Instance()->GetPlayerInfoState(*sender)
                                             : nullptr;
    return player && !player->IsDetached() ? player : nullptr;
}

void MultiplayerMatchManager::OnEvent(ClientLoadedLevelEvent& event)
{
    if (Connection* client = event.Source(); client && TheSession().IsServer())
        ToldToLatecomers::TellAll(*client);
    if (const MultiplayerPlayerInfoState* player = senderOf(event))
        _server->OnClientLoadedLevel(player->State()->PlayFabID);
}

void MultiplayerMatchManager::OnEvent(ClientCustomizeCharacterEvent& event)
{
    if (senderOf(event))
        MultiplayerPlayerInfoManager::Instance()->AddClientCustomizationDataToState(event);
}

void MultiplayerMatchManager::OnEvent(ClientEmoteEvent& event)
{
    const Connection* player = event.Source();
    if (!player || !TheSession().IsServer())
        return;
    for (FirstPersonMover* robot : CharacterTracker::Instance()->GetAllPlayers())
        if (robot->Net().Controller() == player &&
            EmoteManager::Instance()->IsEmoteAvailableToPlayer(robot->GetPlayFabID(), event.EmoteIndex))
            robot->SetActiveEmoteIndex(event.EmoteIndex);
}

void MultiplayerMatchManager::OnEvent(ClientGarbageInfoEvent& event)
{
    GarbageManager::Instance()->ProcessClientGarbageInfoEvent(event);
}

void MultiplayerMatchManager::OnEvent(ClientSelectedUpgradeEvent& event)
{
    const MultiplayerPlayerInfoState* player = senderOf(event);
    if (!player)
        return;
    const UpgradeManager& shop = *UpgradeManager::Instance();
    UpgradeManager::Instance()->OnRemoteClientSelectedUpgradeEvent(event);
    const std::string playFabID = player->State()->PlayFabID;
    // If the upgrade screen has no exit button, the last possible purchase closes it.
    if (GameModeManager::ShouldHideUpgradeExitButton() && !player->State()->HasConfirmedUpgrades &&
        !shop.HasAnyUpgradesAvailable(playFabID))
        After(shop.CloseUIDelay, [this, playFabID] { SetHasSelectedUpgradesAndCloseSpawnPoint(playFabID); });
}

void MultiplayerMatchManager::OnEvent(UpgradeSelectionCompleteEvent& event)
{
    if (const MultiplayerPlayerInfoState* player = senderOf(event))
        SetHasSelectedUpgradesAndCloseSpawnPoint(player->State()->PlayFabID);
}

void MultiplayerMatchManager::OnEvent(ClientRequestsUpgradeBotRelease& event)
{
    if (ArenaCoopManager* coop = ArenaCoopManager::Instance(); coop && senderOf(event))
        coop->OnClientRequestsUpgradeBotRelease(event);
}

void MultiplayerMatchManager::OnEvent(ClientPicksChallengeEvent& event)
{
    if (ArenaCoopManager* coop = ArenaCoopManager::Instance(); coop && senderOf(event))
        coop->ProcessClientPicksChallengeEvent(event);
}

void MultiplayerMatchManager::OnEvent(ClientRequestsStartingLevelNowEvent& event)
{
    if (MatchLeader* leader = MatchLeader::Instance();
        leader && GameModeExtensions::IsGameModeStringInvite(_gameModeString) && isFromHost(event))
        leader->OnClientRequestsStartingMatch();
}

void MultiplayerMatchManager::OnEvent(ClientRequestsFinalZoneActivation& event)
{
    if (BattleRoyaleManager* match = BattleRoyaleManager::Instance();
        match && IsGameModeBattleRoyaleInvite() && isFromHost(event))
        match->SetFinalZoneActivated();
}

void MultiplayerMatchManager::OnEvent(ClientCustomize1v1GameEvent& event)
{
    if (isFromHost(event))
        Multiplayer1v1CustomGameManager::Instance()->ProcessClientCustomizationEvent(event);
}

void MultiplayerMatchManager::OnEvent(ClientCustomizeCoopGameEvent& event)
{
    if (isFromHost(event))
        CoopCustomGameManager::Instance()->ProcessClientCustomizationEvent(event);
}

void MultiplayerMatchManager::OnEvent(ClientWantsToPlayAgainEvent& event)
{
    const MultiplayerPlayerInfoState* player = senderOf(event);
    if (MatchLeader* leader = MatchLeader::Instance(); leader && player)
        leader->OnClientWantsToPlayAgain(player->State()->PlayFabID);
    DispatchEvent(GlobalEvents::MultiplayerClientWantsToPlayAgain);
}

// --- Events from the server ---

void MultiplayerMatchManager::OnEvent(ServerRequestsGarbageInfoEvent& event)
{
    GarbageManager::Instance()->ProcessServerRequestsGarbageInfoEvent(event);
}

void MultiplayerMatchManager::OnEvent(PlayCommentatorSpeechEvent& event)
{
    SpeechAudioManager::Instance()->OnCommentatorSpeech(event);
}

void MultiplayerMatchManager::OnEvent(ArenaLiftStartedEvent& event)
{
    ArenaLiftManager::Instance()->ProcessArenaLiftStartedEvent(event);
}

void MultiplayerMatchManager::OnEvent(ArenaLiftArrivedEvent& event)
{
    ArenaLiftManager::Instance()->ProcessArenaLiftArrivedEvent(event);
}

void MultiplayerMatchManager::OnEvent(DebugServerLogEvent& event)
{
    TheLog().Message("SERVER LOG: " + event.Message.Get());
}

void MultiplayerMatchManager::OnEvent(ServerToClientsAdminCommand& event)
{
    SwordCutVisualizationManager& lines = *SwordCutVisualizationManager::Instance();
    switch (event.CommandType.As<ServerToClientAdminCommandType>())
    {
    case ServerToClientAdminCommandType::ActivateDebugSwordCutVisualization:
        return lines.TurnOn();
    case ServerToClientAdminCommandType::DeactivateDebugSwordCutVisualization:
        return lines.TurnOff();
    default:
        return;
    }
}

void MultiplayerMatchManager::OnEvent(CreateCoopSpawnVFXEvent& event)
{
    AttackManager::Instance()->CreateSpawnLightVFX(event.SpawnPosition);
    AudioManager::Instance()->PlayClipAtPosition(AudioLibrary::Instance()->CoopWaitingSpawnEnemy, event.SpawnPosition);
}

void MultiplayerMatchManager::OnEvent(JumpPadEvent& event)
{
    const FirstPersonMover* robot = humanoidWithID(event.PlayerID);
    const bool wasThrownHere =
        robot && robot->HasControl() && robot->HasActivatedJumpPadRecently(event.JumpPadUniqueIndex);
    if (!wasThrownHere)
        AttackManager::Instance()->CreateJumpPadVFX(event.VFXPosition, event.VFXEulerAngles, event.IsVFXForward);
}

void MultiplayerMatchManager::OnEvent(ForcefieldRepulsionEvent& event)
{
    AttackManager::Instance()->CreateForcefieldRepulseVFX(event.VFXPosition, event.VFXFacingDirection,
                                                          event.IsRepulsingArrow ? 3.0f : 1.0f);
    if (!event.IsRepulsingArrow && !GameVersionManager::IsDemoVersion())
        SpeechAudioManager::Instance()->PlayOneOffAudioClip("AnnounceAccessDenied", 1);
}

void MultiplayerMatchManager::OnEvent(BlockSwordEvent& event)
{
    FirstPersonMover *bearer = humanoidWithID(event.Player1ID), *striker = humanoidWithID(event.Player2ID);
    if (bearer && striker && SwordBlockArea::DecidesParry(*bearer, *striker))
        return catchUpWithParry(event, *bearer, *striker);
    if (bearer)
        bearer->ProcessBlockEvent(event, true);
    if (striker)
        striker->ProcessBlockEvent(event, false);
    AttackManager::Instance()->CreateSwordBlockVFX(event.VFXPosition);
    if (!event.Player1BounceSword && !event.Player2BounceSword)
        return; // the blades touched, but the stroke goes on
    const auto rings = [](const FirstPersonMover* robot)
    { return robot && WeaponKinds::All()[robot->GetEquippedWeaponType()].RingsWhenParrying; };
    const AudioLibrary& sounds = *AudioLibrary::Instance();
    AudioManager::Instance()->PlayClipAtPosition(
        rings(bearer) && rings(striker) ? sounds.SwordBlocks : sounds.SwordHitShield, event.VFXPosition);
}

void MultiplayerMatchManager::OnEvent(HammerHitShieldEvent& event)
{
    FirstPersonMover* striker = humanoidWithID(event.HammerOwnerID);
    if (striker && striker->IsAttachedAndAlive())
        striker->OnWeaponCollidedWithSwordBlockArea();
    if (CurrentPeerRole() == PeerRole::Server)
        return;
    AttackManager::Instance()->CreateArmorBreakVFX(event.ImpactPosition);
    AudioManager::Instance()->PlayClipAtPosition(AudioLibrary::Instance()->HammerHitShield, event.ImpactPosition);
}

// --- Armour, whose event can arrive before the robot exists ---

void MultiplayerMatchManager::OnEvent(ArmorAppliedEvent& event)
{
    const auto isTheSame = [&](const Hold<ArmorAppliedEvent>& other)
    { return other->PlayFabID == event.PlayFabID && other->NetworkID == event.NetworkID.Get(); };
    if (!tryApplyArmor(event) && std::ranges::none_of(_armorEventsWaitingForEntity, isTheSame))
        _armorEventsWaitingForEntity.emplace_back(event);
}

bool MultiplayerMatchManager::IsArmorWaitingFor(NetworkId robot) const
{
    return std::ranges::any_of(_armorEventsWaitingForEntity,
                               [robot](const auto& event) { return event->NetworkID == robot; });
}

bool MultiplayerMatchManager::tryApplyArmor(const ArmorAppliedEvent& event)
{
    const CharacterTracker& robots = *CharacterTracker::Instance();
    // A player's next robot must not get the armour of the previous one.
    Character* wearer = event.NetworkID.Get().IsNone() ? robots.TryGetLivingCharacterWithPlayFabID(event.PlayFabID)
                                                       : robots.GetCharacterWithNetworkID(event.NetworkID);
    if (!wearer)
        return false;
    if (!wearer->IsAlive())
        return true;
    if (!wearer->IsInitialized())
        return false;
    ArmorManager::Instance()->ApplyArmorTo(*wearer, true);
    DispatchEvent(GlobalEvents::MultiplayerArmorApplied);
    return true;
}

void MultiplayerMatchManager::OnEvent(ArmorWeldedEvent& event)
{
    if (!tryWeldArmor(event))
        _weldsWaitingForEntity.emplace_back(event);
}

bool MultiplayerMatchManager::tryWeldArmor(const ArmorWeldedEvent& event)
{
    const CharacterTracker& robots = *CharacterTracker::Instance();
    Character* wearer = robots.GetCharacterWithNetworkID(event.WearerNetworkID);
    if (!wearer || (wearer->IsAlive() && !wearer->IsInitialized()))
        return false;
    if (!wearer->IsAlive())
        return true;
    const auto part = event.BodyPartType.As<MechBodyPartType>();
    const FirstPersonMover* welder = humanoidWithID(event.WelderNetworkID);
    if (const GiveArmorAbility* ability = welder ? welder->GetAbility<GiveArmorAbility>() : nullptr)
        ability->WeldOn(*wearer, part);
    else
        ArmorManager::Instance()->AddArmorPiecesTo(*wearer, part);
    return true;
}

} // namespace tarnwick
