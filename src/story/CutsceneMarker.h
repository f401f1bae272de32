#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// Lets the animations of a level start and end a cutscene, during which the HUD is hidden. The cutscene ends with the
/// level at the latest.
class CutsceneMarker : public Component
{
public:
    static void Describe(TypeOf<CutsceneMarker>& type);
    void EnterCutscene();
    void ExitCutscene();
    void OnDestroyed() override;

private:
    bool _hasEntered = false;
};

} // namespace tarnwick
