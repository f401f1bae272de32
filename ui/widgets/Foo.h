#pragma once

#include "engine/world/App.h"

namespace tarnwick
{

/// A sample of how to tell a drag in the world from one on the interface.
class Foo : public Component
{
public:
    /// Of the mouse.
    int button = 0;
    bool canmove = false;

    static void Describe(TypeOf<Foo>& type);

    void OnFrame() override;
};

} // namespace tarnwick
