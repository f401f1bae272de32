/*
 * Finds or creates the two listener lists for an event's name, drops the listeners whose target is
 * gone, then calls the persistent ones and after them the one-time ones. The two dispatch paths
 * share these lists but treat a mismatch differently: a dispatch without an argument throws when a
 * listener takes one, while a dispatch with an argument logs the unsuitable listener and goes on.
 */
#include "core/foundation/GlobalEventManager.h"
#include <cstdlib>
#include <cxxabi.h>
#include <typeinfo>

namespace tarnwick
{

namespace
{
std::string readable(const std::type_info& type)
{
    int status = 0;
    // The demangler allocates its result with malloc, so it must go back through free and not
    // delete. If the status is not zero there is no result, and the raw type name is used.
    const std::unique_ptr<char, decltype(&std::free)> name(abi::__cxa_demangle(type.name(), nullptr, nullptr, &status),
                                                           &std::free);
    return status == 0 ? name.get() : type.name();
}
} // namespace

GlobalEventManager::Listeners& GlobalEventManager::listenersOf(std::string_view name)
{
    auto found = _eventListeners.find(name);
    if (found == _eventListeners.end())
        found = _eventListeners.emplace(name, Listeners()).first;
    return found->second;
}

void GlobalEventManager::remove(List& list, const Listener& listener)
{
    auto found = std::find_if(list.begin(), list.end(), [&](const auto& entry) { return entry->Same(listener); });
    if (found != list.end())
        list.erase(found);
}

void GlobalEventManager::dropDead(List& list)
{
    std::erase_if(list, [](const auto& listener) { return !listener->IsThere(); });
}

void GlobalEventManager::Dispatch(Event<> event)
{
    auto callAll = [&](List listeners) { // takes a copy, because listeners can be added and removed meanwhile
        for (const auto& listener : listeners)
        {
            if (listener->Argument)
                throw std::logic_error("the event '" + std::string(event.Name) +
                                       "' was dispatched without the argument that a listener takes");
            listener->Call(nullptr);
        }
    };
    // The reference stays valid when other names are added to the map.
    Listeners& all = listenersOf(event.Name);
    dropDead(all.Persistent);
    dropDead(all.Once);
    callAll(all.Persistent);
    if (all.Once.empty())
        return;
    callAll(all.Once);
    all.Once.clear();
}

void GlobalEventManager::dispatch(std::string_view name, TypeKey kind, const void* argument)
{
    Listeners& all = listenersOf(name);
    dropDead(all.Persistent);
    dropDead(all.Once);
    auto call = [&](const Listener& listener)
    {
        // A listener without an argument has a null key, so it does not match here either and ends
        // up in the log.
        if (listener.Argument == kind)
            return listener.Call(argument);
        // The listener would wait forever, and nobody would know why.
        TheLog().Error("The event '" + std::string(name) + "' was dispatched with a different argument than a " +
                       readable(typeid(listener)) + " takes");
    };
    // The loop walks a copy of the list. Its shared pointers keep a listener alive even if a
    // callback removes it meanwhile.
    for (const auto& listener : List(all.Persistent))
        call(*listener);
    // One-time listeners added during this loop still get this event.
    for (size_t i = 0; i < all.Once.size(); ++i)
        call(*std::shared_ptr(all.Once[i]));
    all.Once.clear();
}

} // namespace tarnwick
