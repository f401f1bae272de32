#pragma once
#include "engine/session/Command.h"

namespace tarnwick
{

/// A robot's virtual keys in one tick. "Down" and "Up" are only true in the tick in which the key was pressed or
/// released.
class FPMoveCommandInput : public CommandData
{
public:
    static constexpr int TypeId = 89;

    Bool Forward{this, "Forward"}; ///< never set: VerticalMovement and HorizontalMovement contain the direction
    Bool Back{this, "Back"};
    Bool Left{this, "Left"};
    Bool Right{this, "Right"};
    Bool Jump{this, "Jump"};
    Float VerticalCursorMovement{this, "VerticalCursorMovement"}; ///< the sum over the tick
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
    Float VerticalMovement{this, "VerticalMovement"}; ///< 1 is forwards, -1 backwards
    Float HorizontalMovement{this, "HorizontalMovement"};
    Bool IsEmoteKeyHeld{this, "IsEmoteKeyHeld"};
    Bool IsResetLookKeyDown{this, "IsResetLookKeyDown"};
};

/// The robot's position and motion after the tick. A correction by the server resets the robot to it.
class FPMoveCommandResult : public CommandData
{
public:
    static constexpr int TypeId = 90;

    Vector Position{this, "Position", Sent().Smooth(0)};
    Float RotationY{this, "RotationY"};
    Float RotationX{this, "RotationX"}; ///< the tilt of camera and torso
    Vector Velocity{this, "Velocity"};
    Float EnergyLevel{this, "EnergyLevel"}; ///< only for robots that have energy
    Vector TemporaryKnockBackVelocity{this, "TemporaryKnockBackVelocity", Sent(15, -100, 100, 0.01f)};
    Float DistanceLeftToKnockBack{this, "DistanceLeftToKnockBack", Sent(15, -100, 100, 0.01f)};
    Bool IsJumping{this, "IsJumping"};
};

/// A copy of the above. It is not used.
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

/// The input for a humanoid robot in one tick.
class FPMoveCommand final
    : public CommandOf<FPMoveCommand, 2, FPMoveCommandInput, FPMoveCommandResult, FPMoveCommandLocalResult>
{
};

} // namespace tarnwick
