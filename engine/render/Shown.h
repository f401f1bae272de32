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

/// What is active and may be seen, kept by each App whether it draws or not.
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
    /// For looks alone, so that the order of the game's own chance never depends on them.
    Random Chance{1};
    /// Entries of Batches whose renderers went away since the last frame.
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
    // Whole trees come and go together, so the search from the end is short.
    for (size_t i = list.size(); i-- > 0;)
        if (list[i] == &one)
        {
            list.erase(list.begin() + static_cast<ptrdiff_t>(i));
            return;
        }
}

} // namespace tarnwick
