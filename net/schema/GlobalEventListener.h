#pragma once
#include "core/foundation/Singleton.h"
#include "engine/session/GlobalListener.h"
#include "net/schema/Listeners.h"

namespace tarnwick
{

/// Hears every event that concerns everybody, while it is enabled. Override OnEvent for those you care about.
class GlobalEventListener : public GlobalListener,
                            public IBodyPartDamageEventListener,
                            public IUpgradeSelectionCompleteEventListener,
                            public IClientSelectedUpgradeEventListener,
                            public IPlayCommentatorSpeechEventListener,
                            public IHammerImpactEventListener,
                            public IFireSpreadEventListener,
                            public IArmorAppliedEventListener,
                            public IDestroyArmorPieceEventListener,
                            public ICreateAndDrawArrowEventListener,
                            public IFireArrowEventListener,
                            public IDestroyArrowEventListener,
                            public ICancelArrowDrawEventListener,
                            public IDeflectedArrowEventListener,
                            public IJumpPadEventListener,
                            public IClientLoadedLevelEventListener,
                            public IFireTrapStartTimeEventListener,
                            public ITriggerActivatedEventListener,
                            public IForcefieldRepulsionEventListener,
                            public IClientWantsToPlayAgainEventListener,
                            public IBlockSwordEventListener,
                            public IClientCustomize1v1GameEventListener,
                            public IBattleRoyaleAdminCommandEventListener,
                            public ICreateAutomatedLaserBlastEventListener,
                            public IMultiplayerKillEventListener,
                            public IAllArmorDestroyedFromEMPEventListener,
                            public IActivateAutomatedLaserBlastEventListener,
                            public IDismissAutomatedLaserBlastEventListener,
                            public ISwordVisualizationEventListener,
                            public IDebugServerLogEventListener,
                            public IServerToClientsAdminCommandListener,
                            public IBodyPartDamageClientEventListener,
                            public IDestroyArmorPieceClientEventListener,
                            public IHammerImpactClientEventListener,
                            public IClientCustomizeBattleRoyaleEventListener,
                            public IClientRequestStreamingLevelDownloadListener,
                            public IClientRequestsStartingLevelNowEventListener,
                            public IClientRequestsFinalZoneActivationListener,
                            public ISendLevelDataEventListener,
                            public IServerReceivedLevelFromClientListener,
                            public IHammerHitShieldEventListener,
                            public IGenericStringForModdingEventListener,
                            public IClientRequestsUpgradeBotReleaseListener,
                            public IArenaLiftStartedEventListener,
                            public IBombDropperStartEventListener,
                            public IClientThinksEnemyDiedEventListener,
                            public IClientGarbageInfoEventListener,
                            public IServerRequestsGarbageInfoEventListener,
                            public IClientCustomizeCoopGameEventListener,
                            public ICreateCoopSpawnVFXEventListener,
                            public IClientEmoteEventListener,
                            public IClientCustomizeCharacterEventListener,
                            public IArenaLiftArrivedEventListener,
                            public IClientPicksChallengeEventListener,
                            public IMatchInstanceListener,
                            public IDestructibleBlockDestroyedEventListener
{
public:
    using IActivateAutomatedLaserBlastEventListener::OnEvent;
    using IAllArmorDestroyedFromEMPEventListener::OnEvent;
    using IArenaLiftArrivedEventListener::OnEvent;
    using IArenaLiftStartedEventListener::OnEvent;
    using IArmorAppliedEventListener::OnEvent;
    using IBattleRoyaleAdminCommandEventListener::OnEvent;
    using IBlockSwordEventListener::OnEvent;
    using IBodyPartDamageClientEventListener::OnEvent;
    using IBodyPartDamageEventListener::OnEvent;
    using IBombDropperStartEventListener::OnEvent;
    using ICancelArrowDrawEventListener::OnEvent;
    using IClientCustomize1v1GameEventListener::OnEvent;
    using IClientCustomizeBattleRoyaleEventListener::OnEvent;
    using IClientCustomizeCharacterEventListener::OnEvent;
    using IClientCustomizeCoopGameEventListener::OnEvent;
    using IClientEmoteEventListener::OnEvent;
    using IClientGarbageInfoEventListener::OnEvent;
    using IClientLoadedLevelEventListener::OnEvent;
    using IClientPicksChallengeEventListener::OnEvent;
    using IClientRequestsFinalZoneActivationListener::OnEvent;
    using IClientRequestsStartingLevelNowEventListener::OnEvent;
    using IClientRequestStreamingLevelDownloadListener::OnEvent;
    using IClientRequestsUpgradeBotReleaseListener::OnEvent;
    using IClientSelectedUpgradeEventListener::OnEvent;
    using IClientThinksEnemyDiedEventListener::OnEvent;
    using IClientWantsToPlayAgainEventListener::OnEvent;
    using ICreateAndDrawArrowEventListener::OnEvent;
    using ICreateAutomatedLaserBlastEventListener::OnEvent;
    using ICreateCoopSpawnVFXEventListener::OnEvent;
    using IDebugServerLogEventListener::OnEvent;
    using IDeflectedArrowEventListener::OnEvent;
    using IDestroyArmorPieceClientEventListener::OnEvent;
    using IDestroyArmorPieceEventListener::OnEvent;
    using IDestroyArrowEventListener::OnEvent;
    using IDestructibleBlockDestroyedEventListener::OnEvent;
    using IDismissAutomatedLaserBlastEventListener::OnEvent;
    using IFireArrowEventListener::OnEvent;
    using IFireSpreadEventListener::OnEvent;
    using IFireTrapStartTimeEventListener::OnEvent;
    using IForcefieldRepulsionEventListener::OnEvent;
    using IGenericStringForModdingEventListener::OnEvent;
    using IHammerHitShieldEventListener::OnEvent;
    using IHammerImpactClientEventListener::OnEvent;
    using IHammerImpactEventListener::OnEvent;
    using IJumpPadEventListener::OnEvent;
    using IMatchInstanceListener::OnEvent;
    using IMultiplayerKillEventListener::OnEvent;
    using IPlayCommentatorSpeechEventListener::OnEvent;
    using ISendLevelDataEventListener::OnEvent;
    using IServerReceivedLevelFromClientListener::OnEvent;
    using IServerRequestsGarbageInfoEventListener::OnEvent;
    using IServerToClientsAdminCommandListener::OnEvent;
    using ISwordVisualizationEventListener::OnEvent;
    using ITriggerActivatedEventListener::OnEvent;
    using IUpgradeSelectionCompleteEventListener::OnEvent;
};

/// Base of the managers that hear them.
template <class T>
using TavrinGlobalEventListenerSingleton = Singleton<T, GlobalEventListener>;

} // namespace tarnwick
