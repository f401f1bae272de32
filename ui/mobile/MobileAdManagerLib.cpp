#include "ui/mobile/MobileAdManagerLib.h"
#include "core/audio/AudioLibrary.h"

namespace tarnwick
{

void MobileAdManagerLib::OnStarted()
{
    _canInit = true; // whatever becomes of the library, the loader must not wait for ever
    AudioLibrary::Load();
    if (!AudioLibrary::Instance())
        TheLog().Warning("The library of sounds has failed to load; the game goes on without it");
}

} // namespace tarnwick
