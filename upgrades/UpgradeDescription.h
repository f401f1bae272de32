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

} // namespace tarnwick
