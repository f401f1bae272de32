/*
 * Ties the names of the bus's events to the types of their arguments at compile time. An `Event`
 * holds nothing but a view of its name, and its template argument exists only for the compiler, so
 * a constant from here makes those who listen and those who dispatch agree on the type. At runtime
 * the bus finds the listeners by the text alone. A new event therefore needs a text that no other
 * constant uses, because two events with equal texts would share their listeners.
 */
#pragma once
#include <concepts>
#include <cstdint>
#include <string>
#include <string_view>

namespace tarnwick
{

// Declarations are enough here, because `Event` has no member of its argument's type. The events
// below carry these classes as pointers. Code that calls a method through such a pointer must
// include the full definition itself.
class BattleCruiserAIController;
class Camera;
class Character;
class Component;
class Connection;
class FirstPersonMover;
class GarbageTarget;
class LevelEditorCinematicCamera;
class MovingPlatform;
class MultiplayerKillEvent;
class MultiplayerPlayerInfoState;
class ObjectPlacedInLevel;
class PlayerInfoState;
class UpgradeDescription;
// The events below carry these structs by value. Code that dispatches or receives one needs its
// full definition.
struct MultiplayerLoginErrorData;
struct SpectateTransitionInfo;
struct TwitchLoginFailureReason;
enum class GameMode;
// An `enum class` can be declared without its values because its underlying type is known. That
// type is int when none is written, as for the enums around this one. If a definition names a
// different underlying type, it does not compile together with this header.
enum class MetagameProgress : int;
enum class SimpleAchievementEvent;

/// The name of an event of the GlobalEventManager, and the type of its argument: `Event<Character*>`, or `Event<>` for
/// no argument. Listeners and dispatches with a different argument do not compile. A name read from data is a plain
/// string and converts to any event type, so there a wrong argument only shows up at runtime.
template <class Argument = void>
struct Event
{
    // The constructor is not explicit, so a literal or a std::string can be passed where an event
    // is expected. An `Event` itself does not convert to std::string_view, and so an
    // `Event<Camera*>` cannot turn into an `Event<>`. The typed Dispatch deduces its type from the
    // event, so a plain string must be wrapped there first, as in `Dispatch(Event<int>(name), 5)`.
    template <std::convertible_to<std::string_view> Text>
    constexpr Event(const Text& name) : Name(name)
    {
    }
    // Compares the characters of the names and not their addresses, so a constant equals an event
    // made from a string that was read at runtime. Events with different argument types cannot be
    // compared.
    friend constexpr bool operator==(Event, Event) = default;

