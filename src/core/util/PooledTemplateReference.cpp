/*
 * Hands an instance back through a two-level handle: an empty handle means that no pool was set, a
 * null inside it that the pool is gone.
 */
#include "core/util/PooledTemplateReference.h"

namespace tarnwick
{

void PooledTemplateReference::DestroyOrReturnToPool()
{
    if (OwnerPool && *OwnerPool)
        (*OwnerPool)->DestroyObject(Self());
    else
        Self().Destroy();
}

} // namespace tarnwick
