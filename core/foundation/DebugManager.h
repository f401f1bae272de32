#pragma once
#include "core/foundation/Singleton.h"
#include "engine/describe/TypeOf.h"

namespace tarnwick
{

/// Switches for developers. A released scene has none.
class DebugManager : public Singleton<DebugManager>
{
public:
    bool HideUI = false;
    bool DisableRotationSmoothing = false;
    /// Body parts show where they hang together.
    bool ShowBodyPartSeams = false;

    static void Describe(TypeOf<DebugManager>& type)
    {
        type.Field("DisableRotationSmoothing", &DebugManager::DisableRotationSmoothing);
        type.Field("ShowBodyPartSeams", &DebugManager::ShowBodyPartSeams);
    }
};

} // namespace tarnwick
