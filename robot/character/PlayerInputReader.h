#pragma once
#include "engine/world/Ref.h"
#include "engine/world/System.h"
#include <vector>

namespace tarnwick
{

class PlayerInputController;

/// Gives players' inputs their two moments in the frame. Keys are read before the ticks, which so obey them in the same
/// frame. The look is read after them: what a tick turns is drawn late, between two ticks, and the view must not be.
class PlayerInputReader : public System
{
public:
    void Add(PlayerInputController& input);
    void Remove(PlayerInputController& input);
    void OnPointer() override;
    void OnAnswers() override;

private:
    void read(const char* name, void (PlayerInputController::*what)());

    std::vector<Ref<PlayerInputController>> _inputs;
};

} // namespace tarnwick
