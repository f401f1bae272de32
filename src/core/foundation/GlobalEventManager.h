#pragma once
#include "core/foundation/GlobalEvents.h"
#include "core/foundation/Singleton.h"
#include <string>

namespace tarnwick
{

namespace detail
{
/// The type of event for a listener with these parameters. Events of any other type do not convert to it.
template <class... A>
struct HeardBy
{
    static_assert(sizeof...(A) <= 1, "events carry at most one argument");
    using Type = Event<>;
};
template <class A>
struct HeardBy<A>
{
    using Type = Event<std::remove_cvref_t<A>>;
};
} // namespace detail

/// The event bus, through which managers communicate without knowing each other. Events have a name and at most one
/// argument. GlobalEvents lists their names.
///
///     events->AddEventListener(GlobalEvents::CharacterKilled, this, &KillCounter::onCharacterKilled);
///     events->Dispatch(GlobalEvents::CharacterKilled, robot);
///
/// A dispatch calls the listeners that were registered when it began, in the order of registration. Then it calls the
/// one-time listeners and removes them. If a listener throws, the dispatch ends and its caller gets the exception.
/// Destroyed listeners are skipped and need not be removed. The bus and all its registrations end with the scene.
class GlobalEventManager : public Singleton<GlobalEventManager>
{
public:
    /// `EventFor<Character*>` is Event<Character*>, and `EventFor<>` is Event<>.
    template <class... A>
    using EventFor = typename detail::HeardBy<A...>::Type;

    /// Takes a `void (T::*)()` or a method with one argument. A listener that is added twice is called twice.
    template <class T, class C, class... A>
    void AddEventListener(EventFor<A...> event, T* target, void (C::*method)(A...))
    {
        AddEventListener(event, Callback<A...>(target, method));
    }
    template <class T, class C, class... A>
    void AddEventListenerOnce(EventFor<A...> event, T* target, void (C::*method)(A...))
    {
        AddEventListenerOnce(event, Callback<A...>(target, method));
    }
    /// Removes the first matching registration, if there is one.
    template <class T, class C, class... A>
    void RemoveEventListener(EventFor<A...> event, T* target, void (C::*method)(A...))
    {
        RemoveEventListener(event, Callback<A...>(target, method));
    }

    /// For lambdas: `Callback<int>(*this, [this](int attack) { … })`.
    template <class... A>
    void AddEventListener(EventFor<A...> event, Callback<A...> listener)
    {
        List& all = listenersOf(event.Name).Persistent;
        // Clean up here as well: some events are rarely dispatched, while levels keep adding listeners.
        if (all.size() == all.capacity())
            dropDead(all);
        all.push_back(std::make_shared<ListenerOf<A...>>(std::move(listener)));
    }
    template <class... A>
    void AddEventListenerOnce(EventFor<A...> event, Callback<A...> listener)
    {
        listenersOf(event.Name).Once.push_back(std::make_shared<ListenerOf<A...>>(std::move(listener)));
    }
    template <class... A>
    void RemoveEventListener(EventFor<A...> event, const Callback<A...>& listener)
    {
        remove(listenersOf(event.Name).Persistent, ListenerOf<A...>(listener));
    }

    /// All listeners of this name must take no argument. Throws std::logic_error at the first one that takes one.
    void Dispatch(Event<> event);
    /// Only calls listeners whose argument is exactly a T (by value or as const T&).
    template <class T>
    void Dispatch(Event<T> event, const std::type_identity_t<T>& argument)
    {
        static_assert(!std::is_same_v<T, const char*>, "texts are dispatched as std::string");
        dispatch(event.Name, KeyOf<T>(), &argument);
    }

private:
    struct Listener
    {
        explicit Listener(TypeKey argument) : Argument(argument) {}
        virtual ~Listener() = default;
        virtual void Call(const void* argument) const = 0;
        virtual bool Same(const Listener& other) const = 0;
        virtual bool IsThere() const = 0;
        /// The type of the listener's argument; null if it takes none.
        const TypeKey Argument;
    };
    template <class... A>
    struct ListenerOf final : Listener
    {
        static constexpr TypeKey Kind()
        {
            if constexpr (sizeof...(A) == 0)
                return nullptr;
            else
                return KeyOf<std::remove_cvref_t<A>...>();
        }
        explicit ListenerOf(Callback<A...> target) : Listener(Kind()), Target(std::move(target)) {}
        void Call([[maybe_unused]] const void* argument) const override
        {
            Target(*static_cast<const std::remove_cvref_t<A>*>(argument)...);
        }
        bool Same(const Listener& other) const override
        {
            auto* same = dynamic_cast<const ListenerOf*>(&other);
            return same && same->Target == Target;
        }
        bool IsThere() const override { return static_cast<bool>(Target); }
        Callback<A...> Target;
    };
    using List = std::vector<std::shared_ptr<const Listener>>;
    struct Listeners
    {
        List Persistent, Once;
    };
    struct TextHash
    {
        using is_transparent = void;
        size_t operator()(std::string_view text) const { return std::hash<std::string_view>()(text); }
    };

    Listeners& listenersOf(std::string_view name);
    static void remove(List& list, const Listener& listener);
    static void dropDead(List& list);
    void dispatch(std::string_view name, TypeKey kind, const void* argument);

    std::unordered_map<std::string, Listeners, TextHash, std::equal_to<>> _eventListeners;
};

/// Dispatches on the scene's bus. Does nothing if there is no bus, for example while a scene ends.
inline void DispatchEvent(Event<> event)
{
    if (GlobalEventManager* events = GlobalEventManager::Instance())
        events->Dispatch(event);
}
template <class T>
void DispatchEvent(Event<T> event, const std::type_identity_t<T>& argument)
{
    if (GlobalEventManager* events = GlobalEventManager::Instance())
        events->Dispatch(event, argument);
}

} // namespace tarnwick
