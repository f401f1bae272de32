#include "engine/animation/AnimatorController.h"

namespace tarnwick
{

int AnimatorController::Layer::Find(std::string_view state) const
{
    auto means = [&](const State& known)
    {
        std::string_view path = known.Path;
        return known.Name == state || path == state ||
               (path.size() > state.size() && path.ends_with(state) && path[path.size() - state.size() - 1] == '.');
    };
    for (size_t i = 0; i < States.size(); ++i)
        if (means(States[i]))
            return static_cast<int>(i);
    return -1;
}

const AnimationClip* AnimatorController::FindClip(std::string_view name) const
{
    for (const Clip& clip : Clips)
        if (clip.Played->Name == name)
            return clip.Played.get();
    return nullptr;
}

} // namespace tarnwick
