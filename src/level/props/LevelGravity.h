#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// Lets the animations of story levels switch space walks on and off. During a space walk there is no gravity, and
/// robots walk in magnetic boots.
class SpacewalkActivator : public Component
{
public:
    /// If true, pieces that are cut off then stay where they are, instead of flying away.
    bool CancelBodyPartImpactVelocity = false;

    static void Describe(TypeOf<SpacewalkActivator>& type);

    void Activate();
    void Deactivate();

    void OnDisabled() override { Deactivate(); }

private:
    bool _hasActivated = false;
};

/// Replaces the world's gravity for all loose objects. Animations can change it.
class SetGarbageGravity : public Component
{
public:
    /// In multiples of normal gravity.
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

/// Makes all robots in a level light, as if under water or on a moon. They jump higher and fall slowly. Animations can
/// change it.
class SetRobotWeight : public Component
{
public:
    /// A fraction of their normal weight. With 0.35, they jump three times as high.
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
