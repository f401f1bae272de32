#pragma once
#include "engine/world/Component.h"

namespace tarnwick
{

template <class T>
class TypeOf;

/// The ears: of those that are enabled, the one that was so last hears. Code moves its object to the camera.
class SoundListener : public Component
{
public:
    /// Everything sounds that many times nearer than it is. More than 1 for a camera that shows great things from afar.
    float Reach = 1;

    static void Describe(TypeOf<SoundListener>& type);
    void OnEnabled() override;
    void OnDisabled() override;
};

} // namespace tarnwick
