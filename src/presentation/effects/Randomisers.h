#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/render/Mesh.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// Gives its object a random mesh whenever it appears.
class Randomize_Mesh : public Component
{
public:
    std::vector<std::shared_ptr<Mesh>> Meshes;

    static void Describe(TypeOf<Randomize_Mesh>& type);
    void OnEnabled() override;
};

/// Gives its object a random integer scale whenever it appears. The maximum is exclusive.
class Randomize_Scale : public Component
{
public:
    /// If true, all chosen axes get the same value.
    bool Maintain_AspectRatio = false;
    int Scale_Min = 0, Scale_Max = 0;
    bool Enable_X = false, Enable_Y = false, Enable_Z = false;
    int X_Scale_Min = 0, X_Scale_Max = 0, Y_Scale_Min = 0, Y_Scale_Max = 0, Z_Scale_Min = 0, Z_Scale_Max = 0;

    static void Describe(TypeOf<Randomize_Scale>& type);
    void OnEnabled() override;
};

/// Sets "RandomValue" of its object's animator to a new value from 0 to 1, five times a second.
class SetAnimatorRandomValue : public Component
{
public:
    void OnStarted() override;
    void OnFrame() override;

private:
    double _timeForNextUpdate = 0;
};

} // namespace tarnwick
