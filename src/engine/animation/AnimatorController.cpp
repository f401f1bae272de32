#include "engine/animation/AnimatorController.h"

namespace tarnwick
{

bool AnimatorController::Means(std::string_view name, std::string_view path)
{
    return path.ends_with(name) && (path.size() == name.size() || path[path.size() - name.size() - 1] == '.');
}

int AnimatorController::Layer::Find(std::string_view state) const
{
    for (size_t i = 0; i < States.size(); ++i)
        if (Means(state, States[i].Path))
            return static_cast<int>(i);
    return -1;
}

} // namespace tarnwick
