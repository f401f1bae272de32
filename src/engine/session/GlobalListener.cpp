/*
 * Each listener joins a list kept by the current App, and leaves that same list when it is
 * destroyed.
 */
#include "engine/session/GlobalListener.h"
#include "engine/world/App.h"

namespace tarnwick
{

GlobalListener::GlobalListener()
{
    auto& all = App::Current().Kept<std::shared_ptr<All>>();
    if (!all)
        all = std::make_shared<All>();
    _all = all;
    _all->Listeners.push_back(this);
}

GlobalListener::~GlobalListener() { std::erase(_all->Listeners, this); }

} // namespace tarnwick
