#pragma once
#include "engine/world/Component.h"

namespace tarnwick
{

/// Base of components that exist in the hundreds and need an update only now and then: while enabled, UpdateMe is
/// called about every sixth frame, for all of them together. See BehaviourManager.
class ManagedBehaviour : public Component
{
public:
    /// Classes that override these two call them, or the manager's AddBehaviour and RemoveBehaviour themselves.
    void OnEnabled() override;
    void OnDisabled() override;
    virtual void UpdateMe() {}

private:
    friend class BehaviourManager;
    bool _wanted = false; // registered, unless the next batch has yet to take note
    bool _listed = false; // in one of the manager's lists
};

} // namespace tarnwick
