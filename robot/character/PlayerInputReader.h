#pragma once
#include "engine/world/Ref.h"
#include "engine/world/System.h"
#include <vector>

namespace tarnwick
{

class PlayerInputController;

/// Reads players' input at two moments in the frame. Keys are read before the ticks, so that the ticks react in the
/// same frame. The look is read after the ticks, and turns the view at once. If the ticks turned the view, it would
/// lag, because the results of ticks are drawn with a delay.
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
