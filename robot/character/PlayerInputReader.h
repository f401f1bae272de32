#pragma once
#include "engine/world/Ref.h"
#include "engine/world/System.h"
#include <vector>

namespace tarnwick
{

class PlayerInputController;

/// Lets players' inputs read what the pointer has just done, before the robots turn by it in the same frame.
class PlayerInputReader : public System
{
public:
    void Add(PlayerInputController& input);
    void Remove(PlayerInputController& input);
    void OnPointer() override;

private:
    std::vector<Ref<PlayerInputController>> _inputs;
};

} // namespace tarnwick
