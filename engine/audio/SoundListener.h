#pragma once
#include "engine/world/Component.h"

namespace tarnwick
{

template <class T>
class TypeOf;

/// The ears: the one enabled last hears. Code moves its object to the camera.
class SoundListener : public Component
{
public:
    static void Describe(TypeOf<SoundListener>&) {}
    void OnEnabled() override;
};

} // namespace tarnwick
