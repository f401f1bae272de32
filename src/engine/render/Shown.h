#pragma once
#include "engine/world/App.h"
#include <vector>

namespace tarnwick
{

class Camera;
class Occluder;
class Environment;
class LensFlare;
class Light;
class LineRenderer;
class MeshRenderer;
class ParticleSystem;
class TrailRenderer;

/// Everything that is active and may be visible. Each App has one, whether it draws or not.
struct Shown
{
    std::vector<Camera*> Cameras;
    std::vector<Occluder*> Occluders;
    std::vector<Environment*> Environments;
    std::vector<LensFlare*> Flares;
    std::vector<Light*> Lights;
    std::vector<LineRenderer*> Lines;
    std::vector<MeshRenderer*> Meshes;
    std::vector<ParticleSystem*> Particles;
    std::vector<TrailRenderer*> Trails;
    /// A random generator for visual effects only, so that they never affect the game's own random numbers.
    Random Chance{1};
    /// Indices into Batches of renderers that were removed since the last frame.
    std::vector<int> Left;

    static Shown& Here() { return App::Current().Kept<Shown>(); }
};

template <class T>
void Enlist(std::vector<T*>& list, T& one)
{
    list.push_back(&one);
}
template <class T>
void Strike(std::vector<T*>& list, T& one)
{
    // Whole object trees are usually added and removed together, so searching from the end is fast.
    for (size_t i = list.size(); i-- > 0;)
        if (list[i] == &one)
        {
            list.erase(list.begin() + static_cast<ptrdiff_t>(i));
            return;
        }
}

} // namespace tarnwick
