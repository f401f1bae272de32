#include "ai/AIController.h"
#include "ai/EnemyFactory.h"
#include "engine/base/Text.h"
#include "engine/describe/EnumNames.h"
#include "engine/physics/BoxCollider.h"
#include "engine/render/Camera.h"
#include "engine/render/Environment.h"
#include "engine/render/Light.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Renderer.h"
#include "engine/ui/Canvas.h"
#include "story/space/BattleCruiserController.h"
#include "tools/levels/LevelStage.h"
#include <iostream>

// Writes a picture of each robot that can be spawned, with its weapon in hand, to a folder.

using namespace tarnwick;

namespace
{
constexpr int width = 300, height = 340;
constexpr float withoutAudience = 80;

class Photographer
{
public:
    explicit Photographer(LevelStage& stage) : _stage(stage), _camera(stage.World.Create("Eye").Add<Camera>())
    {
        layGround();
        _camera.FieldOfView = 24;
        _camera.Behind = Camera::Backdrop::Colour;
        _camera.Background = {0.13f, 0.15f, 0.2f};
        if (Object* stadium = stage.World.FindNamed("Stadium"))
            stadium->SetActive(false);
        stage.Get<Renderer>().SetQuality(2);
    }

    /// `turned` is the camera's angle in degrees, to the right of the robot's face.
    void Shoot(EnemyType kind, float turned, const std::string& file)
    {
        Object* robot = EnemyFactory::Instance()->SpawnEnemy(kind, {}, {0, 0, 10});
        if (!robot)
            throw std::runtime_error("there is no " + std::string(EnumName(kind)));
        if (robot->Find<BattleCruiserController>())
            robot->SetPosition({0, 300, 0}); // in empty space
        frames(2);
        if (AIController* ai = robot->Find<AIController>())
            ai->SetEnabled(false);
        frames(80);
        Bounds box;
        for (const MeshRenderer* part : robot->AllBelow<MeshRenderer>())
            if (part->IsActiveAndEnabled() && part->Mesh)
                box.Add(part->Box());
        // Large robots look larger, but every robot fits into the picture.
        const float size = std::max({box.Size().Y, box.Size().X * 0.8f, box.Size().Z * 0.7f, 4.0f});
        const float width = box.Size().X + box.Size().Z * 0.5f; // it is seen at an angle, which halves its length
        const float distance = std::max(2.9f * size * std::pow(9 / size, 0.4f), 2.5f * std::max(width, box.Size().Y));
        const Vector3 middle = box.Centre();
        _camera.Far = std::max(withoutAudience, 2 * distance);
        _camera.Self().SetPosition(middle + Quaternion::FromEuler({-12, turned, 0}) * Vector3(0, 0, distance));
        _camera.Self().LookAt(middle);
        frames(2);
        _stage.Get<Renderer>().ReadPixels()->WritePng(file);
        robot->DestroyNow();
        frames(2);
    }

private:
    void layGround()
    {
        Object& ground = _stage.World.Create("Ground");
        ground.SetLayer(_stage.Layers.Of("Environment"));
        ground.SetPosition({0, -0.5f, 0});
        ground.Add<BoxCollider>().SetSize({80, 1, 80});
        ground.Add<MeshRenderer>().Mesh = Mesh::MakeBox({80, 1, 80}, {52, 58, 74, 255});
    }

    void frames(int count)
    {
        for (int frame = 0; frame < count; ++frame)
        {
            for (Camera* other : _stage.World.All<Camera>())
                other->SetEnabled(other == &_camera);
            for (Canvas* canvas : _stage.World.All<Canvas>())
                canvas->SetEnabled(false);
            for (Light* light : _stage.World.All<Light>())
                if (light->Kind == Light::Form::Sun) // from behind the camera's left shoulder
                {
                    light->Self().SetEuler({42, 215, 0});
                    light->Colour = {1, 0.95f, 0.88f}, light->Intensity = 1.35f;
                }
            for (Environment* sky : _stage.World.All<Environment>())
                sky->AmbientFromSky = sky->FogEnabled = false, sky->AmbientColour = {0.5f, 0.52f, 0.58f};
            _stage.Frames();
        }
    }

    LevelStage& _stage;
    Camera& _camera;
};
} // namespace

int main(int count, char** values)
try
{
    if (count < 2)
    {
        std::cerr << "picture_robots FOLDER [DEGREES [KIND …]]\nTakes pictures of these kinds of robots, or of all of "
                     "them. DEGREES turns the view: 0 is the front, 180 the back.\n";
        return 2;
    }
    LevelStage stage({.Window = true, .Width = width, .Height = height});
    Photographer photographer(stage);
    const float turned = count > 2 ? std::stof(values[2]) : 28;
    const std::vector<std::string> wanted(values + std::min(count, 3), values + count);
    int number = 100;
    for (const EnemyConfiguration& row : EnemyFactory::Instance()->Enemies)
    {
        const std::string name(EnumName(row.EnemyType));
        if (wanted.empty() || std::ranges::find(wanted, name) != wanted.end())
            photographer.Shoot(row.EnemyType, turned,
                               std::string(values[1]) + "/" + ToText(++number) + "-" + name + ".png");
    }
    for (const std::string& error : stage.Errors)
        std::cerr << "error: " << error << "\n";
    return std::exchange(stage.Errors, {}).empty() ? 0 : 1;
}
catch (const std::exception& error)
{
    std::cerr << "picture_robots: " << error.what() << "\n";
    return 1;
}
