#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "level/objects/ICharacterReference.h"
#include "level/staging/FilmAfterVictory.h"
#include "level/triggers/ZoneReceiver.h"

namespace tarnwick
{

/// Takes control of the player's robot, or of an ally, for an animation. The robot moves with this object until it is
/// released.
class PlayerAnimator : public Component, public ICharacterReference
{
public:
    /// Seconds in which the robot slides to this object. With 0 it is there at once.
    float SecondsToTweenPos = 1;
    /// Takes the nearest ally instead of the player.
    bool TargetNearestAlly = false;
    /// Only announces that the robot is under control, without restricting it.
    bool DontLockMovement = false;

    static void Describe(TypeOf<PlayerAnimator>& type);

    /// The robot under control, or the preview robot in the editor. May be null.
    Character* GetCharacter() override;
    FirstPersonMover* GetFirstPersonMover() override;
    void TakeControlOfPlayer();
    void ReleasePlayer();

    void OnStarted() override;
    void OnFrame() override;

private:
    void hold(FirstPersonMover& robot);

    Ref<FirstPersonMover> _previewFirstPersonMover, _controlledPlayer;
    Ref<Object> _parentBefore;
    bool _isHolding = false, _wasAIEnabled = false;
    FilmAfterVictory _victory;
};

/// Makes the player look at this object when a zone activates.
class PlayerLookAtTarget : public Component, public ZoneReceiver
{
public:
    /// The ids of its zones, separated by commas.
    std::string ActivationTrigger;
    float TimeBeforePanBack = 1;
    /// Turns the robot itself immediately, instead of turning the view for a while.
    bool InstantlySnapFacing = false;
    bool DisablePlayerInput = true;

    static void Describe(TypeOf<PlayerLookAtTarget>& type);

    void ActivateFromTrigger(const std::string&) override { TriggerFromAnimation(); }
    void TriggerFromAnimation();
    bool IsOptionSelected(const std::string& option, const std::string&) override
    {
        return listsZone(ActivationTrigger, option);
    }
    void OnStarted() override { bindToZonesInPlay(ActivationTrigger); }
};

} // namespace tarnwick
