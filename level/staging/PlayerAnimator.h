#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "level/objects/ICharacterReference.h"
#include "level/triggers/ZoneReceiver.h"

namespace tarnwick
{

/// Holds the player's robot, or an ally, for an animation: the robot goes where this object goes, until it is let go.
class PlayerAnimator : public Component, public ICharacterReference
{
public:
    /// In which the robot slides to this object; 0 puts it there.
    float SecondsToTweenPos = 1;
    /// Takes the ally that is nearest, in place of the player.
    bool TargetNearestAlly = false;
    /// Only tells everybody that the robot is taken, and lets it do as it likes.
    bool DontLockMovement = false;

    static void Describe(TypeOf<PlayerAnimator>& type);

    /// The robot that is held; in the editor the one that it shows. May be none.
    Character* GetCharacter() override;
    FirstPersonMover* GetFirstPersonMover() override;
    void TakeControlOfPlayer();
    void ReleasePlayer();

    void OnStarted() override;

private:
    void hold(FirstPersonMover& robot);

    Ref<FirstPersonMover> _previewFirstPersonMover, _controlledPlayer;
    Ref<Object> _parentBefore;
    bool _isHolding = false, _wasAIEnabled = false;
};

/// Makes the player look at it when a zone activates.
class PlayerLookAtTarget : public Component, public ZoneReceiver
{
public:
    /// Ids of its zones, with commas.
    std::string ActivationTrigger;
    float TimeBeforePanBack = 1;
    /// Turns the robot itself, at once, in place of the view for a while.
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
