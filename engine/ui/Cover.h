#pragma once

#include "engine/world/App.h"

namespace tarnwick
{

/// Makes a panel modal for keys and controllers: while it is active, no control that is drawn before it takes the focus
/// or a press. The pointer is kept off by whatever picture the panel lays over the screen.
class Cover final : public Component
{
public:
    static void Describe(TypeOf<Cover>&) {}

    /// Whether the element lies behind any.
    static bool Covers(const Object& element);

    void OnEnabled() override;
    void OnDisabled() override;
};

} // namespace tarnwick
