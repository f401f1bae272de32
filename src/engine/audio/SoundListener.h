#pragma once
#include "engine/world/Component.h"

namespace tarnwick
{

template <class T>
class TypeOf;

/// The ears of the player. If several listeners are enabled, the one that was enabled last is used. Code moves its
/// object to the camera.
class SoundListener : public Component
{
public:
    /// All sounds are treated as this many times closer than they are. Use a value above 1 for a camera that shows
    /// large things from afar.
    float Reach = 1;

    static void Describe(TypeOf<SoundListener>& type);
    void OnEnabled() override;
    void OnDisabled() override;
};

} // namespace tarnwick
