#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class AnimatorController;
class CharacterModel;

/// A screen that shows the fleet's overseer speaking.
class FleetOverseerTVSet : public Component
{
public:
    Ref<CharacterModel> CharacterModelTemplate;
    /// The overseer's gestures; null for the usual ones.
    std::shared_ptr<AnimatorController> OverrideAnimatorController;
    bool HideLegs = true;

    static void Describe(TypeOf<FleetOverseerTVSet>& type);
    void OnStarted() override;

private:
    Routine show();

    Ref<CharacterModel> _characterModel;
};

} // namespace tarnwick
