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

/// One upgrade at one of its levels: what it needs, costs and looks like. The classes below add what it does; a robot
/// that asks for one of them takes a definition of another class for none. Read only.
class UpgradeDescription : public Component
{
public:
    tarnwick::UpgradeType UpgradeType = tarnwick::UpgradeType::None;
    int Level = 1;

    // What must come first. The tree hangs it on the first requirement.
    Ref<UpgradeDescription> Requirement, Requirement2;
    std::string RequiredChallengeID;
    MetagameProgress RequiredMetagameProgress = MetagameProgress::P0_None;
    /// An id of the texts, as are name and description.
    std::string ProgressLockedMessage;

    std::shared_ptr<Sprite> Icon;
    std::string UpgradeName, Description;

    // Where it is offered.
    /// To those who play alone.
    bool IsUpgradeVisible = true;
    bool HideInStoryMode = false;
    bool IsAvailableInDuels = false, IsAvailableInBattleRoyale = false, IsAvailableInCoop = false;
    /// It passes to a killer who absorbs upgrades.
    bool CanBeTransferredInMultiplayer = true;

    // Its place in the tree.
    /// Among those with the same requirement; the highest first.
    float SortOrder = 0;
    /// Degrees anticlockwise.
    float AngleOffset = 0;
    float RadiusOffset = 0;
    /// RadiusOffset counts only while this one is offered; always for none.
    Ref<UpgradeDescription> ApplyRadiusOffsetIfVisible;

    /// Each purchase raises the level by one, up to the limit; below 1 there is none.
    bool IsRepeatable = false;
    int MaxRepetitions = 0, MaxRepetitionsTwitch = 0;
    /// It hangs on the branch of things that are used up.
    bool IsConsumable = false;
    bool ConsumableSelectableForChallenge = false;
    int SkillPointCostDefault = 1, SkillPointCostMultiplayer = 1;
    /// Counts above 0.
    int SkillPointCostBattleRoyale = -1;
    /// Once bought, it shows as owned until the screen opens again.
    bool MarkIconCompletedUntilnextUIRefresh = false;

    static void Describe(TypeOf<UpgradeDescription>& type);

    /// A player who plays alone has bought it.
    virtual void OnUpgradeCredited() {}
    virtual void OnUpgradeCreditedToServerInMultiplayer(const std::string& /*playFabID*/) {}
    /// Whether it is offered now.
    virtual bool IsUpgradeCurrentlyVisible() const;
    /// Whether that robot has a use for it. There may be no robot.
    virtual bool IsCompatibleWithCharacter(FirstPersonMover* /*character*/) const { return true; }

    // In the present mode.
    int GetSkillPointCost() const;
    int GetMaxRepetitions() const;
    float GetAngleOffset() const { return AngleOffset; }
    /// -1 when `a` comes first, 1 when `b` does.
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
    /// Of the chance that its voxels catch fire.
    float SpreadMultiplier = 1;
    /// How far around the hit a burning projectile takes voxels; -1 leaves that to the projectile.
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
    /// What each start burns at least.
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
    /// Who is kicked flies at another enemy within that distance, and so many degrees to the side.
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
    /// None in a scene without fire.
    const FireSpreadDefinition* GetFireSpreadDefinition() const;
};

/// Stuns whom a weapon hits.
class EMPUpgrade : public UpgradeDescription
{
public:
    float StunDuration = 0;

    static void Describe(TypeOf<EMPUpgrade>& type);
};

class BlockSwordsUpgrade : public UpgradeDescription
{
public:
    /// Of the width of what blocks.
    float BlockAreaScale = 1;

    static void Describe(TypeOf<BlockSwordsUpgrade>& type);
};

class BlockProjectilesUpgrade : public UpgradeDescription
{
public:
    /// Degrees to either side of where the robot faces.
    float CoveredAngleFromCenter = 0;
    bool DeflectAtNearestTarget = false;

    static void Describe(TypeOf<BlockProjectilesUpgrade>& type);
};

/// What happens to an opponent whose blade meets the robot's.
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
    /// To one whose stroke it blocks, and to one who blocks its own.
    tarnwick::BlockReaction BlockReaction = tarnwick::BlockReaction::None;
    tarnwick::BlockReaction StrikeReaction = tarnwick::BlockReaction::None;
    /// Of the speed at which he recovers, for so many seconds.
    float RecoveryMultiplier = 1, WaitBeforeRestore = 0.8f;
    /// Its own stroke goes on through a block.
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

// --- What happens when it is bought ---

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

/// For a robot that has lost a limb. The UpgradeStation does the work.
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
