/*
 * Gives each event of the bus one fixed text, shared by those who dispatch and those who listen.
 * The GlobalEventManager finds the list of listeners by that text, and then compares argument
 * types to decide which of them a dispatch with an argument reaches. The constants are plain texts
 * and carry no type themselves, so the remark behind a name is the agreement that both sides have
 * to keep. Two events must not share a text, or they would share their listeners as well.
 */
#pragma once
#include <string_view>

/// The names of all events of the GlobalEventManager. Where an event carries an argument, its type stands behind the
/// name: dispatch and listen with exactly that type.
namespace tarnwick::GlobalEvents
{

// A string_view on a literal stays valid for the whole run, and inline constexpr gives all files
// that include this header the same object. With no type behind the name, the event is an Event<>:
// it is dispatched without argument, and its listeners take none.
inline constexpr std::string_view RemoteVersionLoaded = "RemoteVersionLoaded";
inline constexpr std::string_view ExitGame = "ExitGame";
// The bus and its registrations end with the scene, so a listener in the next scene has to
// register again. Once the bus is gone, DispatchEvent does nothing and reports nothing.
inline constexpr std::string_view ExitingToMainMenu = "ExitingToMainMenu";
// The spelling is the same in the constant and in the text, and has to be used as it stands.
// Changing the text alone keeps all users of the constant in step, but would lose anyone who
// writes the text out by hand.
inline constexpr std::string_view GameInitializtionCompleted = "GameInitializtionCompleted";
// Listeners get a copy of the pointer. The bus neither owns the character nor keeps it alive, so a
// listener that stores the pointer beyond the call must see to its lifetime itself.
inline constexpr std::string_view CharacterAdded = "CharacterAdded";     // Character*
inline constexpr std::string_view CharacterStarted = "CharacterStarted"; // Character*
// The type has to be float on both sides, because numbers are not converted between listeners.
// When 2.5f is dispatched as a float, a method taking float or const float& gets 2.5, while one
// taking double or int under the same name is passed over without an error.
inline constexpr std::string_view InsufficientEnergyAttempt =
    "InsufficientEnergyAttempt";                                       // float: the energy that was needed
inline constexpr std::string_view CharacterKilled = "CharacterKilled"; // Character*
// Unlike CharacterKilled, this one has no argument, so a method that takes a Character* cannot
// serve both. Registered here, it would end the dispatch with std::logic_error, and the listeners
// behind it would not be called.
inline constexpr std::string_view PlayerKilled = "PlayerKilled";
inline constexpr std::string_view PlayerKilledWithNoClones = "PlayerKilledWithNoClones";
inline constexpr std::string_view AvailableSkillPointsChanged = "AvailableSkillPointsChanged";
inline constexpr std::string_view ArenaLiftStartedUp = "ArenaLiftStartedUp";
inline constexpr std::string_view ArenaLiftStartedDown = "ArenaLiftStartedDown";
// The bus looks up the whole text, so a shared beginning means nothing to it. A listener of
// ArenaLiftStarted does not hear ArenaLiftStartedUp or ArenaLiftStartedDown unless those who move
// the lift dispatch this name too.
inline constexpr std::string_view ArenaLiftStarted = "ArenaLiftStarted";
inline constexpr std::string_view ArenaLiftPassedHalfwayPoint = "ArenaLiftPassedHalfwayPoint";
inline constexpr std::string_view ArenaLiftArrived = "ArenaLiftArrived";
inline constexpr std::string_view ArenaLiftArrivedAtArena = "ArenaLiftArrivedAtArena";
inline constexpr std::string_view PlayerExitedLift = "PlayerExitedLift";
inline constexpr std::string_view ArenaLiftPositionSet = "ArenaLiftPositionSet";
// The name itself is the state, as no argument tells it. Whoever follows the cursor needs two
// registrations, this one and CursorEnabled, and has to remove both.
inline constexpr std::string_view CursorDisabled = "CursorDisabled";
inline constexpr std::string_view CursorEnabled = "CursorEnabled";
inline constexpr std::string_view PlayerGrabbedForUpgrade = "PlayerGrabbedForUpgrade";
inline constexpr std::string_view PlayerReleasedFromUpgradeGrip = "PlayerReleasedFromUpgradeGrip";
inline constexpr std::string_view UpgradeCompleted = "UpgradeCompleted"; // UpgradeDescription*
inline constexpr std::string_view UpgradesReset = "UpgradesReset";
// Types are compared exactly as written, even where one pointer would convert to the other. A
// method taking another pointer type than FirstPersonMover* is skipped silently. UpgradeCompleted
// and UpgradesReset, just above, differ from this one: the first carries an UpgradeDescription*,
// the second nothing.
inline constexpr std::string_view UpgradesRefreshed = "UpgradesRefreshed"; // FirstPersonMover*
inline constexpr std::string_view ArenaSettingsRefreshed = "ArenaSettingsRefreshed";
inline constexpr std::string_view UpgradeUIClosed = "UpgradeUIClosed";
inline constexpr std::string_view UpgradeUIOpened = "UpgradeUIOpened";
inline constexpr std::string_view MaxEnergyChanged = "MaxEnergyChanged";
inline constexpr std::string_view PlayerTriedToChangeToDroppedBow = "PlayerTriedToChangeToDroppedBow";
inline constexpr std::string_view PlayerTriedToChangeToHammerWithNoArm = "PlayerTriedToChangeToHammerWithNoArm";
inline constexpr std::string_view PlayerTriedToKickWithLegDamage = "PlayerTriedToKickWithLegDamage";
inline constexpr std::string_view PlayerTriedKickingWithShield = "PlayerTriedKickingWithShield";
inline constexpr std::string_view PhotoModeWaitingForKill = "PhotoModeWaitingForKill";
inline constexpr std::string_view EnteredPhotoMode = "EnteredPhotoMode";
inline constexpr std::string_view ExitedPhotoMode = "ExitedPhotoMode";
// Only the outer const and reference are stripped before types are compared. A parameter of const
// MovingPlatform* is therefore a different type from MovingPlatform*, and its method would not be
// reached.
inline constexpr std::string_view MovingPlatformCreated = "MovingPlatformCreated"; // MovingPlatform*
inline constexpr std::string_view UILanguageChanged = "UILanguageChanged";
inline constexpr std::string_view PlayerWeaponChanged = "PlayerWeaponChanged";
// MetagameProgress travels as a value and not as a pointer. Listeners may take it by value or as a
// const reference, since both are reduced to the same type.
inline constexpr std::string_view LevelSpawnedWithProgressTrigger =
    "LevelSpawnedWithProgressTrigger"; // MetagameProgress
// A listener that needs just the next spawn can use AddEventListenerOnce. RemoveEventListener
// searches the lasting registrations alone, so it does not take such a listener out again.
inline constexpr std::string_view LevelSpawned = "LevelSpawned";
inline constexpr std::string_view LevelUnloaded = "LevelUnloaded";
inline constexpr std::string_view LevelCleanupStarted = "LevelCleanupStarted";
inline constexpr std::string_view LevelSkippedByPlayer = "LevelSkippedByPlayer";
inline constexpr std::string_view SpeechSentenceStarted = "SpeechSentenceStarted";
// Listeners have to declare Component* even when they expect a more particular speaker, and cast
// it afterwards. SpeechSequenceFinished carries no argument, so whoever needs the speaker at the
// end has to remember it from here.
inline constexpr std::string_view SpeechSequenceStarted = "SpeechSequenceStarted"; // Component*: who speaks it
inline constexpr std::string_view SpeechSequenceFinished = "SpeechSequenceFinished";
inline constexpr std::string_view SpeechSentenceCancelled = "SpeechSentenceCancelled";
inline constexpr std::string_view LastSpeechSentenceInSequenceStarted = "LastSpeechSentenceInSequenceStarted";
inline constexpr std::string_view CloneCreated = "CloneCreated";
inline constexpr std::string_view CloneDestroyed = "CloneDestroyed";
inline constexpr std::string_view CloneDestroyedByPlayer = "CloneDestroyedByPlayer";
inline constexpr std::string_view CloneActivated = "CloneActivated";
inline constexpr std::string_view PlayerDied = "PlayerDied";
inline constexpr std::string_view HumanFactsGenerated = "HumanFactsGenerated";
inline constexpr std::string_view GameRestarted = "GameRestarted";
inline constexpr std::string_view MetagameDataReset = "MetagameDataReset";
inline constexpr std::string_view AllGarbageDestroyed = "AllGarbageDestroyed";
// The pointer tells which target is meant, but not whether it was destroyed or deactivated. A
// listener for which that matters has to find it out by other means.
inline constexpr std::string_view GarbageDestroyedOrDeactivated = "GarbageDestroyedOrDeactivated"; // GarbageTarget*
inline constexpr std::string_view PlayerPushesGarbageSettingChanged = "PlayerPushesGarbageSettingChanged";
inline constexpr std::string_view SoundVolumeChanged = "SoundVolumeChanged";
inline constexpr std::string_view MusicVolumeChanged = "MusicVolumeChanged";
inline constexpr std::string_view CommentatorVolumeChanged = "CommentatorVolumeChanged";
inline constexpr std::string_view LevelDefeated = "LevelDefeated";
inline constexpr std::string_view PlayerJetpackEngaged = "PlayerJetpackEngaged";
inline constexpr std::string_view PlayerJetpackDisengaged = "PlayerJetpackDisengaged";
inline constexpr std::string_view EnvironmentBladeFailedToCut = "EnvironmentBladeFailedToCut";
inline constexpr std::string_view EscapeBotPickedUpPlayer = "EscapeBotPickedUpPlayer";
inline constexpr std::string_view PlayerEnteredHideoutShaft = "PlayerEnteredHideoutShaft";
inline constexpr std::string_view ChallengeCompleted = "ChallengeCompleted";
inline constexpr std::string_view CoopChallengeUpdated = "CoopChallengeUpdated";
inline constexpr std::string_view GhostLoweredForcefieldForEscape = "GhostLoweredForcefieldForEscape";
inline constexpr std::string_view DestroyTemporaryPlayerCameras = "DestroyTemporaryPlayerCameras";
// PlayerCameraEnabled further down carries a Camera* as well, so one method can be registered
// under both names. The two registrations are still separate: removing one leaves the other in
// place.
inline constexpr std::string_view DisabledOldMainCamera = "DisabledOldMainCamera"; // Camera*
inline constexpr std::string_view PlayerSurvivedDamageButDroppedAllWeapons = "PlayerSurvivedDamageButDroppedAllWeapons";
inline constexpr std::string_view PlayerSurvivedDamageButLostLeg = "PlayerSurvivedDamageButLostLeg";
inline constexpr std::string_view ConsciousnessTransfersLeftChanged = "ConsciousnessTransfersLeftChanged";
inline constexpr std::string_view PlayerInputEnabledFromAnimation = "PlayerInputEnabledFromAnimation";
inline constexpr std::string_view PlayerInputEnabled = "PlayerInputEnabled";
inline constexpr std::string_view AchievementCompleted = "AchievementCompleted";
// A listener without parameters is not reached by a dispatch that carries an argument. Even a
// method that has no use for the FirstPersonMover* must take it to be called.
inline constexpr std::string_view PlayerPressUseKey = "PlayerPressUseKey"; // FirstPersonMover*
inline constexpr std::string_view WarCubeActivated = "WarCubeActivated";
inline constexpr std::string_view CurrentMetagameProgressChanged = "CurrentMetagameProgressChanged";
// The constant and the type of its argument are spelled differently: SimpleAchivementEvent is the
// name, SimpleAchievementEvent the type. Both have to be written as they stand.
inline constexpr std::string_view SimpleAchivementEvent = "SimpleAchivementEvent";         // SimpleAchievementEvent
// Exactly int: an id held as an unsigned or a 64-bit number has to be converted before the
// dispatch, and listeners must take an int to hear it.
inline constexpr std::string_view PlayerAttackedGarbage = "PlayerAttackedGarbage";         // int: the attack id
inline constexpr std::string_view QuickJoinCheckingGameMode = "QuickJoinCheckingGameMode"; // GameMode
inline constexpr std::string_view CharacterPlayedEmote = "CharacterPlayedEmote";           // FirstPersonMover*
inline constexpr std::string_view CutsceneEntered = "CutsceneEntered";
inline constexpr std::string_view CutsceneExited = "CutsceneExited";
inline constexpr std::string_view AsteroidDamaged = "AsteroidDamaged";
inline constexpr std::string_view PlayerAnimatorTookControlOfPlayer =
    "PlayerAnimatorTookControlOfPlayer"; // FirstPersonMover*
inline constexpr std::string_view PlayerAnimatorAboutToReleasePlayer =
    "PlayerAnimatorAboutToReleasePlayer"; // FirstPersonMover*
inline constexpr std::string_view DestructibleBlockDestroyed = "DestructibleBlockDestroyed";
inline constexpr std::string_view TwitchLoginSuccess = "TwitchLoginSuccess";
// Carries the reason, while TwitchLoginSuccess carries nothing. One method cannot listen to both
// outcomes, because its parameters fit one of them at the most.
inline constexpr std::string_view TwitchLoginFailed = "TwitchLoginFailed"; // TwitchLoginFailureReason
inline constexpr std::string_view TwitchKillerBetAmountChanged = "TwitchKillerBetAmountChanged";
inline constexpr std::string_view TwitchKillerBetSettled = "TwitchKillerBetSettled";
inline constexpr std::string_view TwitchGameOverBetAmountChanged = "TwitchGameOverBetAmountChanged";
inline constexpr std::string_view TwitchGameOverBetSettled = "TwitchGameOverBetSettled";
inline constexpr std::string_view TwitchGameOverBetPoolInerestAdded =
    "TwitchGameOverBetPoolInerestAdded"; // float: the multiplier
inline constexpr std::string_view TwitchCheerPoolChanged = "TwitchCheerPoolChanged";
inline constexpr std::string_view TwitchLiveStreamsRefreshed = "TwitchLiveStreamsRefreshed";
inline constexpr std::string_view TwitchDevLiveStreamsRefreshed = "TwitchDevLiveStreamsRefreshed";
inline constexpr std::string_view TwitchDevVideosRefreshed = "TwitchDevVideosRefreshed";
inline constexpr std::string_view TwitchEnemySpawnedFromAudience = "TwitchEnemySpawnedFromAudience";
inline constexpr std::string_view DevIsLiveSettingChanged = "DevIsLiveSettingChanged";
inline constexpr std::string_view LevelEditorStarted = "LevelEditorStarted";
inline constexpr std::string_view ScreenDimensionsChanged = "ScreenDimensionsChanged";
inline constexpr std::string_view LevelEditorSelectionChanged = "LevelEditorSelectionChanged";
inline constexpr std::string_view LevelEditorDropdownChanged = "LevelEditorDropdownChanged";
inline constexpr std::string_view LevelEditorFieldVisibilityChanged = "LevelEditorFieldVisibilityChanged";
inline constexpr std::string_view LevelEditorFieldsValuesChanged = "LevelEditorFieldsValuesChanged";
inline constexpr std::string_view LevelEditorSceneDraggingStopped = "LevelEditorSceneDraggingStopped";
inline constexpr std::string_view LevelEditorToolChanged = "LevelEditorToolChanged";
inline constexpr std::string_view LevelEditorFileTreeChanged = "LevelEditorFileTreeChanged";
// The text says File where the constant says Level, and the text is what the bus looks up.
// LevelEditorLevelChanged and LevelEditorLevelSaved do the same, but LevelEditorLevelAboutToSave
// does not. The text can therefore not be derived from the constant, and a log or search has to
// use "LevelEditorFileOpened".
inline constexpr std::string_view LevelEditorLevelOpened = "LevelEditorFileOpened";
inline constexpr std::string_view LevelEditorLevelChanged = "LevelEditorFileChanged";
inline constexpr std::string_view LevelEditorCheckboxChanged = "LevelEditorCheckboxChanged";
// Listeners run inside the dispatch, before it returns to the caller. Work that they do here is
// done before a save that follows the dispatch, and an exception from one of them reaches the code
// that dispatched.
inline constexpr std::string_view LevelEditorLevelAboutToSave = "LevelEditorLevelAboutToSave";
inline constexpr std::string_view LevelEditorLevelSaved = "LevelEditorFileSaved";
inline constexpr std::string_view LevelEditorItemMovedScaledOrRotated = "LevelEditorItemMovedScaledOrRotated";
inline constexpr std::string_view LevelEditorDialogueOpenedOrClosed = "LevelEditorDialogueOpenedOrClosed";
inline constexpr std::string_view LevelEditorObjectCountChanged = "LevelEditorObjectCountChanged";
inline constexpr std::string_view ChallengeEditorSelectionChanged = "ChallengeEditorSelectionChanged";
inline constexpr std::string_view ChallengeEditorListChanged = "ChallengeEditorListChanged";
inline constexpr std::string_view LevelEditorDifficultyConfigurationsChanged =
    "LevelEditorDifficultyConfigurationsChanged";
inline constexpr std::string_view LevelEditorCurrentDifficultyIndexChanged = "LevelEditorCurrentDifficultyIndexChanged";
inline constexpr std::string_view LevelEditorEnemySpawned = "LevelEditorEnemySpawned";
inline constexpr std::string_view LevelEditorEnemyDeleted = "LevelEditorEnemyDeleted";
inline constexpr std::string_view EnemySpawnedFromLevelSpawnPoint = "EnemySpawnedFromLevelSpawnPoint";
inline constexpr std::string_view LevelEditorRiderChanged = "LevelEditorRiderChanged";
inline constexpr std::string_view LevelEditorAnimationSelectionChanged = "LevelEditorAnimationSelectionChanged";
inline constexpr std::string_view LevelEditorAnimationValuesChanged = "LevelEditorAnimationValuesChanged";
inline constexpr std::string_view LevelEditorObjectDeleted = "LevelEditorObjectDeleted";
inline constexpr std::string_view LevelEditorAnimationKeyframeChanged = "LevelEditorAnimationKeyframeChanged";
inline constexpr std::string_view LevelEditorAnimationKeyframeSelectionChanged =
    "LevelEditorAnimationKeyframeSelectionChanged";
inline constexpr std::string_view LevelEditorAnimationKeyframesAddedToSelection =
    "LevelEditorAnimationKeyframesAddedToSelection";
inline constexpr std::string_view LevelEditorAnimationKeyframesDeleted = "LevelEditorAnimationKeyframesDeleted";
inline constexpr std::string_view LevelEditorAnimationTrackCreated = "LevelEditorAnimationTrackCreated";
inline constexpr std::string_view LevelEditorAnimationTrackDeleted = "LevelEditorAnimationTrackDeleted";
inline constexpr std::string_view LevelEditorAnimationTrackOrderChanged = "LevelEditorAnimationTrackOrderChanged";
inline constexpr std::string_view LevelEditorResizablePanelResized = "LevelEditorResizablePanelResized";
inline constexpr std::string_view LightSettingsRefreshed = "LightSettingsRefreshed";
// Has to be dispatched as std::string, since the bus refuses const char* at compile time. A
// literal passed for it becomes a temporary that lives until the dispatch ends, so a listener that
// takes const std::string& must copy the id to keep it.
inline constexpr std::string_view CrossSceneTriggerDispatched =
    "CrossSceneTriggerDispatched"; // std::string: the cross-scene trigger id
inline constexpr std::string_view LevelEditorCameraViewportRefreshed = "LevelEditorCameraViewportRefreshed";
inline constexpr std::string_view LevelEditorAnimationPanelVisibilityChanged =
    "LevelEditorAnimationPanelVisibilityChanged";
inline constexpr std::string_view LevelEditorAnimationCurrentFrameChanged = "LevelEditorAnimationCurrentFrameChanged";
inline constexpr std::string_view LevelEditorTrackSelectionChanged = "LevelEditorTrackSelectionChanged";
inline constexpr std::string_view LevelEditorTimelineZoomLevelChanged = "LevelEditorTimelineZoomLevelChanged";
inline constexpr std::string_view LevelEditorAnimationPreviewInspectorValuesChanged =
    "LevelEditorAnimationPreviewInspectorValuesChanged";
inline constexpr std::string_view LevelEditorCinematicCameraPreviewChanged = "LevelEditorCinematicCameraPreviewChanged";
inline constexpr std::string_view LevelEditorUnhideTemporarilyHiddenItems = "LevelEditorUnhideTemporarilyHiddenItems";
inline constexpr std::string_view WorkshopUploadFailForSubscriberAgreement = "WorkshopUploadFailForSubscriberAgreement";
inline constexpr std::string_view LevelEditorHidingSpecialObjectsChanged = "LevelEditorHidingSpecialObjectsChanged";
inline constexpr std::string_view CinematicCameraTurnedOn = "CinematicCameraTurnedOn"; // LevelEditorCinematicCamera*
inline constexpr std::string_view LevelEditorDisplayNameChanged = "LevelEditorDisplayNameChanged";
// The bus checks whether the listener still exists, not whether the object behind the argument
// does. What may still be done with the pointer depends on the moment at which the dispatcher
// sends it.
inline constexpr std::string_view ObjectPlacedInLevelDestroyed = "ObjectPlacedInLevelDestroyed"; // ObjectPlacedInLevel*
inline constexpr std::string_view PlayerCameraEnabled = "PlayerCameraEnabled";                   // Camera*
inline constexpr std::string_view WorkshopNowPlayingChanged = "WorkshopNowPlayingChanged";
// uint64_t stands for different built-in types on different platforms. Listeners should name
// uint64_t itself, because unsigned long or unsigned long long matches on some platforms and is
// skipped on others.
inline constexpr std::string_view SteamPlayerNameChanged = "SteamPlayerNameChanged"; // uint64_t: whose name changed
inline constexpr std::string_view SteamInitializeUpdate = "SteamInitializeUpdate";
inline constexpr std::string_view WorkshopNowPlayingDescriptionsChanged = "WorkshopNowPlayingDescriptionsChanged";
inline constexpr std::string_view HideArenaToggleChanged = "HideArenaToggleChanged";
inline constexpr std::string_view SectionVisibilityChanged = "SectionVisibilityChanged";
// The section is named by its GUID alone. SectionVisibilityChanged and SectionMadeVisible name
// none, so their listeners have to look up for themselves what changed.
inline constexpr std::string_view SectionAboutToBeDeleted =
    "SectionAboutToBeDeleted"; // std::string: the section's GUID
inline constexpr std::string_view SectionMadeVisible = "SectionMadeVisible";
inline constexpr std::string_view LevelObjectsInstantiated = "LevelObjectsInstantiated";
inline constexpr std::string_view TimeAttackTimeLeftChanged = "TimeAttackTimeLeftChanged";
// The argument tells who fired, and the name alone tells with what. A listener is given the
// argument but not the name, so a single method registered for laser, missile and gatling gun
// cannot tell them apart; where the weapon matters, each needs its own method.
inline constexpr std::string_view AIFiredLaser = "AIFiredLaser";           // BattleCruiserAIController*
inline constexpr std::string_view AIFiredMissile = "AIFiredMissile";       // BattleCruiserAIController*
inline constexpr std::string_view AIFiredGatlingGun = "AIFiredGatlingGun"; // BattleCruiserAIController*
inline constexpr std::string_view SpaceCombatTutorialFinished = "SpaceCombatTutorialFinished";
inline constexpr std::string_view PlayerBattlecruiserLostShieldsFromMissile =
    "PlayerBattlecruiserLostShieldsFromMissile";
inline constexpr std::string_view TwitchWorkshopSuggestionAdded = "TwitchWorkshopSuggestionAdded";
inline constexpr std::string_view EndlessWorkshopItemsRefreshed = "EndlessWorkshopItemsRefreshed";
inline constexpr std::string_view BattleRoyaleWorkshopItemsRefreshed = "BattleRoyaleWorkshopItemsRefreshed";
// The bus keeps no record of past dispatches. A listener that registers during a pause does not
// hear of it, and has to ask for the present state when it starts.
inline constexpr std::string_view GamePaused = "GamePaused";
inline constexpr std::string_view GameUnpaused = "GameUnpaused";
inline constexpr std::string_view LevelEditorElevatorDoorsFullyOpened = "LevelEditorElevatorDoorsFullyOpened";
inline constexpr std::string_view ConsciousnessTransferStarted = "ConsciousnessTransferStarted";
// Has its own name beside ConsciousnessTransferStarted because one name cannot serve both forms. A
// dispatch without argument fails with std::logic_error as soon as it meets a listener that takes
// one.
inline constexpr std::string_view ConsciousnessTransferStartedForCharacter =
    "ConsciousnessTransferStartedForCharacter"; // FirstPersonMover*: the robot that the consciousness moves into
inline constexpr std::string_view ConsciousnessTransferComplete = "ConsciousnessTransferComplete";
inline constexpr std::string_view PlayerTeamOverrideMoveTargetSet = "PlayerTeamOverrideMoveTargetSet";
inline constexpr std::string_view AIControllerEnabled = "AIControllerEnabled";
inline constexpr std::string_view EndlessDifficultyShiftPresented = "EndlessDifficultyShiftPresented";
inline constexpr std::string_view MultiplayerPlayerInfoStateAttached =
    "MultiplayerPlayerInfoStateAttached"; // PlayerInfoState*
inline constexpr std::string_view MultiplayerPlayerInfoStateDetached =
    "MultiplayerPlayerInfoStateDetached"; // PlayerInfoState*
// Added and Removed carry a MultiplayerPlayerInfoState*, but Attached and Detached above a
// PlayerInfoState*. A method written for one pair and registered under the other is skipped
// without any message.
inline constexpr std::string_view MultiplayerPlayerInfoStateAdded =
    "MultiplayerPlayerInfoStateAdded"; // MultiplayerPlayerInfoState*
inline constexpr std::string_view MultiplayerPlayerInfoStateRemoved =
    "MultiplayerPlayerInfoStateRemoved"; // MultiplayerPlayerInfoState*
inline constexpr std::string_view MultiplayerPlayerNameChanged = "MultiplayerPlayerNameChanged"; // PlayerInfoState*
inline constexpr std::string_view MultiplayerLoginError = "MultiplayerLoginError"; // MultiplayerLoginErrorData
inline constexpr std::string_view CharacterGotPlayFabID = "CharacterGotPlayFabID"; // Character*
inline constexpr std::string_view PlayfabLoginSuccess = "PlayfabLoginSuccess";
inline constexpr std::string_view PlayfabLoginFail = "PlayfabLoginFail";
inline constexpr std::string_view PlayerPingUpdated = "PlayerPingUpdated";
inline constexpr std::string_view PlayerPlayFabIDUpdated = "PlayerPlayFabIDUpdated";
inline constexpr std::string_view PlayfabTitleDataDownloaded = "PlayfabTitleDataDownloaded";
inline constexpr std::string_view PlayfabTitleDataFail = "PlayfabTitleDataFail";
inline constexpr std::string_view PlayfabPlayerDataLoaded = "PlayfabPlayerDataLoaded";
inline constexpr std::string_view PlayfabPlayerBanOrWarningFound = "PlayfabPlayerBanOrWarningFound";
inline constexpr std::string_view MultiplayerSkillPointsUpdated = "MultiplayerSkillPointsUpdated";
inline constexpr std::string_view MultiplayerUpgradesUpdated = "MultiplayerUpgradesUpdated";
inline constexpr std::string_view MultiplayerUpgradesAwaitingServerConfirmationChanged =
    "MultiplayerUpgradesAwaitingServerConfirmationChanged";
inline constexpr std::string_view MultiplayerArmorApplied = "MultiplayerArmorApplied";
inline constexpr std::string_view MultiplayerUpgradeConfirmationChanged = "MultiplayerUpgradeConfirmationChanged";
inline constexpr std::string_view MultiplayerUpgradeScreenOpened = "MultiplayerUpgradeScreenOpened";
inline constexpr std::string_view ClientGainedControlOfCharacter = "ClientGainedControlOfCharacter";
inline constexpr std::string_view NumMultiplayerPlayersChanged = "NumMultiplayerPlayersChanged";
// PlayerInfoState* again, as for MultiplayerPlayerNameChanged, and not the
// MultiplayerPlayerInfoState* of the added and removed events.
inline constexpr std::string_view MultiplayerHostChanged = "MultiplayerHostChanged"; // PlayerInfoState*
inline constexpr std::string_view BattleRoyaleMinPlayersToStartUpdated = "BattleRoyaleMinPlayersToStartUpdated";
inline constexpr std::string_view LocalPlayerEliminatedFromBattleRoyaleMatch =
    "LocalPlayerEliminatedFromBattleRoyaleMatch";
inline constexpr std::string_view LocalPlayerWonBattleRotyaleMatch = "LocalPlayerWonBattleRotyaleMatch";
// Trigger ids, section GUIDs and backend ids are all std::string, so the type check cannot tell
// them apart. A method registered under the wrong one of these names is called all the same, with
// a text that means something else.
inline constexpr std::string_view PlayerStartedSelectingUpgradesInMultiplayer =
    "PlayerStartedSelectingUpgradesInMultiplayer"; // std::string: the player's backend id
inline constexpr std::string_view MultiplayerKillsChanged = "MultiplayerKillsChanged";
inline constexpr std::string_view MultiplayerKillEventReceived =
    "MultiplayerKillEventReceived"; // MultiplayerKillEvent*
inline constexpr std::string_view CurrentlySpectatingPlayerChanged =
    "CurrentlySpectatingPlayerChanged"; // SpectateTransitionInfo
inline constexpr std::string_view SpectateModePaused = "SpectateModePaused";
inline constexpr std::string_view MultiplayerClientWantsToPlayAgain = "MultiplayerClientWantsToPlayAgain";
inline constexpr std::string_view NumSharedCoopClonesChanged = "NumSharedCoopClonesChanged";
inline constexpr std::string_view CoopInviteConfigurationReceived = "CoopInviteConfigurationReceived";
inline constexpr std::string_view CoopWaitingForPlayersComplete = "CoopWaitingForPlayersComplete";
// The remark describes the argument in words and gives no C++ type. As listeners are matched by
// the exact type, take it from the code that dispatches the event before adding one.
inline constexpr std::string_view PlayerJoinedMultiplayerMatch =
    "PlayerJoinedMultiplayerMatch"; // the joining peer's connection
inline constexpr std::string_view MultiplayerClonesUpdated = "MultiplayerClonesUpdated";
inline constexpr std::string_view MultiplayerPingUpdated = "MultiplayerPingUpdated";
inline constexpr std::string_view Multiplayer1v1GameProgressUpdated = "Multiplayer1v1GameProgressUpdated";
inline constexpr std::string_view PlayerDisconnected = "PlayerDisconnected"; // std::string: the player's backend id
inline constexpr std::string_view BattleRoyaleMatchProgressChanged = "BattleRoyaleMatchProgressChanged";
inline constexpr std::string_view BattleRoyaleMatchIsAboutToStartServer = "BattleRoyaleMatchIsAboutToStartServer";
inline constexpr std::string_view BattleRoyaleTimeToGameStartUpdated = "BattleRoyaleTimeToGameStartUpdated";
inline constexpr std::string_view BattleRoyaleCustomGameDataReceivedServer = "BattleRoyaleCustomGameDataReceivedServer";
inline constexpr std::string_view GamePlacementUpdated = "GamePlacementUpdated";
inline constexpr std::string_view TeamRevivedServer = "TeamRevivedServer";
inline constexpr std::string_view InterfaceInputModeChanged = "InterfaceInputModeChanged";
// The same pointer type as for MultiplayerPlayerInfoStateAdded and
// MultiplayerPlayerInfoStateRemoved, so one method can serve all three. It runs before the
// dispatch returns, and thus ahead of whatever the dispatcher does next with the state.
inline constexpr std::string_view ExistingPlayerStateAboutToBeReplacedByReconnect =
    "ExistingPlayerStateAboutToBeReplacedByReconnect"; // MultiplayerPlayerInfoState*

} // namespace tarnwick::GlobalEvents
