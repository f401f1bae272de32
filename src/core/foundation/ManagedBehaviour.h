#pragma once
#include "engine/world/Component.h"

namespace tarnwick
{

/// Base of components that exist by the hundred and only need an occasional update. While they are enabled,
/// BehaviourManager calls UpdateMe on all of them in one batch, about every sixth frame.
class ManagedBehaviour : public Component
{
public:
    /// Overrides must call these, or call the manager's AddBehaviour and RemoveBehaviour themselves.
    void OnEnabled() override;
    void OnDisabled() override;
    virtual void UpdateMe() {}

private:
    friend class BehaviourManager;
    bool _wanted = false; // true from AddBehaviour until RemoveBehaviour; the lists follow with the next batch
    bool _listed = false; // in one of the manager's lists
};

} // namespace tarnwick
