#include "voxel/VoxelWorkbench.h"
#include "engine/input/Input.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/world/App.h"
#include "voxel/ReplaceVoxelColor.h"

namespace tarnwick
{

void VoxelWorkbench::Describe(TypeOf<VoxelWorkbench>& type)
{
    type.Field("Model", &VoxelWorkbench::Model);
    type.Field("Blast", &VoxelWorkbench::Blast);
    type.Field("Patterns", &VoxelWorkbench::Patterns);
}

void VoxelWorkbench::OnStarted()
{
    for (Volume* volume : Model->AllBelow<Volume>())
        volume->ChangeCollisionMode(CollisionMode::MeshColliderConcave); // one can shoot through holes
}

void VoxelWorkbench::OnFrame()
{
    const App& app = App::Current();
    const Input& input = app.Get<Input>();
    Camera* camera = Camera::Main();
    if (input.MouseWentDown(0) && camera)
    {
        const Ray ray = camera->RayThroughPixel(input.MousePosition());
        if (const Hit hit = app.Get<Physics>().First(Cast::Along(ray.Origin, ray.Direction)))
        {
            Blast->Self().SetPosition(hit.Point);
            Blast->Explode(hit.Normal * 5);
        }
    }
    const bool heals = input.WentDown(Key::R), recolours = input.WentDown(Key::C) && !Patterns.empty();
    if (recolours)
        _pattern = (_pattern + 1) % Patterns.size();
    if (heals || recolours)
        for (Volume* volume : Model->AllBelow<Volume>())
        {
            if (heals)
                volume->Rebuild();
            paint(*volume);
        }
    const float turn = static_cast<float>(input.IsHeld(Key::Left)) - static_cast<float>(input.IsHeld(Key::Right));
    Model->TurnInWorld(turn * 90 * Time().UnscaledDelta, Vector3::Up());
}

void VoxelWorkbench::paint(Volume& volume) const
{
    for (const std::vector<Colour>& other : Patterns) // what was healed comes back in the colours of its time
        for (size_t i = 0; i < other.size(); ++i)
            if (other[i] != Patterns[_pattern].at(i))
                ReplaceVoxelColor::ReplaceColors(volume, other[i], Patterns[_pattern][i], false);
}

} // namespace tarnwick
