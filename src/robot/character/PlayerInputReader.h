#pragma once
#include "engine/world/Ref.h"
#include "engine/world/System.h"
#include <vector>

namespace tarnwick
{

class PlayerInputController;

/// Reads players' input at two moments in the frame. Keys are read before the ticks, so that the ticks react in the
/// same frame. The look is read after the ticks, and turns the view at once. If the tick turned the view, it would lag,
/// because the results of ticks are drawn with a delay. In a frame with several ticks, however, the first one can turn
/// the view without a delay. The look is then read before it, so that robots strike where their players look now.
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
    bool _hasReadLook = false;
};

} // namespace tarnwick
