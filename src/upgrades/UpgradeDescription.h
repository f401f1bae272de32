#pragma once
#include "combat/effects/FireType.h"
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "engine/world/RefValue.h"
#include "flow/records/MetagameProgress.h"
#include "net/schema/UpgradeType.h"

namespace tarnwick
{

class FireSpreadDefinition;
class FirstPersonMover;
class Sprite;

/// One upgrade at one of its levels: its requirements, its cost and its appearance. The classes below add its effects.
/// A robot that looks for a particular class ignores definitions of any other class. Definitions are read-only.
class UpgradeDescription : public Component
{
public:
    tarnwick::UpgradeType UpgradeType = tarnwick::UpgradeType::None;
    int Level = 1;

    // Requirements. In the tree, the upgrade is placed below its first requirement.
    Ref<UpgradeDescription> Requirement, Requirement2;
    std::string RequiredChallengeID;
    MetagameProgress RequiredMetagameProgress = MetagameProgress::P0_None;
    /// The id of a translated text, like the name and the description.
    std::string ProgressLockedMessage;

    std::shared_ptr<Sprite> Icon;
    std::string UpgradeName, Description;
    /// The action that uses it. Its key is shown beside the name. Empty if a tutorial explains the keys.
    std::string ActionName;

    // Where it is offered.
    /// In single player.
    bool IsUpgradeVisible = true;
    bool HideInStoryMode = false;
    bool IsAvailableInDuels = false, IsAvailableInBattleRoyale = false, IsAvailableInCoop = false;
    /// If true, a killer who absorbs upgrades can take it over.
    bool CanBeTransferredInMultiplayer = true;

    // Its place in the tree.
    /// The order among upgrades with the same requirement, highest first.
    float SortOrder = 0;
    /// Degrees, anticlockwise.
    float AngleOffset = 0;
    float RadiusOffset = 0;
    /// RadiusOffset applies only while this upgrade is offered, or always if this is null.
    Ref<UpgradeDescription> ApplyRadiusOffsetIfVisible;

    /// If true, each purchase raises the level by one, up to the limit. If the limit is less than 1, there is none.
    bool IsRepeatable = false;
    int MaxRepetitions = 0, MaxRepetitionsTwitch = 0;
    /// True if it is on the branch for consumables in the upgrade tree.
    bool IsConsumable = false;
    bool ConsumableSelectableForChallenge = false;
    int SkillPointCostDefault = 1, SkillPointCostMultiplayer = 1;
    /// Used only if greater than 0.
    int SkillPointCostBattleRoyale = -1;
    /// If true, it is shown as owned after a purchase, until the screen is opened again.
    bool MarkIconCompletedUntilnextUIRefresh = false;

    static void Describe(TypeOf<UpgradeDescription>& type);

    /// Called when a player buys it in single player.
    virtual void OnUpgradeCredited() {}
    virtual void OnUpgradeCreditedToServerInMultiplayer(const std::string& /*playFabID*/) {}
    /// True if it is currently offered.
    virtual bool IsUpgradeCurrentlyVisible() const;
    /// True if that robot can make use of it. `character` may be null.
    virtual bool IsCompatibleWithCharacter(FirstPersonMover* /*character*/) const { return true; }

    // For the current game mode.
    int GetSkillPointCost() const;
    int GetMaxRepetitions() const;
    float GetAngleOffset() const { return AngleOffset; }
    /// Returns -1 if `a` comes first, 1 if `b` does, and 0 if they are equal.
    static int CompareSortOrder(const UpgradeDescription& a, const UpgradeDescription& b);
};

// --- Single numbers ---

class SingleValueUpgrade : public UpgradeDescription
{
public:
    int Value = 0;

    static void Describe(TypeOf<SingleValueUpgrade>& type);
};

class SingleValueFloatUpgrade : public UpgradeDescription
{
public:
    float Value = 0;

    static void Describe(TypeOf<SingleValueFloatUpgrade>& type);
};

// --- The body ---

class SizeUpgrade : public UpgradeDescription
{
public:
    float PlayerScale = 1;
    float MoveSpeedOverride = 0;
    float JumpMultiplier = 1;

    static void Describe(TypeOf<SizeUpgrade>& type);
};

class FireResistanceUpgrade : public UpgradeDescription
{
public:
    /// A factor for the probability that its voxels catch fire.
    float SpreadMultiplier = 1;
    /// How far around the point of impact a burning projectile ignites voxels. With -1, the projectile decides.
    int FlameBreathVoxelSpread = -1;

    static void Describe(TypeOf<FireResistanceUpgrade>& type);
};

/// A dash, or a bash with the shield.
class DashUpgrade : public UpgradeDescription
{
public:
    float DashDistance = 0, DashSpeed = 0;
    float EnergyCost = 0;
    float CooldownTime = 0;

    static void Describe(TypeOf<DashUpgrade>& type);
};

/// A dash that leaves the ground.
class JumpDashUpgrade : public DashUpgrade
{
public:
    float VerticalVelocity = 0;

