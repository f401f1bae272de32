#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// Lets the clips of the emperor's section tell what has become of him.
class EmperorSectionAnimationCallbacks : public Component
{
public:
    static void Describe(TypeOf<EmperorSectionAnimationCallbacks>& type);

    void OnEmperorStartedFalling();
    void OnEmperorLanded();
    /// Heard everywhere; by its name in the library.
    void PlaySound(const std::string& sound);
};

} // namespace tarnwick
