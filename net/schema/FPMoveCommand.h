#pragma once
#include "engine/session/Command.h"

namespace tarnwick
{

/// The virtual keys of a robot in one tick. "Down" and "Up" say that a key went so in this tick.
class FPMoveCommandInput : public CommandData
{
public:
    static constexpr int TypeId = 89;

    Bool Forward{this, "Forward"}; ///< never set: the way goes by VerticalMovement and HorizontalMovement
    Bool Back{this, "Back"};
    Bool Left{this, "Left"};
    Bool Right{this, "Right"};
    Bool Jump{this, "Jump"};
    Float VerticalCursorMovement{this, "VerticalCursorMovement"}; ///< summed over the tick
    Float HorizontalCursorMovement{this, "HorizontalCursorMovement"};
    Bool AttackKeyDown{this, "AttackKeyDown"};
    Bool AttackKeyUp{this, "AttackKeyUp"};
    Bool AttackKeyHeld{this, "AttackKeyHeld"};
    Bool SecondAttackDown{this, "SecondAttackDown"};
    Bool SecondAttackUp{this, "SecondAttackUp"};
    Bool SecondAttackHeld{this, "SecondAttackHeld"};
    Bool JetpackHeld{this, "JetpackHeld"};
    Float ScrollWheelDelta{this, "ScrollWheelDelta"};
    Bool UseAbilityDown{this, "UseAbilityDown"};
    Bool UseAbilityHeld{this, "UseAbilityHeld"};
    Bool NextAbilityDown{this, "NextAbilityDown"};
    Bool UseKeyDown{this, "UseKeyDown"};
    Bool TransferConsciousnessDown{this, "TransferConsciousnessDown"};
    Bool Weapon1{this, "Weapon1"};
    Bool Weapon2{this, "Weapon2"};
    Bool Weapon3{this, "Weapon3"};
    Bool Weapon4{this, "Weapon4"};
    Bool Weapon5{this, "Weapon5"};
    Bool NextWeapon{this, "NextWeapon"};
    Float VerticalMovement{this, "VerticalMovement"}; ///< 1 is forward, -1 back
    Float HorizontalMovement{this, "HorizontalMovement"};
    Bool IsEmoteKeyHeld{this, "IsEmoteKeyHeld"};
    Bool IsResetLookKeyDown{this, "IsResetLookKeyDown"};
};

/// Where the robot stands after the tick. A correction puts it back there.
class FPMoveCommandResult : public CommandData
{
public:
    static constexpr int TypeId = 90;

    Vector Position{this, "Position", Sent().Smooth(0)};
    Float RotationY{this, "RotationY"};
    Float RotationX{this, "RotationX"}; ///< tilt of camera and torso
    Vector Velocity{this, "Velocity"};
    Float EnergyLevel{this, "EnergyLevel"}; ///< of robots that have energy
    Vector TemporaryKnockBackVelocity{this, "TemporaryKnockBackVelocity", Sent(15, -100, 100, 0.01f)};
    Float DistanceLeftToKnockBack{this, "DistanceLeftToKnockBack", Sent(15, -100, 100, 0.01f)};
    Bool IsJumping{this, "IsJumping"};
};

/// The same again; nobody uses it.
class FPMoveCommandLocalResult : public CommandData
{
public:
    static constexpr int TypeId = 91;

    Vector Position{this, "Position", Sent().Smooth(0)};
    Float RotationY{this, "RotationY"};
    Float RotationX{this, "RotationX"};
    Vector Velocity{this, "Velocity"};
    Float EnergyLevel{this, "EnergyLevel"};
    Vector TemporaryKnockBackVelocity{this, "TemporaryKnockBackVelocity", Sent(15, -100, 100, 0.01f)};
    Float DistanceLeftToKnockBack{this, "DistanceLeftToKnockBack", Sent(15, -100, 100, 0.01f)};
    Bool IsJumping{this, "IsJumping"};
};

/// What the controller of a humanoid robot wants in one tick.
class FPMoveCommand final
    : public CommandOf<FPMoveCommand, 2, FPMoveCommandInput, FPMoveCommandResult, FPMoveCommandLocalResult>
{
};

} // namespace tarnwick