    static void Describe(TypeOf<JumpDashUpgrade>& type);
};

class JetpackUpgrade : public UpgradeDescription
{
public:
    float EnergyDrainPerSecond = 0;
    float TravelVelocity = 0, TravelVelocityMultiplayer = 0;
    float MinEnergyToActivate = 0;
    /// The minimum amount of energy that each start uses up.
    float EnergyToDrain = 1;
    float AccelerationTime = 0;
    bool DistortTimeScale = false;
    float NewTimeScale = 0;

    static void Describe(TypeOf<JetpackUpgrade>& type);
};

class PowerKickUpgrade : public UpgradeDescription
{
public:
    float StayDownTimeMultiplier = 0, PowerMultiplier = 0;
    /// If true, a robot that is kicked flies towards another enemy within AutoAimMaxDistance, if that is at most
    /// MaxAutoAimAngleY degrees to the side.
    bool AutoAimForOtherEnemy = false;
    float AutoAimMaxDistance = 0, MaxAutoAimAngleY = 0;

    static void Describe(TypeOf<PowerKickUpgrade>& type);
};

// --- Weapons ---

/// Sets a weapon on fire.
class FireUpgrade : public UpgradeDescription
{
public:
    tarnwick::FireType FireType = tarnwick::FireType::None;

    static void Describe(TypeOf<FireUpgrade>& type);
    /// Null in a scene without fire.
    const FireSpreadDefinition* GetFireSpreadDefinition() const;
};

/// Stuns anyone that the weapon hits.
class EMPUpgrade : public UpgradeDescription
{
public:
    float StunDuration = 0;

    static void Describe(TypeOf<EMPUpgrade>& type);
};

class BlockSwordsUpgrade : public UpgradeDescription
{
public:
    /// A factor for the width of the blocking area.
    float BlockAreaScale = 1;

    static void Describe(TypeOf<BlockSwordsUpgrade>& type);
};

class BlockProjectilesUpgrade : public UpgradeDescription
{
public:
    /// Degrees to either side of the direction in which the robot faces.
    float CoveredAngleFromCenter = 0;
    bool DeflectAtNearestTarget = false;

    static void Describe(TypeOf<BlockProjectilesUpgrade>& type);
};

/// The reaction of an opponent whose blade meets the robot's.
enum class BlockReaction : int
{
    None,
    RecoverGracefully,
    KnockAside,
    KnockAsideHard,
    SendFalling
};

class UnbalanceOpponentUpgrade : public UpgradeDescription
{
public:
    /// The reaction of an opponent whose stroke the robot blocks, and of one who blocks the robot's stroke.
    tarnwick::BlockReaction BlockReaction = tarnwick::BlockReaction::None;
    tarnwick::BlockReaction StrikeReaction = tarnwick::BlockReaction::None;
    /// A factor for the opponent's recovery speed, and how many seconds it applies.
    float RecoveryMultiplier = 1, WaitBeforeRestore = 0.8f;
    /// If true, the robot's own stroke continues after being blocked.
    bool ContinueStrike = false;

    static void Describe(TypeOf<UnbalanceOpponentUpgrade>& type);
};

class ShieldSizeUpgrade : public UpgradeDescription
{
public:
    Vector3 ShieldScale{1, 1, 1};

    static void Describe(TypeOf<ShieldSizeUpgrade>& type);
};

/// Time slows while the bow is drawn.
class AimTimeUpgrade : public UpgradeDescription
{
public:
    float NewTimeScale = 0;
    float EnergyDrainPerSecond = 0;

    static void Describe(TypeOf<AimTimeUpgrade>& type);
};

class GrenadeUpgrade : public UpgradeDescription
{
public:
    float EnergyCost = 0;

    static void Describe(TypeOf<GrenadeUpgrade>& type);
};

// --- Upgrades that act when they are bought ---

/// A spare body.
class CloneUpgrade : public UpgradeDescription
{
public:
    void OnUpgradeCredited() override;
    bool IsUpgradeCurrentlyVisible() const override;
};

/// A spare body for all players of a co-op game.
class CoopCloneUpgrade : public UpgradeDescription
{
public:
    void OnUpgradeCreditedToServerInMultiplayer(const std::string& playFabID) override;
};

/// For a robot that has lost a limb. The UpgradeStation performs the repair.
class RepairUpgrade : public UpgradeDescription
{
public:
    bool IsCompatibleWithCharacter(FirstPersonMover* character) const override;
};

class ArmorUpgrade : public UpgradeDescription
{
public:
    void OnUpgradeCredited() override;
    void OnUpgradeCreditedToServerInMultiplayer(const std::string& playFabID) override;
    bool IsCompatibleWithCharacter(FirstPersonMover* character) const override;
};

/// A raptor appears below the player, who rides it.
class RaptorMountUpgrade : public UpgradeDescription
{
public:
    void OnUpgradeCreditedToServerInMultiplayer(const std::string& playFabID) override;
    bool IsCompatibleWithCharacter(FirstPersonMover* character) const override;
};

} // namespace tarnwick
