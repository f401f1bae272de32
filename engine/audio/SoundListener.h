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
    static void Describe(TypeOf<SoundListener>&) {}
    void OnEnabled() override;
    void OnDisabled() override;
};

} // namespace tarnwick
