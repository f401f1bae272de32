#pragma once
#include "engine/physics/RigidBody.h"
#include "engine/ui/PointerReceiver.h"
#include "engine/world/RefValue.h"

namespace tarnwick
{

/// A button that grabs a visible object, and releases it again.
class FireButtonBehaviour : public Component, public PointerReceiver
{
public:
    Ref<RigidBody> cube;
    /// The character who grabs the object.
    Ref<Object> character;

    static void Describe(TypeOf<FireButtonBehaviour>& type);

    /// True if the target is in front of the character and on the screen.
    bool IsInView(const Object& target) const;

    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;
};

} // namespace tarnwick
