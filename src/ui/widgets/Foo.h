#pragma once

#include "engine/world/App.h"

namespace tarnwick
{

/// An example of how to tell a drag in the world from a drag on the interface.
class Foo : public Component
{
public:
    /// Mouse button.
    int button = 0;
    bool canmove = false;

    static void Describe(TypeOf<Foo>& type);

    void OnFrame() override;
};

} // namespace tarnwick