    // The event does not own its text, which must live at least as long as the event. The literals
    // below last for the whole program. An event made from a temporary std::string can be used
    // within the same expression, because the bus copies the text when it creates an entry for a
    // new name, but such an event must not be stored.
    std::string_view Name;
};

/// The names of all events. Where the type does not explain the argument, a comment does.
namespace GlobalEvents
{

// With `inline`, all source files that include this header share one object for each constant.
// With `constexpr`, the value exists before any code runs, so even the initialisers of static
// objects can use it.
inline constexpr Event<> RemoteVersionLoaded = "RemoteVersionLoaded";
inline constexpr Event<> ExitGame = "ExitGame";
inline constexpr Event<> ExitingToMainMenu = "ExitingToMainMenu";
// The quoted text is the key, and it is compared character by character. A name that is read from
// data must be spelled exactly as in the quotes. Renaming a constant makes the compiler point out
// its uses, but changing the text silently cuts off names that are stored in data.
inline constexpr Event<> GameInitializtionCompleted = "GameInitializtionCompleted";
// A listener's parameter must be this type once an outer const or a reference is removed.
// `Character*` and `Character* const&` fit. `const Character*` is a different type and does not
// compile, although the pointer would convert to it.
inline constexpr Event<Character*> CharacterAdded = "CharacterAdded";
inline constexpr Event<Character*> CharacterStarted = "CharacterStarted";
// The dispatcher's number is converted to float before the listeners are called, so dispatching 2
// delivers 2.0f. There is no such conversion for a listener: a method that takes an int or a
// double does not fit this event.
inline constexpr Event<float> InsufficientEnergyAttempt = "InsufficientEnergyAttempt"; // the energy that was needed
inline constexpr Event<Character*> CharacterKilled = "CharacterKilled";
inline constexpr Event<> PlayerKilled = "PlayerKilled";
inline constexpr Event<> PlayerKilledWithNoClones = "PlayerKilledWithNoClones";
inline constexpr Event<> AvailableSkillPointsChanged = "AvailableSkillPointsChanged";
inline constexpr Event<> ArenaLiftStartedUp = "ArenaLiftStartedUp";
inline constexpr Event<> ArenaLiftStartedDown = "ArenaLiftStartedDown";
// The bus compares whole names and knows no groups. A listener for this event does not hear
// ArenaLiftStartedUp or ArenaLiftStartedDown unless the dispatcher sends this event as well, and
// then it runs at the moment of that separate dispatch.
inline constexpr Event<> ArenaLiftStarted = "ArenaLiftStarted";
inline constexpr Event<> ArenaLiftPassedHalfwayPoint = "ArenaLiftPassedHalfwayPoint";
inline constexpr Event<> ArenaLiftArrived = "ArenaLiftArrived";
inline constexpr Event<> ArenaLiftArrivedAtArena = "ArenaLiftArrivedAtArena";
inline constexpr Event<> PlayerExitedLift = "PlayerExitedLift";
inline constexpr Event<> ArenaLiftPositionSet = "ArenaLiftPositionSet";
inline constexpr Event<> CursorDisabled = "CursorDisabled";
inline constexpr Event<> CursorEnabled = "CursorEnabled";
inline constexpr Event<> PlayerGrabbedForUpgrade = "PlayerGrabbedForUpgrade";
inline constexpr Event<> PlayerReleasedFromUpgradeGrip = "PlayerReleasedFromUpgradeGrip";
// This event and the two after it need listeners of different shapes: one takes an
// `UpgradeDescription*`, one takes nothing and one takes a `FirstPersonMover*`. A single method
// cannot be registered for all three. An object that reacts to all of them in the same way needs a
// small method or lambda for each.
inline constexpr Event<UpgradeDescription*> UpgradeCompleted = "UpgradeCompleted";
inline constexpr Event<> UpgradesReset = "UpgradesReset";
inline constexpr Event<FirstPersonMover*> UpgradesRefreshed = "UpgradesRefreshed";
inline constexpr Event<> ArenaSettingsRefreshed = "ArenaSettingsRefreshed";
inline constexpr Event<> UpgradeUIClosed = "UpgradeUIClosed";
inline constexpr Event<> UpgradeUIOpened = "UpgradeUIOpened";
inline constexpr Event<> MaxEnergyChanged = "MaxEnergyChanged";
inline constexpr Event<> PlayerTriedToChangeToDroppedBow = "PlayerTriedToChangeToDroppedBow";
inline constexpr Event<> PlayerTriedToChangeToHammerWithNoArm = "PlayerTriedToChangeToHammerWithNoArm";
inline constexpr Event<> PlayerTriedToKickWithLegDamage = "PlayerTriedToKickWithLegDamage";
inline constexpr Event<> PlayerTriedKickingWithShield = "PlayerTriedKickingWithShield";
inline constexpr Event<> PhotoModeWaitingForKill = "PhotoModeWaitingForKill";
inline constexpr Event<> EnteredPhotoMode = "EnteredPhotoMode";
inline constexpr Event<> ExitedPhotoMode = "ExitedPhotoMode";
// The bus passes the pointer on and does not keep it after the dispatch. It does not extend the
// life of the object either, so a listener that stores the pointer has to notice by other means
// when the object goes away.
inline constexpr Event<MovingPlatform*> MovingPlatformCreated = "MovingPlatformCreated";
inline constexpr Event<> UILanguageChanged = "UILanguageChanged";
inline constexpr Event<> PlayerWeaponChanged = "PlayerWeaponChanged";
// Scoped enums do not convert from int. A dispatcher that has read the progress as a number must
// cast it to MetagameProgress first. LevelSpawned on the next line has no argument and its own
// listeners.
inline constexpr Event<MetagameProgress> LevelSpawnedWithProgressTrigger = "LevelSpawnedWithProgressTrigger";
inline constexpr Event<> LevelSpawned = "LevelSpawned";
inline constexpr Event<> LevelUnloaded = "LevelUnloaded";
inline constexpr Event<> LevelCleanupStarted = "LevelCleanupStarted";
inline constexpr Event<> LevelSkippedByPlayer = "LevelSkippedByPlayer";
inline constexpr Event<> SpeechSentenceStarted = "SpeechSentenceStarted";
// A pointer to a class derived from Component can be dispatched. It is converted to `Component*`
// before the bus reduces it to an untyped address, which is why the listener must also take a
// `Component*` and cast down from there if it needs more.
inline constexpr Event<Component*> SpeechSequenceStarted = "SpeechSequenceStarted"; // the speaker
inline constexpr Event<> SpeechSequenceFinished = "SpeechSequenceFinished";
inline constexpr Event<> SpeechSentenceCancelled = "SpeechSentenceCancelled";
inline constexpr Event<> LastSpeechSentenceInSequenceStarted = "LastSpeechSentenceInSequenceStarted";
inline constexpr Event<> CloneCreated = "CloneCreated";
inline constexpr Event<> CloneDestroyed = "CloneDestroyed";
inline constexpr Event<> CloneDestroyedByPlayer = "CloneDestroyedByPlayer";
inline constexpr Event<> CloneActivated = "CloneActivated";
inline constexpr Event<> PlayerDied = "PlayerDied";
inline constexpr Event<> HumanFactsGenerated = "HumanFactsGenerated";
inline constexpr Event<> GameRestarted = "GameRestarted";
inline constexpr Event<> MetagameDataReset = "MetagameDataReset";
inline constexpr Event<> AllGarbageDestroyed = "AllGarbageDestroyed";
inline constexpr Event<GarbageTarget*> GarbageDestroyedOrDeactivated = "GarbageDestroyedOrDeactivated";
inline constexpr Event<> PlayerPushesGarbageSettingChanged = "PlayerPushesGarbageSettingChanged";
inline constexpr Event<> SoundVolumeChanged = "SoundVolumeChanged";
inline constexpr Event<> MusicVolumeChanged = "MusicVolumeChanged";
inline constexpr Event<> CommentatorVolumeChanged = "CommentatorVolumeChanged";
inline constexpr Event<> LevelDefeated = "LevelDefeated";
inline constexpr Event<> PlayerJetpackEngaged = "PlayerJetpackEngaged";
inline constexpr Event<> PlayerJetpackDisengaged = "PlayerJetpackDisengaged";
inline constexpr Event<> EnvironmentBladeFailedToCut = "EnvironmentBladeFailedToCut";
inline constexpr Event<> EscapeBotPickedUpPlayer = "EscapeBotPickedUpPlayer";
inline constexpr Event<> PlayerEnteredHideoutShaft = "PlayerEnteredHideoutShaft";
inline constexpr Event<> ChallengeCompleted = "ChallengeCompleted";
inline constexpr Event<> CoopChallengeUpdated = "CoopChallengeUpdated";
inline constexpr Event<> GhostLoweredForcefieldForEscape = "GhostLoweredForcefieldForEscape";
inline constexpr Event<> DestroyTemporaryPlayerCameras = "DestroyTemporaryPlayerCameras";
inline constexpr Event<Camera*> DisabledOldMainCamera = "DisabledOldMainCamera";
inline constexpr Event<> PlayerSurvivedDamageButDroppedAllWeapons = "PlayerSurvivedDamageButDroppedAllWeapons";
inline constexpr Event<> PlayerSurvivedDamageButLostLeg = "PlayerSurvivedDamageButLostLeg";
inline constexpr Event<> ConsciousnessTransfersLeftChanged = "ConsciousnessTransfersLeftChanged";
inline constexpr Event<> PlayerInputEnabledFromAnimation = "PlayerInputEnabledFromAnimation";
inline constexpr Event<> PlayerInputEnabled = "PlayerInputEnabled";
inline constexpr Event<> AchievementCompleted = "AchievementCompleted";
inline constexpr Event<FirstPersonMover*> PlayerPressUseKey = "PlayerPressUseKey";
inline constexpr Event<> WarCubeActivated = "WarCubeActivated";
inline constexpr Event<> CurrentMetagameProgressChanged = "CurrentMetagameProgressChanged";
// The bus selects listeners by name and type but does not look at the value. A listener gets this
// event for all values of the enum and has to test for the ones that concern it.
inline constexpr Event<SimpleAchievementEvent> SimpleAchivementEvent = "SimpleAchivementEvent";
inline constexpr Event<int> PlayerAttackedGarbage = "PlayerAttackedGarbage"; // the attack id
inline constexpr Event<GameMode> QuickJoinCheckingGameMode = "QuickJoinCheckingGameMode";
inline constexpr Event<FirstPersonMover*> CharacterPlayedEmote = "CharacterPlayedEmote";
inline constexpr Event<> CutsceneEntered = "CutsceneEntered";
inline constexpr Event<> CutsceneExited = "CutsceneExited";
inline constexpr Event<> AsteroidDamaged = "AsteroidDamaged";
inline constexpr Event<FirstPersonMover*> PlayerAnimatorTookControlOfPlayer = "PlayerAnimatorTookControlOfPlayer";
inline constexpr Event<FirstPersonMover*> PlayerAnimatorAboutToReleasePlayer = "PlayerAnimatorAboutToReleasePlayer";
inline constexpr Event<> DestructibleBlockDestroyed = "DestructibleBlockDestroyed";
inline constexpr Event<> TwitchLoginSuccess = "TwitchLoginSuccess";
// A listener can take the struct by value or by const reference. The reference avoids a copy but
// refers to the dispatcher's own object, so whatever is needed after the call must be copied.
inline constexpr Event<TwitchLoginFailureReason> TwitchLoginFailed = "TwitchLoginFailed";
inline constexpr Event<> TwitchKillerBetAmountChanged = "TwitchKillerBetAmountChanged";
inline constexpr Event<> TwitchKillerBetSettled = "TwitchKillerBetSettled";
inline constexpr Event<> TwitchGameOverBetAmountChanged = "TwitchGameOverBetAmountChanged";
inline constexpr Event<> TwitchGameOverBetSettled = "TwitchGameOverBetSettled";
inline constexpr Event<float> TwitchGameOverBetPoolInerestAdded = "TwitchGameOverBetPoolInerestAdded"; // the multiplier
inline constexpr Event<> TwitchCheerPoolChanged = "TwitchCheerPoolChanged";
inline constexpr Event<> TwitchLiveStreamsRefreshed = "TwitchLiveStreamsRefreshed";
inline constexpr Event<> TwitchDevLiveStreamsRefreshed = "TwitchDevLiveStreamsRefreshed";
inline constexpr Event<> TwitchDevVideosRefreshed = "TwitchDevVideosRefreshed";
inline constexpr Event<> TwitchEnemySpawnedFromAudience = "TwitchEnemySpawnedFromAudience";
inline constexpr Event<> DevIsLiveSettingChanged = "DevIsLiveSettingChanged";
inline constexpr Event<> LevelEditorStarted = "LevelEditorStarted";
inline constexpr Event<> ScreenDimensionsChanged = "ScreenDimensionsChanged";
inline constexpr Event<> LevelEditorSelectionChanged = "LevelEditorSelectionChanged";
inline constexpr Event<> LevelEditorDropdownChanged = "LevelEditorDropdownChanged";
inline constexpr Event<> LevelEditorFieldVisibilityChanged = "LevelEditorFieldVisibilityChanged";
inline constexpr Event<> LevelEditorFieldsValuesChanged = "LevelEditorFieldsValuesChanged";
inline constexpr Event<> LevelEditorSceneDraggingStopped = "LevelEditorSceneDraggingStopped";
inline constexpr Event<> LevelEditorToolChanged = "LevelEditorToolChanged";
inline constexpr Event<> LevelEditorFileTreeChanged = "LevelEditorFileTreeChanged";
// The text says File where the constant says Level, and the same goes for LevelEditorLevelChanged.
// Data must use `LevelEditorFileOpened`. The name of the constant, used as a string, would lead to
// a separate entry of the bus, and its listeners would not be called by a dispatch of this
// constant.
inline constexpr Event<> LevelEditorLevelOpened = "LevelEditorFileOpened";
inline constexpr Event<> LevelEditorLevelChanged = "LevelEditorFileChanged";
inline constexpr Event<> LevelEditorCheckboxChanged = "LevelEditorCheckboxChanged";
inline constexpr Event<> LevelEditorLevelAboutToSave = "LevelEditorLevelAboutToSave";
// The text has File in it here too, while LevelEditorLevelAboutToSave on the line above has Level
// in both places. The text of an event therefore cannot be worked out from the name of its
// constant.
inline constexpr Event<> LevelEditorLevelSaved = "LevelEditorFileSaved";
inline constexpr Event<> LevelEditorItemMovedScaledOrRotated = "LevelEditorItemMovedScaledOrRotated";
inline constexpr Event<> LevelEditorDialogueOpenedOrClosed = "LevelEditorDialogueOpenedOrClosed";
inline constexpr Event<> LevelEditorObjectCountChanged = "LevelEditorObjectCountChanged";
inline constexpr Event<> ChallengeEditorSelectionChanged = "ChallengeEditorSelectionChanged";
inline constexpr Event<> ChallengeEditorListChanged = "ChallengeEditorListChanged";
inline constexpr Event<> LevelEditorDifficultyConfigurationsChanged = "LevelEditorDifficultyConfigurationsChanged";
inline constexpr Event<> LevelEditorCurrentDifficultyIndexChanged = "LevelEditorCurrentDifficultyIndexChanged";
inline constexpr Event<> LevelEditorEnemySpawned = "LevelEditorEnemySpawned";
inline constexpr Event<> LevelEditorEnemyDeleted = "LevelEditorEnemyDeleted";
inline constexpr Event<> EnemySpawnedFromLevelSpawnPoint = "EnemySpawnedFromLevelSpawnPoint";
inline constexpr Event<> LevelEditorRiderChanged = "LevelEditorRiderChanged";
// The editor's animation events carry no argument, so a listener learns that something has changed
// but not what. It has to read the new state itself. As listeners run inside the call to Dispatch,
// the dispatcher must finish updating that state before it sends the event.
inline constexpr Event<> LevelEditorAnimationSelectionChanged = "LevelEditorAnimationSelectionChanged";
inline constexpr Event<> LevelEditorAnimationValuesChanged = "LevelEditorAnimationValuesChanged";
inline constexpr Event<> LevelEditorObjectDeleted = "LevelEditorObjectDeleted";
inline constexpr Event<> LevelEditorAnimationKeyframeChanged = "LevelEditorAnimationKeyframeChanged";
inline constexpr Event<> LevelEditorAnimationKeyframeSelectionChanged = "LevelEditorAnimationKeyframeSelectionChanged";
inline constexpr Event<> LevelEditorAnimationKeyframesAddedToSelection =
    "LevelEditorAnimationKeyframesAddedToSelection";
inline constexpr Event<> LevelEditorAnimationKeyframesDeleted = "LevelEditorAnimationKeyframesDeleted";
inline constexpr Event<> LevelEditorAnimationTrackCreated = "LevelEditorAnimationTrackCreated";
inline constexpr Event<> LevelEditorAnimationTrackDeleted = "LevelEditorAnimationTrackDeleted";
inline constexpr Event<> LevelEditorAnimationTrackOrderChanged = "LevelEditorAnimationTrackOrderChanged";
inline constexpr Event<> LevelEditorResizablePanelResized = "LevelEditorResizablePanelResized";
inline constexpr Event<> LightSettingsRefreshed = "LightSettingsRefreshed";
// A literal can be dispatched: it becomes a temporary std::string that lives until the dispatch
// returns. Listeners take a `std::string` or a `const std::string&`. A `std::string_view` or
// `const char*` parameter would belong to a different event type and does not compile.
inline constexpr Event<std::string> CrossSceneTriggerDispatched =
    "CrossSceneTriggerDispatched"; // the cross-scene trigger id
inline constexpr Event<> LevelEditorCameraViewportRefreshed = "LevelEditorCameraViewportRefreshed";
inline constexpr Event<> LevelEditorAnimationPanelVisibilityChanged = "LevelEditorAnimationPanelVisibilityChanged";
inline constexpr Event<> LevelEditorAnimationCurrentFrameChanged = "LevelEditorAnimationCurrentFrameChanged";
inline constexpr Event<> LevelEditorTrackSelectionChanged = "LevelEditorTrackSelectionChanged";
inline constexpr Event<> LevelEditorTimelineZoomLevelChanged = "LevelEditorTimelineZoomLevelChanged";
inline constexpr Event<> LevelEditorAnimationPreviewInspectorValuesChanged =
    "LevelEditorAnimationPreviewInspectorValuesChanged";
inline constexpr Event<> LevelEditorCinematicCameraPreviewChanged = "LevelEditorCinematicCameraPreviewChanged";
inline constexpr Event<> LevelEditorUnhideTemporarilyHiddenItems = "LevelEditorUnhideTemporarilyHiddenItems";
inline constexpr Event<> WorkshopUploadFailForSubscriberAgreement = "WorkshopUploadFailForSubscriberAgreement";
inline constexpr Event<> LevelEditorHidingSpecialObjectsChanged = "LevelEditorHidingSpecialObjectsChanged";
inline constexpr Event<LevelEditorCinematicCamera*> CinematicCameraTurnedOn = "CinematicCameraTurnedOn";
inline constexpr Event<> LevelEditorDisplayNameChanged = "LevelEditorDisplayNameChanged";
inline constexpr Event<ObjectPlacedInLevel*> ObjectPlacedInLevelDestroyed = "ObjectPlacedInLevelDestroyed";
inline constexpr Event<Camera*> PlayerCameraEnabled = "PlayerCameraEnabled";
inline constexpr Event<> WorkshopNowPlayingChanged = "WorkshopNowPlayingChanged";
// The parameter of a listener must be uint64_t itself, so an id cannot be cut to 32 bits on the
// way. A different 64-bit integer type does not fit either, even where it has the same size and
// range.
inline constexpr Event<uint64_t> SteamPlayerNameChanged = "SteamPlayerNameChanged"; // the id of the player
inline constexpr Event<> SteamInitializeUpdate = "SteamInitializeUpdate";
inline constexpr Event<> WorkshopNowPlayingDescriptionsChanged = "WorkshopNowPlayingDescriptionsChanged";
inline constexpr Event<> HideArenaToggleChanged = "HideArenaToggleChanged";
inline constexpr Event<> SectionVisibilityChanged = "SectionVisibilityChanged";
// A dispatch returns after its listeners have run and does not queue anything. If the event is
// sent before the deletion starts, listeners can still look up the section by this id, but work
// that they put off until later may find it gone.
inline constexpr Event<std::string> SectionAboutToBeDeleted = "SectionAboutToBeDeleted"; // the section's GUID
inline constexpr Event<> SectionMadeVisible = "SectionMadeVisible";
inline constexpr Event<> LevelObjectsInstantiated = "LevelObjectsInstantiated";
inline constexpr Event<> TimeAttackTimeLeftChanged = "TimeAttackTimeLeftChanged";
// This event and the next two have the same argument type, so one method can be registered for all
// three. It would not know which weapon was fired, because the bus does not pass the name of the
// event. Separate methods or lambdas keep them apart.
inline constexpr Event<BattleCruiserAIController*> AIFiredLaser = "AIFiredLaser";
inline constexpr Event<BattleCruiserAIController*> AIFiredMissile = "AIFiredMissile";
inline constexpr Event<BattleCruiserAIController*> AIFiredGatlingGun = "AIFiredGatlingGun";
inline constexpr Event<> SpaceCombatTutorialFinished = "SpaceCombatTutorialFinished";
inline constexpr Event<> PlayerBattlecruiserLostShieldsFromMissile = "PlayerBattlecruiserLostShieldsFromMissile";
inline constexpr Event<> TwitchWorkshopSuggestionAdded = "TwitchWorkshopSuggestionAdded";
inline constexpr Event<> EndlessWorkshopItemsRefreshed = "EndlessWorkshopItemsRefreshed";
inline constexpr Event<> BattleRoyaleWorkshopItemsRefreshed = "BattleRoyaleWorkshopItemsRefreshed";
// A listener that was registered under this text through a plain string may take an argument,
// which the compiler cannot notice. The dispatch then throws std::logic_error when it reaches that
// listener. Those before it have already been called, and those after it are not.
inline constexpr Event<> GamePaused = "GamePaused";
inline constexpr Event<> GameUnpaused = "GameUnpaused";
inline constexpr Event<> LevelEditorElevatorDoorsFullyOpened = "LevelEditorElevatorDoorsFullyOpened";
inline constexpr Event<> ConsciousnessTransferStarted = "ConsciousnessTransferStarted";
inline constexpr Event<FirstPersonMover*> ConsciousnessTransferStartedForCharacter =
    "ConsciousnessTransferStartedForCharacter"; // the robot that the consciousness moves into
inline constexpr Event<> ConsciousnessTransferComplete = "ConsciousnessTransferComplete";
inline constexpr Event<> PlayerTeamOverrideMoveTargetSet = "PlayerTeamOverrideMoveTargetSet";
inline constexpr Event<> AIControllerEnabled = "AIControllerEnabled";
inline constexpr Event<> EndlessDifficultyShiftPresented = "EndlessDifficultyShiftPresented";
inline constexpr Event<PlayerInfoState*> MultiplayerPlayerInfoStateAttached = "MultiplayerPlayerInfoStateAttached";
inline constexpr Event<PlayerInfoState*> MultiplayerPlayerInfoStateDetached = "MultiplayerPlayerInfoStateDetached";
// From here the argument is a MultiplayerPlayerInfoState, while the two events above carry a
// PlayerInfoState. With the constants, a mix-up does not compile. With a name read from data, the
// listener would be skipped and an error logged.
inline constexpr Event<MultiplayerPlayerInfoState*> MultiplayerPlayerInfoStateAdded = "MultiplayerPlayerInfoStateAdded";
inline constexpr Event<MultiplayerPlayerInfoState*> MultiplayerPlayerInfoStateRemoved =
    "MultiplayerPlayerInfoStateRemoved";
inline constexpr Event<PlayerInfoState*> MultiplayerPlayerNameChanged = "MultiplayerPlayerNameChanged";
inline constexpr Event<MultiplayerLoginErrorData> MultiplayerLoginError = "MultiplayerLoginError";
inline constexpr Event<Character*> CharacterGotPlayFabID = "CharacterGotPlayFabID";
// The bus does not remember past events. A listener that registers after this dispatch hears
// nothing of it, so code that may start later must also check whether the login has already
// happened.
inline constexpr Event<> PlayfabLoginSuccess = "PlayfabLoginSuccess";
inline constexpr Event<> PlayfabLoginFail = "PlayfabLoginFail";
inline constexpr Event<> PlayerPingUpdated = "PlayerPingUpdated";
inline constexpr Event<> PlayerPlayFabIDUpdated = "PlayerPlayFabIDUpdated";
inline constexpr Event<> PlayfabTitleDataDownloaded = "PlayfabTitleDataDownloaded";
inline constexpr Event<> PlayfabTitleDataFail = "PlayfabTitleDataFail";
inline constexpr Event<> PlayfabPlayerDataLoaded = "PlayfabPlayerDataLoaded";
inline constexpr Event<> PlayfabPlayerBanOrWarningFound = "PlayfabPlayerBanOrWarningFound";
inline constexpr Event<> MultiplayerSkillPointsUpdated = "MultiplayerSkillPointsUpdated";
inline constexpr Event<> MultiplayerUpgradesUpdated = "MultiplayerUpgradesUpdated";
inline constexpr Event<> MultiplayerUpgradesAwaitingServerConfirmationChanged =
    "MultiplayerUpgradesAwaitingServerConfirmationChanged";
inline constexpr Event<> MultiplayerArmorApplied = "MultiplayerArmorApplied";
inline constexpr Event<> MultiplayerUpgradeConfirmationChanged = "MultiplayerUpgradeConfirmationChanged";
inline constexpr Event<> MultiplayerUpgradeScreenOpened = "MultiplayerUpgradeScreenOpened";
inline constexpr Event<> ClientGainedControlOfCharacter = "ClientGainedControlOfCharacter";
inline constexpr Event<> NumMultiplayerPlayersChanged = "NumMultiplayerPlayersChanged";
inline constexpr Event<PlayerInfoState*> MultiplayerHostChanged = "MultiplayerHostChanged";
inline constexpr Event<> BattleRoyaleMinPlayersToStartUpdated = "BattleRoyaleMinPlayersToStartUpdated";
inline constexpr Event<> LocalPlayerEliminatedFromBattleRoyaleMatch = "LocalPlayerEliminatedFromBattleRoyaleMatch";
inline constexpr Event<> LocalPlayerWonBattleRotyaleMatch = "LocalPlayerWonBattleRotyaleMatch";
inline constexpr Event<std::string> PlayerStartedSelectingUpgradesInMultiplayer =
    "PlayerStartedSelectingUpgradesInMultiplayer"; // the player's backend id
inline constexpr Event<> MultiplayerKillsChanged = "MultiplayerKillsChanged";
inline constexpr Event<MultiplayerKillEvent*> MultiplayerKillEventReceived = "MultiplayerKillEventReceived";
inline constexpr Event<SpectateTransitionInfo> CurrentlySpectatingPlayerChanged = "CurrentlySpectatingPlayerChanged";
inline constexpr Event<> SpectateModePaused = "SpectateModePaused";
inline constexpr Event<> MultiplayerClientWantsToPlayAgain = "MultiplayerClientWantsToPlayAgain";
inline constexpr Event<> NumSharedCoopClonesChanged = "NumSharedCoopClonesChanged";
inline constexpr Event<> CoopInviteConfigurationReceived = "CoopInviteConfigurationReceived";
inline constexpr Event<> CoopWaitingForPlayersComplete = "CoopWaitingForPlayersComplete";
inline constexpr Event<Connection*> PlayerJoinedMultiplayerMatch =
    "PlayerJoinedMultiplayerMatch"; // the joining peer's connection
inline constexpr Event<> MultiplayerClonesUpdated = "MultiplayerClonesUpdated";
inline constexpr Event<> MultiplayerPingUpdated = "MultiplayerPingUpdated";
inline constexpr Event<> Multiplayer1v1GameProgressUpdated = "Multiplayer1v1GameProgressUpdated";
// The id is an ordinary std::string, like the trigger id and the section's GUID in the events
// above. The compiler cannot tell these apart: a method that expects a GUID can be registered here
// and would be called with a player's id.
inline constexpr Event<std::string> PlayerDisconnected = "PlayerDisconnected"; // the player's backend id
inline constexpr Event<> BattleRoyaleMatchProgressChanged = "BattleRoyaleMatchProgressChanged";
inline constexpr Event<> BattleRoyaleMatchIsAboutToStartServer = "BattleRoyaleMatchIsAboutToStartServer";
inline constexpr Event<> BattleRoyaleTimeToGameStartUpdated = "BattleRoyaleTimeToGameStartUpdated";
inline constexpr Event<> BattleRoyaleCustomGameDataReceivedServer = "BattleRoyaleCustomGameDataReceivedServer";
inline constexpr Event<> GamePlacementUpdated = "GamePlacementUpdated";
inline constexpr Event<> TeamRevivedServer = "TeamRevivedServer";
inline constexpr Event<> InterfaceInputModeChanged = "InterfaceInputModeChanged";
// An exception from a listener passes through Dispatch to the code that sent the event, and the
// remaining listeners are not called. If the replacement comes after the dispatch in that code, it
// does not take place unless the exception is caught.
inline constexpr Event<MultiplayerPlayerInfoState*> ExistingPlayerStateAboutToBeReplacedByReconnect =
    "ExistingPlayerStateAboutToBeReplacedByReconnect";

} // namespace GlobalEvents

} // namespace tarnwick
