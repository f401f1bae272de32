#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// Switches space walks on and off, for the animations of story levels: nothing weighs anything, and robots walk on
/// magnetic boots.
class SpacewalkActivator : public Component
{
public:
    /// Pieces that are cut off then stay where they are.
    bool CancelBodyPartImpactVelocity = false;

    static void Describe(TypeOf<SpacewalkActivator>& type);

    void Activate();
    void Deactivate();

    void OnDisabled() override { Deactivate(); }

private:
    bool _hasActivated = false;
};

/// Replaces the world's gravity, for all loose things; animations may change it.
class SetGarbageGravity : public Component
{
public:
    /// Times the usual gravity.
    float GarbageGravityX = 0, GarbageGravityY = -1, GarbageGravityZ = 0;
    bool OverrideGravity = false;

    static void Describe(TypeOf<SetGarbageGravity>& type);

    void OnStarted() override;
    void OnEnabled() override { _needsUpdate = true; }
    void OnDisabled() override;
    void OnFrame() override;

private:
    void onValueAnimated(const std::string&) { _needsUpdate = true; }

    bool _needsUpdate = false;
};

/// Makes all robots of a level light, as under water or on a moon: they jump higher and fall slowly. Animations may
/// change it.
class SetRobotWeight : public Component
{
public:
    /// Of their usual weight. 0.35 is three times the jump.
    float Weight = 0.35f;

    static void Describe(TypeOf<SetRobotWeight>& type);

    void OnStarted() override;
    void OnEnabled() override { _needsUpdate = true; }
    void OnDisabled() override;
    void OnFrame() override;

private:
    bool _needsUpdate = false;
};

} // namespace tarnwick
