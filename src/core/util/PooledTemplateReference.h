#pragma once
#include "core/util/PooledTemplate.h"

namespace tarnwick
{

/// Leads from a pooled instance back to its pool.
class PooledTemplateReference : public Component
{
public:
    PooledTemplate::Handle OwnerPool;

    /// Returns the object to its pool, or destroys it if the pool is gone.
    void DestroyOrReturnToPool();
};

} // namespace tarnwick
