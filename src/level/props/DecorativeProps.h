#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// Sets the angle of a welding robot's arm as chosen by the level. Animations can change it.
class LevelEditorWeldingArmRotator : public Component
{
public:
    /// Degrees.
    float ArmRotation = 0;
    Ref<Object> ArmTransform;

    static void Describe(TypeOf<LevelEditorWeldingArmRotator>& type);
    void OnStarted() override;
    void OnEnabled() override { turnArm(); }

private:
    void turnArm();
    void onValueAnimated(const std::string&) { turnArm(); }
};

/// Gives the robot spawned by the same object a pattern in a random favourite colour. Does so only once.
class LevelEditorRandomizeCharacterColor : public Component
{
public:
    bool RandomizeColor = false;

    static void Describe(TypeOf<LevelEditorRandomizeCharacterColor>& type);
    void OnStarted() override;
    void OnFrame() override;
};

} // namespace tarnwick
