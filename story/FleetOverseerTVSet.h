#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class AnimatorController;
class CharacterModel;

/// A screen on which the fleet's overseer is seen to speak.
class FleetOverseerTVSet : public Component
{
public:
    Ref<CharacterModel> CharacterModelTemplate;
    /// How he gestures; none for his usual way.
    std::shared_ptr<AnimatorController> OverrideAnimatorController;
    bool HideLegs = true;

    static void Describe(TypeOf<FleetOverseerTVSet>& type);
    void OnStarted() override;

private:
    Routine show();

    Ref<CharacterModel> _characterModel;
};

} // namespace tarnwick
