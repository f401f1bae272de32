#pragma once
#include "core/foundation/GlobalEvents.h"
#include "core/foundation/Singleton.h"
#include <string>

namespace tarnwick
{

namespace detail
{
/// The event that a listener with these parameters hears. Names of other events do not convert to it.
template <class... A>
struct HeardBy
{
    static_assert(sizeof...(A) <= 1, "events carry one argument at the most");
    using Type = Event<>;
};
template <class A>
struct HeardBy<A>
{
    using Type = Event<std::remove_cvref_t<A>>;
};
} // namespace detail

/// The bus by which managers talk without knowing each other: named events with no argument or one. Names are in
/// GlobalEvents.
///
///     events->AddEventListener(GlobalEvents::CharacterKilled, this, &KillCounter::onCharacterKilled);
///     events->Dispatch(GlobalEvents::CharacterKilled, robot);
///
/// A dispatch reaches those that were listening when it began, in the order in which they came; then the one-time
/// listeners, which are gone afterwards. A listener that throws ends the dispatch, and the error goes on to the one who
/// dispatched. Listeners that no longer exist are left out. The bus ends with its scene, and all registrations with it.
class GlobalEventManager : public Singleton<GlobalEventManager>
{
public:
    /// `EventFor<Character*>` is Event<Character*>, and `EventFor<>` is Event<>.
    template <class... A>
    using EventFor = typename detail::HeardBy<A...>::Type;

    /// `void (T::*)()` or a method with one argument. The same listener added twice is called twice.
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
    /// Takes out the first equal registration; nothing when there is none.
    template <class T, class C, class... A>
    void RemoveEventListener(EventFor<A...> event, T* target, void (C::*method)(A...))
    {
        RemoveEventListener(event, Callback<A...>(target, method));
    }

    /// For lambdas: `Callback<int>(*this, [this](int attack) { … })`.
    template <class... A>
    void AddEventListener(EventFor<A...> event, Callback<A...> listener)
    {
        listenersOf(event.Name).Persistent.push_back(std::make_shared<ListenerOf<A...>>(std::move(listener)));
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

    /// All listeners of the name must be without argument: another one ends the dispatch with std::logic_error.
    void Dispatch(Event<> event);
    /// Reaches the listeners whose argument is exactly a T (by value or as const T&), and no others.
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
        /// The type of its argument; null for none.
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
    static void dropDead(Listeners& all);
    void dispatch(std::string_view name, TypeKey kind, const void* argument);

    std::unordered_map<std::string, Listeners, TextHash, std::equal_to<>> _eventListeners;
};

/// Dispatches on the scene's bus; nothing happens when there is none, as while a scene ends.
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
