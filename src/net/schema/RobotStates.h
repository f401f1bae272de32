#pragma once
#include "engine/session/State.h"

namespace tarnwick
{

/// The state that all robots have.
class CharacterState : public State
{
public:
    static constexpr int TypeId = 84;

    Place Transform{this, "Transform", Sent().Smooth(10)}; ///< each kind of robot sends its rotation separately
    Bool IsAIControlled{this, "IsAIControlled"};
    Bool HasBeenKilled{this, "HasBeenKilled"};
    Text PlayFabID{this, "PlayFabID"}; ///< the id of the robot's player; empty if it has none
    Bool SpawnWithArmor{this, "SpawnWithArmor"};
};

/// A humanoid robot. Players, most enemies, allies and mounts are of this kind.
class FirstPersonMoverState : public CharacterState
{
public:
    static constexpr int TypeId = 73;

    /// True while the robot waits at a spawn point for its player to choose upgrades.
    Bool IsWaitingForConstruction{this, "IsWaitingForConstruction"};
    Bool HasConstructionFinished{this, "HasConstructionFinished"};
    Bool IsMoving{this, "IsMoving"};
    Bool IsMovingBack{this, "IsMovingBack"};
    Float TorsoTiltX{this, "TorsoTiltX", Sent(16, -180, 180, 0.01f).Angle().Smooth(10)};
    Float RotationY{this, "RotationY", Sent(16, -180, 180, 0.01f).Angle().Smooth(10)};
    /// The rotation of the model, which is a child of the robot.
    Float CharacterModelRotationY{this, "CharacterModelRotationY", Sent(16, -180, 180, 0.01f)};
    Bool IsJumping{this, "IsJumping"};
    /// The tick of the command that started the attack. It lets each peer show an attack only once.
    Int LatestAttackServerFrame{this, "LatestAttackServerFrame"};
    Int LatestKickServerFrame{this, "LatestKickServerFrame"};
    Int AttackDirection{this, "AttackDirection", Sent(4, 0, 10)}; ///< of the latest attack or kick; see also Ranged
    Bool IsAirCleaving{this, "IsAirCleaving"};
    Bool IsJetpackEngaged{this, "IsJetpackEngaged"};
    Bool IsFalling{this, "IsFalling"};
    Float TimeToRecoverFromFall{this, "TimeToRecoverFromFall"}; ///< server time
    Int EquippedWeaponType{this, "EquippedWeaponType", Sent(4, 0, 10)};
    Float HammerIdleRight{this, "HammerIdleRight", Sent(7, 0, 1, 0.01f).Smooth(10).Priority(4)};
    Bool IsUsingCurrentAbility{this, "IsUsingCurrentAbility"};
    Float NockedArrowRotation{this, "NockedArrowRotation", Sent().Angle().Smooth(10)};
    Id CharacterWeAreRidingID{this, "CharacterWeAreRidingID"};
    /// Set when the robot is attached.
    Bool HasInitialNetworkPackageBeenSent{this, "HasInitialNetworkPackageBeenSent"};
    Bool IsStunned{this, "IsStunned"};
    Float TimeToRecoverFromStunned{this, "TimeToRecoverFromStunned"}; ///< server time
    Float DanglingX{this, "DanglingX", Sent().Angle().Smooth(10)};    ///< while a garbage robot holds it
    Float DanglingZ{this, "DanglingZ", Sent().Angle().Smooth(10)};
    Int CurrentAbilityIndex{this, "CurrentAbilityIndex", Sent(7, 0, 100)};
    Id BeingSummonedBy{this, "BeingSummonedBy"};
    Int GetUpCount{this, "GetUpCount"}; ///< increases each time it gets up, after the direction has been set
    Int GetUpFacingDirection{this, "GetUpFacingDirection", Sent(4, 0, 10)};
    Int ActiveEmoteIndex{this, "ActiveEmoteIndex"}; ///< -1 for none
    Bool IsOnFloorFromKick{this, "IsOnFloorFromKick"};
    Float LockedTorsoAngleYForMeleeAttack{this, "LockedTorsoAngleYForMeleeAttack", Sent(17, -360, 360, 0.01f)};
    Bool HasRestrictedYRotationForMeleeAttack{this, "HasRestrictedYRotationForMeleeAttack"};
};

/// A robot that collects garbage.
class GarbageBotState : public CharacterState
{
public:
    static constexpr int TypeId = 63;

    Bool IsHoldingGarbage{this, "IsHoldingGarbage"};
    Vector GarbageTargetLocation{this, "GarbageTargetLocation"};
};

/// A walking mortar.
class MortarWalkerState : public CharacterState
{
public:
    static constexpr int TypeId = 76;

    Turn RootRotation{this, "RootRotation"};
    Turn HeadRotation{this, "HeadRotation"};
    Int FiredProjectileCount{this, "FiredProjectileCount"}; ///< increases with every salvo
};

/// A spaceship.
class BattleCruiserState : public CharacterState
{
public:
    static constexpr int TypeId = 62;
};

} // namespace tarnwick
