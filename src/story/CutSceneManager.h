#pragma once
#include "core/audio/AudioClipDefinition.h"
#include "core/foundation/Singleton.h"
#include <optional>

namespace tarnwick
{

class ConstructionProps;
class EscapedHumanData;
class FirstPersonMover;
class GarbageBotEscapeScene;
class GarbageEscapeCutscene;
class GhostLowerForcefieldCutscene;
class GhostWin1Cutscene;
class ParticleSystem;

/// Stages scenes in which the player only watches, mainly the construction of their robot, and tells whether a cutscene
/// is running.
class CutSceneManager : public Singleton<CutSceneManager>
{
public:
    /// For recording footage of the game, with fewer panels, jingles and jumps.
    bool IsCapturingGameFootage = false, IsJumpingDisabledForFootageCapture = false;
    Ref<Object> CityEscapeArea;
    std::vector<Ref<Object>> CityEscapeArea_ThingsToHideInChapter2;
    Ref<GhostWin1Cutscene> GhostWinCutscene;
    Ref<GarbageEscapeCutscene> GarbageEscapeCutScene;
    Ref<GarbageBotEscapeScene> GarbageBotEscapeSceneTemplate;
    Ref<GhostLowerForcefieldCutscene> GhostLowerForcefieldTemplate;
    /// The effect that throws a new robot towards the lift, and the machinery that builds it.
    Ref<ParticleSystem> ConstructionPushVFX;
    Ref<ConstructionProps> ArenaConstructionPropsTemplate;
    /// A flame for the hands of a flying robot.
    Ref<Object> HandJetTemplate;

    static void Describe(TypeOf<CutSceneManager>& type);

    /// Raises "CutsceneEntered" or "CutsceneExited".
    void SetIsInCutscene(bool value);
    bool IsInCutscene() const { return _isInCutscene; }
    void SetShouldGameIgnoreCharacterDeaths(bool value) { _shouldGameIgnoreCharacterDeaths = value; }
    bool ShouldGameIgnoreCharactersDying() const { return _shouldGameIgnoreCharacterDeaths; }

    // Each override replaces the default once.
    void SetLevelMusicOverride(const AudioClipDefinition& music) { _musicOverride = music; }
    std::optional<AudioClipDefinition> GetAndClearMusicOverride() { return std::exchange(_musicOverride, {}); }
    void SetStoryModeFirstLevelIntroSpeechOverride(const std::string& sequenceName)
    {
        _storyModeFirstLevelIntroSpeechOverride = sequenceName;
    }

    /// Builds the robot in the start area or, if `isBusinessConstruction` is set, at the nearest
    /// OutsideArenaSpawnPoint. The player gets control at the end, or immediately if there is no machinery.
    void StartConstructionSequence(FirstPersonMover& player, bool isBusinessConstruction);
    /// Ends the construction of a robot at an OutsideArenaSpawnPoint at once.
    void FinishBusinessConstruction(FirstPersonMover& robot);
    /// A construction that goes wrong and never ends.
    void StartFatalBusinessConstructionSequence(FirstPersonMover& player);

    void StartChapter2EscapeSequence();
    GarbageBotEscapeScene* GetGarbageBotEscapeScene() const { return _garbageBotEscapeScene; }
    /// At most once per level.
    void ShowGhostLowerForcefield();
    void ShowCityEscapeArea();
    void HideCutsceneObjects();
    /// Replaces the contents of the container with a motionless robot. Returns null on a client.
    FirstPersonMover* SpawnPreviousHumanForCutscene(Object& container, const EscapedHumanData& previousHumanEscapeData);

    // The player's camera.
    void SetLastObjectOpenedFromTrigger(Object& opened);
    void PanToAnyDoorJustOpened();
    void PanToObjectAndBack(Object& targetTransform, float timeToWaitBeforePanningBack, bool disablePlayerInput);
    void InstantlySnapPlayerOrientationTo(const Object& targetTransform);

    void OnStarted() override;

private:
    Routine playArenaConstructionSequence(Ref<FirstPersonMover> player, Ref<ConstructionProps> props);
    void playFirstLevelIntroSpeech();
    Routine panToAnyDoorJustOpened();
    Routine panToObjectAndBack(Ref<Object> targetTransform, float timeToWaitBeforePanningBack, bool disablePlayerInput);

    std::string _storyModeFirstLevelIntroSpeechOverride;
    Running _constructionRoutine, _glance;
    std::optional<AudioClipDefinition> _musicOverride;
    Ref<GarbageBotEscapeScene> _garbageBotEscapeScene;
    Ref<Object> _lastObjectWithDoorOpenedFromTrigger;
    double _timeOfLastObjectOpenedFromTrigger = 0;
    bool _isInCutscene = false;
    bool _shouldGameIgnoreCharacterDeaths = false;
    bool _hasShownGhostLowerForcefieldCutsceneThisLevel = false;
};

} // namespace tarnwick
