#pragma once
#include "engine/physics/Collider.h"
#include <vector>

namespace tarnwick
{

/// Keeps track of the components of one kind that are inside the trigger volumes of its object. A component counts once
/// per collider.
template <class T>
class PerformActionOnEachObjectThatIsInsideTrigger : public Component
{
public:
    /// The component that a collider belongs to, or null.
    virtual T* GetObjectFromCollider(Collider& otherCollider) = 0;
    virtual void ActionOnEachObject(T& component) = 0;

    void ActionOnEachFixedUpdate()
    {
        // A collider that is deactivated, as when a piece returns to its pool, never sends an exit.
        std::erase_if(_inside, [](const Collider* collider) { return !collider || !collider->IsActiveAndEnabled(); });
        for (size_t i = _inside.size(); i-- > 0;)
            if (T* found = i < _inside.size() && _inside[i] ? GetObjectFromCollider(*_inside[i]) : nullptr)
                ActionOnEachObject(*found);
    }

    void OnEnabled() override { _inside.clear(); }
    void OnTriggerEnter(Collider& other) override
    {
        OnTriggerExit(other);
        _inside.emplace_back(other);
    }
    void OnTriggerExit(Collider& other) override
    {
        std::erase_if(_inside, [&](const Collider* collider) { return !collider || collider == &other; });
    }

private:
    /// Their components are looked up again each time: when a robot dies inside, its colliders become those of its
    /// wreck.
    std::vector<Ref<Collider>> _inside;
};

} // namespace tarnwick
