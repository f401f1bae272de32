#pragma once
#include "core/input/TweenHash.h"

namespace tarnwick
{

class Character;
class FirstPersonMover;
class ISpeechAnimator;
class TweenMover;

/// The ghost shows itself to the player, talks while time nearly stands still, and opens the garbage gate for him.
///
/// Whatever becomes of its speech or of the player, time, colours and control come back at its end.
class GhostLowerForcefieldCutscene : public Component
{
public:
    Ref<ISpeechAnimator> GhostFaceAnimator;
    Ref<TweenMover> GhostFaceMover;
    /// Ahead of it. The player's camera looks there whenever the face is before him.
    Ref<Object> FirstSight;
    /// Game time to real time while it speaks. Its own waits, those of its speech and its tweens count game time.
    float SlowedTimeScale = 0.01f;
    TweenHash GhostFaceMoveToForcefieldHash, GhostFaceMoveBackHash;

    static void Describe(TypeOf<GhostLowerForcefieldCutscene>& type);

    /// Without a living player it waits until the next one comes up.
    void Initialize();

    void OnFrame() override;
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
};

} // namespace tarnwick
