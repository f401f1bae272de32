#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/render/Mesh.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// Gives its object any of these shapes whenever it appears.
class Randomize_Mesh : public Component
{
public:
    std::vector<std::shared_ptr<Mesh>> Meshes;

    static void Describe(TypeOf<Randomize_Mesh>& type);
    void OnEnabled() override;
};

/// Gives its object a whole-numbered scale whenever it appears. No maximum is ever reached.
class Randomize_Scale : public Component
{
public:
    /// One number for all chosen axes.
    bool Maintain_AspectRatio = false;
    int Scale_Min = 0, Scale_Max = 0;
    bool Enable_X = false, Enable_Y = false, Enable_Z = false;
    int X_Scale_Min = 0, X_Scale_Max = 0, Y_Scale_Min = 0, Y_Scale_Max = 0, Z_Scale_Min = 0, Z_Scale_Max = 0;

    static void Describe(TypeOf<Randomize_Scale>& type);
    void OnEnabled() override;
};

/// Gives the animator of its object a new "RandomValue" in 0..1 five times a second.
class SetAnimatorRandomValue : public Component
{
public:
    void OnStarted() override;
    void OnFrame() override;

private:
    double _timeForNextUpdate = 0;
};

} // namespace tarnwick
