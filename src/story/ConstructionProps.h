#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class AnimatorController;
class CharacterModel;
class FirstPersonMover;
class RepairIncinerator;

/// The machinery around a robot while it is being built. It takes over the robot's animators in the meantime.
class ConstructionProps : public Component
{
public:
    std::shared_ptr<AnimatorController> UpperConstructionController, LowerConstructionController;
    /// The animation state for the upper body, the legs and the camera.
    std::string ConstructionAnimationName;
    std::vector<Ref<RepairIncinerator>> Incinerators;
    /// These do not move while the incinerators burn.
    std::vector<Ref<Object>> TransformsToUnparentForIncineration;

    static void Describe(TypeOf<ConstructionProps>& type);

    void OverrideAnimationControllers(FirstPersonMover& firstPersonMover);
    void RestoreLegsAnimator();
    /// Does nothing if the robot has been detached in the meantime.
    void RestoreUpperAnimator();
    void UnparentThingsForIncineration();
    void RestoreUnparentedIncinerationObjects();
    /// Called by its own animations. Takes the name of a sound in the library.
    void PlaySound(const std::string& sound);

private:
    std::shared_ptr<AnimatorController> _originalLegsController;
    Ref<CharacterModel> _characterModel;
    Ref<FirstPersonMover> _player;
};

} // namespace tarnwick
