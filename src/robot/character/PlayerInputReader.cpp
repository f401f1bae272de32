#include "robot/character/PlayerInputReader.h"
#include "engine/world/App.h"
#include "engine/world/FramePace.h"
#include "robot/character/PlayerInputController.h"

namespace tarnwick
{

void PlayerInputReader::Add(PlayerInputController& input) { _inputs.emplace_back(input); }

void PlayerInputReader::Remove(PlayerInputController& input) { std::erase(_inputs, Ref<PlayerInputController>(input)); }

void PlayerInputReader::OnPointer()
{
    read("ReadKeys", &PlayerInputController::ReadKeys);
    _hasReadLook = App::Current().Kept<FramePace>().TicksLeft > 1;
    if (_hasReadLook)
        read("ReadLook", &PlayerInputController::ReadLook);
}

void PlayerInputReader::OnAnswers()
{
    if (!_hasReadLook)
        read("ReadLook", &PlayerInputController::ReadLook);
}

void PlayerInputReader::read(const char* name, void (PlayerInputController::*what)())
{
    for (const Ref<PlayerInputController>& input : std::vector(_inputs))
        if (input)
            App::Current().World.Guard(*input, name, [&] { ((*input).*what)(); });
}

} // namespace tarnwick
