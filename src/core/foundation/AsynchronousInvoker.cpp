/*
 * Counts down under a lock, so that when several threads release at once, just one of them gets
 * true: with a maxCount of 3, the third release. Later ones get false.
 */
#include "core/foundation/AsynchronousInvoker.h"
#include "engine/world/App.h"

namespace tarnwick
{

AsynchronousInvokerBase::AsynchronousInvokerBase(int maxCount) : _maxCount(maxCount)
{
    if (maxCount < 1)
        throw std::invalid_argument("Max count must be greater or equal to 1.");
}

bool AsynchronousInvokerBase::TryRelease()
{
    std::lock_guard here(_lock);
    if (_maxCount > 0)
        return --_maxCount == 0;
    if (App* app = App::CurrentIfAny()) // only the main thread has a log
        app->Log.Message("Asynchronous Invoker - Called Release more times than the initial maxCount. Do nothing.");
    return false;
}

} // namespace tarnwick
