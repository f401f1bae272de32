#pragma once
#include "core/input/TweenHash.h"
#include "core/util/DrawnThings.h"
#include "core/util/FadedThings.h"

namespace tarnwick
{

class Character;
class FirstPersonMover;
class ISpeechAnimator;
class TweenMover;

/// The ghost appears to the player, talks while time nearly stands still, and opens the garbage gate for them.
///
/// Time, colours and control are always restored at the end, even if the speech fails or the player dies.
class GhostLowerForcefieldCutscene : public Component
{
public:
    Ref<ISpeechAnimator> GhostFaceAnimator;
    Ref<TweenMover> GhostFaceMover;
    /// A point ahead of the face. The player's camera looks at it whenever the face is in front of the player.
    Ref<Object> FirstSight;
    /// The time scale while it speaks. The waits and tweens of this scene, and the waits of its speech, are in game
    /// time.
    float SlowedTimeScale = 0.01f;
    TweenHash GhostFaceMoveToForcefieldHash, GhostFaceMoveBackHash;

    static void Describe(TypeOf<GhostLowerForcefieldCutscene>& type);

    /// If there is no living player, it waits until the next one comes up.
    void Initialize();

    void OnFrame() override;
    /// Fades out what hides the face.
    void OnLateFrame() override;
    void OnDestroyed() override;

private:
    void waitForNextPlayer();
    void rotateToForceField();
    void moveFaceBack();
    void onCharacterKilled(Character* character);
    void onSpeechFinished();
    void giveControlBack();

    Ref<FirstPersonMover> _player;
    bool _isSpeaking = false;
    /// Everything drawn between the camera and the face.
    DrawnThings _drawn;
    FadedThings _faded;
    float _timeToNextSurvey = 0;
};

} // namespace tarnwick
