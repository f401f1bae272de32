#pragma once
#include "core/util/PooledTemplate.h"

namespace tarnwick
{

/// Leads from a pooled instance back to its pool.
class PooledTemplateReference : public Component
{
public:
    PooledTemplate::Handle OwnerPool;

    /// Gives the object back; destroys it when its pool is gone.
    void DestroyOrReturnToPool();
};

} // namespace tarnwick
