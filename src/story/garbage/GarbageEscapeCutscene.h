#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class Camera;
class CharacterModel;
class FirstPersonMover;
class GhostWin1Cutscene;

/// The end of the first chapter: the player runs out of the garbage world, jumps, and rides away on a barge. Its
/// "Escape" animation moves the camera, the barge and the point that the player follows, and calls the steps in
/// between.
class GarbageEscapeCutscene : public Component
{
public:
    /// The player's own camera films from this position until the ghost's scene begins.
    Ref<Camera> CutSceneCamera;
    Ref<Object> PlayerFollowTarget;
    /// Seconds that the robot and the camera take to move into the scene.
    float InitialMoveTime = 0;
    Ref<Object> EscapeBargeTransform;
    Ref<GhostWin1Cutscene> GhostWinScene;

    static void Describe(TypeOf<GarbageEscapeCutscene>& type);

    /// Works only once until CleanUpCutscene is called. Also means that the first human has escaped.
    void StartCutscene();
    /// Removes the robot and the camera that a finished escape has left behind.
    void CleanUpCutscene();

    // Called by keys of its animation.
    void StartSynchingPlayerCamera();
    void StartRunning() { setRunning(true); }
    void StopRunning() { setRunning(false); }
    void StartJumping();
    void StopJumping();
    void ReparentPlayerToBarge();
    void ShowGhostWinScene();

    void OnStarted() override { CleanUpCutscene(); }

private:
    void setRunning(bool value);

    bool _isPlaying = false;
    Ref<CharacterModel> _playerCharacterModel;
    Ref<Object> _playerTransform;
};

/// Starts the escape.
class GarbageEscapeCutsceneTrigger : public Component
{
public:
    Ref<GarbageEscapeCutscene> CutScene;

    static void Describe(TypeOf<GarbageEscapeCutsceneTrigger>& type);
    void OnTriggerEnter(Collider& other) override;
};

} // namespace tarnwick
