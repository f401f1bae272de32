#include "ui/mobile/MobileAdManagerLib.h"
#include "core/audio/AudioLibrary.h"

namespace tarnwick
{

void MobileAdManagerLib::OnStarted()
{
    AudioLibrary::Load();
    _canInit = true;
}

} // namespace tarnwick
