#pragma once
#include "engine/render/Camera.h"
#include "engine/render/Environment.h"
#include "engine/render/Light.h"
#include "engine/render/MeshRenderer.h"
#include "engine/world/App.h"

namespace tarnwick
{

/// A lit arena in a dark stadium, robots of some twenty parts that swing at one another, and an audience. Made by code,
/// so that what is measured and looked at here changes only with the renderer.
class DemoArena
{
public:
    DemoArena(App& app, int robots);

    /// Moves everybody; time in seconds.
    void Pose(float time);
    /// Removes some voxels of one part, as a blow does.
    void Cut(int robot, int part);
    void DrawAudience();

    tarnwick::Camera* Camera = nullptr;
    Light* Sun = nullptr;
    tarnwick::Environment* Environment = nullptr;
    int TriangleCount() const;

private:
    struct Part
    {
        Object* Joint;
        MeshRenderer* Metal;
        std::vector<uint8_t> Cells;
        int Model;
    };
    struct Robot
    {
        Object* Root;
        std::vector<Part> Parts;
        float Phase;
    };
    void build();
    Robot robot(const Vector3& at, float yaw, int team);
    void mesh(Part& part, int team);

    App& _app;
    std::vector<Robot> _robots;
    std::shared_ptr<Material> _metal, _glow[4];
    std::vector<Matrix> _seats[4];
    std::shared_ptr<Mesh> _spectators[4];
    std::map<std::pair<int, int>, std::pair<std::shared_ptr<Mesh>, std::shared_ptr<Mesh>>> _models;
};

} // namespace tarnwick
