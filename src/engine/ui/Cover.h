#pragma once

#include "engine/world/App.h"

namespace tarnwick
{

/// Makes a panel modal for keys and controllers: while it is active, no control that is drawn before it can be focused
/// or pressed. The pointer is blocked by the picture that the panel draws over the screen.
class Cover final : public Component
{
public:
    static void Describe(TypeOf<Cover>&) {}

    /// True if the element is behind any active cover.
    static bool Covers(const Object& element);

    void OnEnabled() override;
    void OnDisabled() override;
};

} // namespace tarnwick
