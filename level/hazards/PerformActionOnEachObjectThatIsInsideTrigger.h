#pragma once
#include "engine/physics/Collider.h"
#include <vector>

namespace tarnwick
{

/// Knows the components of one kind that are inside the volumes of its object: each once for every collider of his.
template <class T>
class PerformActionOnEachObjectThatIsInsideTrigger : public Component
{
public:
    /// What a collider stands for, or none.
    virtual T* GetObjectFromCollider(Collider& otherCollider) = 0;
    virtual void ActionOnEachObject(T& component) = 0;

    void ActionOnEachFixedUpdate()
    {
        // One that is switched off, as when a piece goes back to its pool, never exits.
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
    /// What they stand for is asked anew each time: those of a robot that dies in here become those of its wreck.
    std::vector<Ref<Collider>> _inside;
};

} // namespace tarnwick
