#pragma once
#include "core/foundation/Singleton.h"
#include "engine/describe/TypeOf.h"
#include "engine/world/RefValue.h"

namespace tarnwick
{

/// Stages the scenes in which the player only watches.
class CutSceneManager : public Singleton<CutSceneManager>
{
public:
    /// A flame for the hand of a robot that flies.
    Ref<Object> HandJetTemplate;

    static void Describe(TypeOf<CutSceneManager>& type)
    {
        type.Field("HandJetTemplate", &CutSceneManager::HandJetTemplate);
    }
};

} // namespace tarnwick
