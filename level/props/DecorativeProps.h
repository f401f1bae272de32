#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// Turns the arm of a welding robot as the level says; animations may move it.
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

/// Gives the robot that the same object spawns a pattern in any of the favourite colours, once.
class LevelEditorRandomizeCharacterColor : public Component
{
public:
    bool RandomizeColor = false;

    static void Describe(TypeOf<LevelEditorRandomizeCharacterColor>& type);
    void OnStarted() override;
    void OnFrame() override;
};

} // namespace tarnwick
