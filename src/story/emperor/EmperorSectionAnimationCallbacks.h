#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// Receives the events of the animations of the emperor's section.
class EmperorSectionAnimationCallbacks : public Component
{
public:
    static void Describe(TypeOf<EmperorSectionAnimationCallbacks>& type);

    void OnEmperorStartedFalling();
    void OnEmperorLanded();
    /// Plays a sound that is heard everywhere. Takes its name in the library.
    void PlaySound(const std::string& sound);
};

} // namespace tarnwick
