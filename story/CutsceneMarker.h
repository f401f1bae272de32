#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// Lets the animations of a level begin and end a cutscene, in which the player sees none of his displays. It ends with
/// the level at the latest.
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
