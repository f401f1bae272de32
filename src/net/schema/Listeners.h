#pragma once
#include "engine/session/Event.h"

namespace tarnwick
{

// Each event is declared here, together with its listener interface, and must be in one of the two lists below.
class BodyPartDamageEvent;
using IBodyPartDamageEventListener = Listener<BodyPartDamageEvent>;
class UpgradeSelectionCompleteEvent;
using IUpgradeSelectionCompleteEventListener = Listener<UpgradeSelectionCompleteEvent>;
class ClientSelectedUpgradeEvent;
using IClientSelectedUpgradeEventListener = Listener<ClientSelectedUpgradeEvent>;
class PlayCommentatorSpeechEvent;
using IPlayCommentatorSpeechEventListener = Listener<PlayCommentatorSpeechEvent>;
class HammerImpactEvent;
using IHammerImpactEventListener = Listener<HammerImpactEvent>;
class FireSpreadEvent;
using IFireSpreadEventListener = Listener<FireSpreadEvent>;
class ArmorAppliedEvent;
using IArmorAppliedEventListener = Listener<ArmorAppliedEvent>;
class ArmorWeldedEvent;
using IArmorWeldedEventListener = Listener<ArmorWeldedEvent>;
class DestroyArmorPieceEvent;
using IDestroyArmorPieceEventListener = Listener<DestroyArmorPieceEvent>;
class CreateAndDrawArrowEvent;
using ICreateAndDrawArrowEventListener = Listener<CreateAndDrawArrowEvent>;
class FireArrowEvent;
using IFireArrowEventListener = Listener<FireArrowEvent>;
class DestroyArrowEvent;
using IDestroyArrowEventListener = Listener<DestroyArrowEvent>;
class CancelArrowDrawEvent;
using ICancelArrowDrawEventListener = Listener<CancelArrowDrawEvent>;
class DeflectedArrowEvent;
using IDeflectedArrowEventListener = Listener<DeflectedArrowEvent>;
class JumpPadEvent;
using IJumpPadEventListener = Listener<JumpPadEvent>;
class ClientLoadedLevelEvent;
using IClientLoadedLevelEventListener = Listener<ClientLoadedLevelEvent>;
class FireTrapStartTimeEvent;
using IFireTrapStartTimeEventListener = Listener<FireTrapStartTimeEvent>;
class TriggerActivatedEvent;
using ITriggerActivatedEventListener = Listener<TriggerActivatedEvent>;
class ForcefieldRepulsionEvent;
using IForcefieldRepulsionEventListener = Listener<ForcefieldRepulsionEvent>;
class ClientWantsToPlayAgainEvent;
using IClientWantsToPlayAgainEventListener = Listener<ClientWantsToPlayAgainEvent>;
class BlockSwordEvent;
using IBlockSwordEventListener = Listener<BlockSwordEvent>;
class ClientCustomize1v1GameEvent;
using IClientCustomize1v1GameEventListener = Listener<ClientCustomize1v1GameEvent>;
class BattleRoyaleAdminCommandEvent;
using IBattleRoyaleAdminCommandEventListener = Listener<BattleRoyaleAdminCommandEvent>;
class CreateAutomatedLaserBlastEvent;
using ICreateAutomatedLaserBlastEventListener = Listener<CreateAutomatedLaserBlastEvent>;
class MultiplayerKillEvent;
using IMultiplayerKillEventListener = Listener<MultiplayerKillEvent>;
class AllArmorDestroyedFromEMPEvent;
using IAllArmorDestroyedFromEMPEventListener = Listener<AllArmorDestroyedFromEMPEvent>;
class ActivateAutomatedLaserBlastEvent;
using IActivateAutomatedLaserBlastEventListener = Listener<ActivateAutomatedLaserBlastEvent>;
class DismissAutomatedLaserBlastEvent;
using IDismissAutomatedLaserBlastEventListener = Listener<DismissAutomatedLaserBlastEvent>;
class SwordVisualizationEvent;
using ISwordVisualizationEventListener = Listener<SwordVisualizationEvent>;
class DebugServerLogEvent;
using IDebugServerLogEventListener = Listener<DebugServerLogEvent>;
class ServerToClientsAdminCommand;
using IServerToClientsAdminCommandListener = Listener<ServerToClientsAdminCommand>;
class BodyPartDamageClientEvent;
using IBodyPartDamageClientEventListener = Listener<BodyPartDamageClientEvent>;
class DestroyArmorPieceClientEvent;
using IDestroyArmorPieceClientEventListener = Listener<DestroyArmorPieceClientEvent>;
class HammerImpactClientEvent;
using IHammerImpactClientEventListener = Listener<HammerImpactClientEvent>;
class ClientCustomizeBattleRoyaleEvent;
using IClientCustomizeBattleRoyaleEventListener = Listener<ClientCustomizeBattleRoyaleEvent>;
class ClientRequestStreamingLevelDownload;
using IClientRequestStreamingLevelDownloadListener = Listener<ClientRequestStreamingLevelDownload>;
class ClientRequestsStartingLevelNowEvent;
using IClientRequestsStartingLevelNowEventListener = Listener<ClientRequestsStartingLevelNowEvent>;
class ClientRequestsFinalZoneActivation;
using IClientRequestsFinalZoneActivationListener = Listener<ClientRequestsFinalZoneActivation>;
class SendLevelDataEvent;
using ISendLevelDataEventListener = Listener<SendLevelDataEvent>;
class ServerReceivedLevelFromClient;
using IServerReceivedLevelFromClientListener = Listener<ServerReceivedLevelFromClient>;
class HammerHitShieldEvent;
using IHammerHitShieldEventListener = Listener<HammerHitShieldEvent>;
class GenericStringForModdingEvent;
using IGenericStringForModdingEventListener = Listener<GenericStringForModdingEvent>;
class ClientRequestsUpgradeBotRelease;
using IClientRequestsUpgradeBotReleaseListener = Listener<ClientRequestsUpgradeBotRelease>;
class ArenaLiftStartedEvent;
using IArenaLiftStartedEventListener = Listener<ArenaLiftStartedEvent>;
class BombDropperStartEvent;
using IBombDropperStartEventListener = Listener<BombDropperStartEvent>;
class ClientThinksEnemyDiedEvent;
using IClientThinksEnemyDiedEventListener = Listener<ClientThinksEnemyDiedEvent>;
class ClientGarbageInfoEvent;
using IClientGarbageInfoEventListener = Listener<ClientGarbageInfoEvent>;
class ServerRequestsGarbageInfoEvent;
using IServerRequestsGarbageInfoEventListener = Listener<ServerRequestsGarbageInfoEvent>;
class ClientCustomizeCoopGameEvent;
using IClientCustomizeCoopGameEventListener = Listener<ClientCustomizeCoopGameEvent>;
class CreateCoopSpawnVFXEvent;
using ICreateCoopSpawnVFXEventListener = Listener<CreateCoopSpawnVFXEvent>;
class ClientEmoteEvent;
using IClientEmoteEventListener = Listener<ClientEmoteEvent>;
class ClientCustomizeCharacterEvent;
using IClientCustomizeCharacterEventListener = Listener<ClientCustomizeCharacterEvent>;
class ArenaLiftArrivedEvent;
using IArenaLiftArrivedEventListener = Listener<ArenaLiftArrivedEvent>;
class ClientPicksChallengeEvent;
using IClientPicksChallengeEventListener = Listener<ClientPicksChallengeEvent>;
class MatchInstance;
using IMatchInstanceListener = Listener<MatchInstance>;
class DestructibleBlockDestroyedEvent;
using IDestructibleBlockDestroyedEventListener = Listener<DestructibleBlockDestroyedEvent>;
class EarlierDamageEvent;
using IEarlierDamageEventListener = Listener<EarlierDamageEvent>;
class LevelObjectStateEvent;
using ILevelObjectStateEventListener = Listener<LevelObjectStateEvent>;
class SendFallingEvent;
using ISendFallingEventListener = Listener<SendFallingEvent>;
class AntiSpawnCampRepulsionEvent;
using IAntiSpawnCampRepulsionEventListener = Listener<AntiSpawnCampRepulsionEvent>;
class CreateKickVFXEvent;
using ICreateKickVFXEventListener = Listener<CreateKickVFXEvent>;
class DashEvent;
using IDashEventListener = Listener<DashEvent>;

/// A list of events. The two lists below define the schema and the base classes of listeners.
template <class... E>
struct NetworkEvents
{
    template <class Base>
    class HeardBy : public Base, public Listener<E>...
    {
    public:
        using Listener<E>::OnEvent...;
    };
};
using EventsForAll = NetworkEvents<
    BodyPartDamageEvent, UpgradeSelectionCompleteEvent, ClientSelectedUpgradeEvent, PlayCommentatorSpeechEvent,
    HammerImpactEvent, FireSpreadEvent, ArmorAppliedEvent, DestroyArmorPieceEvent, CreateAndDrawArrowEvent,
    FireArrowEvent, DestroyArrowEvent, CancelArrowDrawEvent, DeflectedArrowEvent, JumpPadEvent, ClientLoadedLevelEvent,
    FireTrapStartTimeEvent, TriggerActivatedEvent, ForcefieldRepulsionEvent, ClientWantsToPlayAgainEvent,
    BlockSwordEvent, ClientCustomize1v1GameEvent, BattleRoyaleAdminCommandEvent, CreateAutomatedLaserBlastEvent,
    MultiplayerKillEvent, AllArmorDestroyedFromEMPEvent, ActivateAutomatedLaserBlastEvent,
    DismissAutomatedLaserBlastEvent, SwordVisualizationEvent, DebugServerLogEvent, ServerToClientsAdminCommand,
    BodyPartDamageClientEvent, DestroyArmorPieceClientEvent, HammerImpactClientEvent, ClientCustomizeBattleRoyaleEvent,
    ClientRequestStreamingLevelDownload, ClientRequestsStartingLevelNowEvent, ClientRequestsFinalZoneActivation,
    SendLevelDataEvent, ServerReceivedLevelFromClient, HammerHitShieldEvent, GenericStringForModdingEvent,
    ClientRequestsUpgradeBotRelease, ArenaLiftStartedEvent, BombDropperStartEvent, ClientThinksEnemyDiedEvent,
    ClientGarbageInfoEvent, ServerRequestsGarbageInfoEvent, ClientCustomizeCoopGameEvent, CreateCoopSpawnVFXEvent,
    ClientEmoteEvent, ClientCustomizeCharacterEvent, ArenaLiftArrivedEvent, ClientPicksChallengeEvent, MatchInstance,
    DestructibleBlockDestroyedEvent, ArmorWeldedEvent, EarlierDamageEvent, LevelObjectStateEvent>;
using EventsOfEntities = NetworkEvents<SendFallingEvent, AntiSpawnCampRepulsionEvent, CreateKickVFXEvent, DashEvent>;

} // namespace tarnwick
