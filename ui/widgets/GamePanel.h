#pragma once

#include "engine/world/App.h"

namespace tarnwick
{

/// A panel is open while its object is active.
class GamePanel : public Component
{
public:
    static void Describe(TypeOf<GamePanel>& type) { type.Method("Hide", &GamePanel::Hide); }

    bool IsOpen() const { return Self().IsActiveSelf(); }
    virtual void Hide() { Self().SetActive(false); }
};

} // namespace tarnwick
