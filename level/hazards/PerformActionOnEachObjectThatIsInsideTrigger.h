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
        std::erase_if(_inside, [](const Inside& inside)
                      { return !inside.What || !inside.By || !inside.By->IsActiveAndEnabled(); });
        for (size_t i = _inside.size(); i-- > 0;)
            if (i < _inside.size() && _inside[i].What)
                ActionOnEachObject(*_inside[i].What);
    }

    void OnEnabled() override { _inside.clear(); }
    void OnTriggerEnter(Collider& other) override
    {
        if (T* found = GetObjectFromCollider(other))
            _inside.push_back({found, other});
    }
    void OnTriggerExit(Collider& other) override
    {
        std::erase_if(_inside, [&](const Inside& inside) { return inside.By == &other; });
    }

private:
    /// The collider is kept because one that is switched off, as when a piece goes back to its pool, never exits.
    struct Inside
    {
        Ref<T> What;
        Ref<Collider> By;
    };
    std::vector<Inside> _inside;
};

} // namespace tarnwick
