/*
 * Removes garbage that is ready for collection, by chance and, if wanted, only inside a slightly
 * enlarged box, either at once or when it is out of sight.
 */
#include "story/garbage/GarbageCleanArea.h"
#include "engine/physics/BoxCollider.h"
#include "engine/world/App.h"
#include "engine/world/RefValue.h"
#include "story/garbage/GarbageManager.h"
#include "story/garbage/GarbageTarget.h"

namespace tarnwick
{

void GarbageCleanArea::Describe(TypeOf<GarbageCleanArea>& type)
{
    type.Base<SimpleTriggerReceiver>();
    type.Field("CleanupEfficiency", &GarbageCleanArea::CleanupEfficiency)
        .IncludeInLevelEditor({.MinValue = 0, .MaxValue = 1});
    type.Field("OnlyInsideBox", &GarbageCleanArea::OnlyInsideBox).IncludeInLevelEditor();
    type.Field("DestroyWhenOutOfSight", &GarbageCleanArea::DestroyWhenOutOfSight).IncludeInLevelEditor();
    type.Field("BoxCollider", &GarbageCleanArea::BoxCollider);
    type.Method("CleanUpGarbage", &GarbageCleanArea::CleanUpGarbage).CallFromAnimation();
}

void GarbageCleanArea::CleanUpGarbage()
{
    constexpr float margin = 0.5f;
    Bounds box = BoxCollider->Box();
    // Lets pieces count whose position lies just outside the collider.
    box.Grow(margin);
    // Each piece gets its own draw, so the efficiency is a probability, not an exact share: at
    // 0.25, about 50 of 200 pieces go, and the number varies between calls.
    for (GarbageTarget* piece : GarbageManager::Instance()->GetAllGarbageReadyForCollection())
        if (Chance().Value() <= CleanupEfficiency && (!OnlyInsideBox || box.Contains(piece->Position())))
            DestroyWhenOutOfSight ? piece->DestroyWhenOutOfSight() : piece->DestroyInstance();
}

} // namespace tarnwick
