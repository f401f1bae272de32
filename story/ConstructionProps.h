#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class AnimatorController;
class CharacterModel;
class FirstPersonMover;
class RepairIncinerator;

/// The machinery that a robot wears while it is being built. Meanwhile it has the robot's animators.
class ConstructionProps : public Component
{
public:
    std::shared_ptr<AnimatorController> UpperConstructionController, LowerConstructionController;
    /// The state that upper body, legs and camera play.
    std::string ConstructionAnimationName;
    std::vector<Ref<RepairIncinerator>> Incinerators;
    /// These stay where they are while the incinerators burn.
    std::vector<Ref<Object>> TransformsToUnparentForIncineration;

    static void Describe(TypeOf<ConstructionProps>& type);

    void OverrideAnimationControllers(FirstPersonMover& firstPersonMover);
    void RestoreLegsAnimator();
    /// Not of a robot that has been detached meanwhile.
    void RestoreUpperAnimator();
    void UnparentThingsForIncineration();
    void RestoreUnparentedIncinerationObjects();
    /// For its own clips; by its name in the library.
    void PlaySound(const std::string& sound);

private:
    std::shared_ptr<AnimatorController> _originalLegsController;
    Ref<CharacterModel> _characterModel;
    Ref<FirstPersonMover> _player;
};

} // namespace tarnwick
