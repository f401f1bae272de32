#pragma once
#include "engine/world/Object.h"
#include "engine/world/Routine.h"

namespace tarnwick
{

class App;
class Collider;
struct Contact;

/// Something an object does or has. Override the callbacks that you need; they must be public. A step that a class does
/// not override costs nothing. `static void Describe(TypeOf<T>& type)` names the class and the fields that files can
/// set.
class Component : public Living
{
public:
    ~Component() override;

    /// Called once, when all fields and references of the whole new tree are set. If the object is created inactive, it
    /// is called when the object first becomes active.
    virtual void OnCreated() {}
    /// Called whenever "enabled, and active in the hierarchy" changes.
    virtual void OnEnabled() {}
    virtual void OnDisabled() {}
    /// Called once, before the first step or frame; never inside the call that creates the component.
    virtual void OnStarted() {}
    /// Called in the first frame, once all components have started.
    virtual void OnPostStart() {}
    virtual void OnPhysicsStep() {}
    virtual void OnFrame() {}
    virtual void OnLateFrame() {}
    /// A collider enters, stays in or leaves a trigger volume. May be called before OnStarted.
    virtual void OnTriggerEnter(Collider&) {}
    virtual void OnTriggerStay(Collider&) {}
    virtual void OnTriggerExit(Collider&) {}
    /// Two solid bodies touch.
    virtual void OnContactBegin(const Contact&) {}
    virtual void OnContactStay(const Contact&) {}
    virtual void OnContactEnd(const Contact&) {}
    /// Called after OnDisabled. References to the component are still valid.
    virtual void OnDestroyed() {}

    Object& Self() const { return *_object; }
    const TypeInfo& Type() const { return *_type; }
    bool IsEnabled() const { return _enabled; }
    void SetEnabled(bool enabled);
    bool IsActiveAndEnabled() const { return _enabled && _object->IsActive(); }
    /// OnFrame is never called again; all other callbacks continue.
    void EndFrameSteps();
    /// True if OnCreated has run. False as long as its object has never been active.
    bool HasBeenCreated() const { return _created; }
    bool HasStarted() const { return _started; }
    /// Newer components have higher numbers. Use it where a stable order is needed.
    uint64_t Serial() const { return _serial; }
    /// Destroys only this component, at the end of the frame.
    void Destroy();
    void DestroyNow();
    bool IsDoomed() const { return _doomed || _object->IsDoomed(); }

    // Shortcuts to members of the object that are needed all the time.
    const std::string& Name() const { return _object->Name; }
    Vector3 Position() const { return _object->Position(); }
    Quaternion Rotation() const { return _object->Rotation(); }
    Vector3 Right() const { return _object->Right(); }
    Vector3 Up() const { return _object->Up(); }
    Vector3 Forward() const { return _object->Forward(); }
    template <class T>
    Found<T> Find() const
    {
        return _object->Find<T>();
    }
    template <class T>
    Found<T> FindAbove() const
    {
        return _object->FindAbove<T>();
    }
    template <class T>
    Found<T> FindBelow(Look look = Look::ActiveOnly) const
    {
        return _object->FindBelow<T>(look);
    }

    /// Runs the routine at once up to its first wait. It ends when the object is deactivated or destroyed.
    Running Start(Routine routine);
    void StopRoutines();
    /// Calls `call` after that much game time, unless the object is gone by then.
    void After(double seconds, std::function<void()> call);

    /// Returns this component as another class or interface, or null if it is not one.
    template <class T>
    T* As()
    {
        if constexpr (std::is_same_v<T, Component>)
            return this;
        else
            return static_cast<T*>(_type->Seen(this, KeyOf<T>(), [&]() -> void* { return dynamic_cast<T*>(this); }));
    }

    enum : uint32_t
    {
        HearsPhysicsStep = 1,
        HearsFrame = 2,
        HearsLateFrame = 4,
        HearsPostStart = 8,
        HearsTriggerEnter = 16,
        HearsTriggerStay = 32,
        HearsTriggerExit = 64,
        HearsContactBegin = 128,
        HearsContactStay = 256,
        HearsContactEnd = 512,
        HearsStarted = 1024,
    };
    bool Hears(uint32_t callback) const { return (_type->Callbacks & callback) != 0; }
    template <class T>
    static void DescribeComponent(TypeInfo& info);

private:
    friend class World;
    friend class Object;
    friend class TreeReader;
    friend class Routines;

