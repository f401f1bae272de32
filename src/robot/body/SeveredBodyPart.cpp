/*
 * Checks the height of a severed piece in each frame and removes its object, through the pool if
 * there is one, once it is below -200.
 */
#include "robot/body/SeveredBodyPart.h"
#include "core/util/PooledTemplateReference.h"
#include "engine/world/App.h"
#include "robot/body/MechBodyPart.h"

namespace tarnwick
{

void SeveredBodyPart::OnFrame()
{
    constexpr float lowest = -200;
    if (Position().Y < lowest)
        Remove();
}

void SeveredBodyPart::Remove()
{
    if (PooledTemplateReference* pool = Find<PooledTemplateReference>())
        pool->DestroyOrReturnToPool();
    else
        Self().Destroy();
}

} // namespace tarnwick
