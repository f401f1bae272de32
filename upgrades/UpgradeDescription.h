#pragma once
#include "combat/effects/FireType.h"
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "net/schema/UpgradeType.h"

namespace tarnwick
{

/// What an upgrade does at one of its levels. Read only.
class UpgradeDescription : public Component
{
public:
    tarnwick::UpgradeType UpgradeType = tarnwick::UpgradeType::None;
    int Level = 1;

    static void Describe(TypeOf<UpgradeDescription>& type)
    {
        type.Field("UpgradeType", &UpgradeDescription::UpgradeType);
        type.Field("Level", &UpgradeDescription::Level);
    }
};

class SingleValueUpgrade : public UpgradeDescription
{
public:
    int Value = 0;

    static void Describe(TypeOf<SingleValueUpgrade>& type)
    {
        type.Base<UpgradeDescription>();
        type.Field("Value", &SingleValueUpgrade::Value);
    }
};

class SingleValueFloatUpgrade : public UpgradeDescription
{
public:
    float Value = 0;

    static void Describe(TypeOf<SingleValueFloatUpgrade>& type)
    {
        type.Base<UpgradeDescription>();
        type.Field("Value", &SingleValueFloatUpgrade::Value);
    }
};

class SizeUpgrade : public UpgradeDescription
{
public:
    float PlayerScale = 1;
    float MoveSpeedOverride = 0;
    float JumpMultiplier = 1;

    static void Describe(TypeOf<SizeUpgrade>& type)
    {
        type.Base<UpgradeDescription>();
        type.Field("PlayerScale", &SizeUpgrade::PlayerScale);
        type.Field("MoveSpeedOverride", &SizeUpgrade::MoveSpeedOverride);
        type.Field("JumpMultiplier", &SizeUpgrade::JumpMultiplier);
    }
};

/// Sets a weapon on fire.
class FireUpgrade : public UpgradeDescription
{
public:
    tarnwick::FireType FireType = tarnwick::FireType::None;

    static void Describe(TypeOf<FireUpgrade>& type)
    {
        type.Base<UpgradeDescription>();
        type.Field("FireType", &FireUpgrade::FireType);
    }
};

/// Stuns whom a weapon hits.
class EMPUpgrade : public UpgradeDescription
{
public:
    float StunDuration = 0;

    static void Describe(TypeOf<EMPUpgrade>& type)
    {
        type.Base<UpgradeDescription>();
        type.Field("StunDuration", &EMPUpgrade::StunDuration);
    }
};

class FireResistanceUpgrade : public UpgradeDescription
{
public:
    float SpreadMultiplier = 1;

    static void Describe(TypeOf<FireResistanceUpgrade>& type)
    {
        type.Base<UpgradeDescription>();
        type.Field("SpreadMultiplier", &FireResistanceUpgrade::SpreadMultiplier);
    }
};

class BlockSwordsUpgrade : public UpgradeDescription
{
public:
    float BlockAreaScale = 1;

    static void Describe(TypeOf<BlockSwordsUpgrade>& type)
    {
        type.Base<UpgradeDescription>();
        type.Field("BlockAreaScale", &BlockSwordsUpgrade::BlockAreaScale);
    }
};

class ShieldSizeUpgrade : public UpgradeDescription
{
public:
    Vector3 ShieldScale{1, 1, 1};

    static void Describe(TypeOf<ShieldSizeUpgrade>& type)
    {
        type.Base<UpgradeDescription>();
        type.Field("ShieldScale", &ShieldSizeUpgrade::ShieldScale);
    }
};

class DashUpgrade : public UpgradeDescription
{
public:
    float DashDistance = 0, DashSpeed = 0;
    float EnergyCost = 0;
    float CooldownTime = 0;
};

class JumpDashUpgrade : public DashUpgrade
{
public:
    float VerticalVelocity = 0;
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
};

class PowerKickUpgrade : public UpgradeDescription
{
public:
    float StayDownTimeMultiplier = 0, PowerMultiplier = 0;
    /// Who is kicked flies at another enemy within that distance, and so many degrees to the side.
    bool AutoAimForOtherEnemy = false;
    float AutoAimMaxDistance = 0, MaxAutoAimAngleY = 0;
};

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
};

} // namespace tarnwick