    Object* _object = nullptr;
    const TypeInfo* _type = nullptr;
    uint64_t _serial = 0;
    /// Its indices in World's lists of steps; -1 if not listed.
    int _places[3] = {-1, -1, -1};
    bool _enabled = true;
    bool _on = false; // true if OnEnabled was called more recently than OnDisabled
    bool _created = false;
    bool _started = false;
    bool _awaitsStart = false;
    bool _doomed = false;
    bool _ending = false;
    bool _hasRoutines = false;
    bool _wantsFrames = true;
};

namespace detail
{
/// True if a class below Component overrides the method.
template <class M>
struct OwnerOf;
template <class C, class R, class... A>
struct OwnerOf<R (C::*)(A...)>
{
    static constexpr bool Overridden = !std::is_same_v<C, Component>;
};
} // namespace detail

template <class T>
void Component::DescribeComponent(TypeInfo& info)
{
    if constexpr (std::is_default_constructible_v<T> && !std::is_abstract_v<T>)
        info.MakeComponent = []() -> void* { return static_cast<Component*>(new T()); };
    auto hears = [&]<class M>(uint32_t bit, M)
    {
        if (detail::OwnerOf<M>::Overridden)
            info.Callbacks |= bit;
    };
    hears(HearsPhysicsStep, &T::OnPhysicsStep);
    hears(HearsFrame, &T::OnFrame);
    hears(HearsLateFrame, &T::OnLateFrame);
    hears(HearsPostStart, &T::OnPostStart);
    hears(HearsStarted, &T::OnStarted);
    hears(HearsTriggerEnter, &T::OnTriggerEnter);
    hears(HearsTriggerStay, &T::OnTriggerStay);
    hears(HearsTriggerExit, &T::OnTriggerExit);
    hears(HearsContactBegin, &T::OnContactBegin);
    hears(HearsContactStay, &T::OnContactStay);
    hears(HearsContactEnd, &T::OnContactEnd);
}

// The searches of Object need the complete type of Component.

template <class T>
Found<T> Object::Find() const
{
    for (Component* component : _components)
        if (T* found = component->As<T>())
            return found;
    return {};
}

template <class T>
Found<T> Object::FindAbove() const
{
    for (const Object* object = this; object; object = object->_parent)
        if (T* found = object->Find<T>())
            return found;
    return {};
}

template <class T>
Found<T> Object::FindBelow(Look look) const
{
    if (look == Look::ActiveOnly && !_active)
        return {};
    if (T* found = Find<T>())
        return found;
    for (Object* child : _children)
        if (T* found = child->FindBelow<T>(look))
            return found;
    return {};
}

template <class T>
Found<T> Object::FindNearestBelow(Look look) const
{
    std::vector<const Object*> row{this};
    for (size_t i = 0; i < row.size(); ++i)
    {
        const Object* object = row[i];
        if (look == Look::ActiveOnly && !object->_active)
            continue;
        if (T* found = object->Find<T>())
            return found;
        row.insert(row.end(), object->_children.begin(), object->_children.end());
    }
    return {};
}

template <class T>
std::vector<T*> Object::All() const
{
    std::vector<T*> all;
    for (Component* component : _components)
        if (T* found = component->As<T>())
            all.push_back(found);
    return all;
}

template <class T>
void Object::collect(std::vector<T*>& into, Look look) const
{
    if (look == Look::ActiveOnly && !_active)
        return;
    for (Component* component : _components)
        if (T* found = component->As<T>())
            into.push_back(found);
    for (Object* child : _children)
        child->collect(into, look);
}

template <class T>
std::vector<T*> Object::AllBelow(Look look) const
{
    std::vector<T*> all;
    collect(all, look);
    return all;
}

} // namespace tarnwick
