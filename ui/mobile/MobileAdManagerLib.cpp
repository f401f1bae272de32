#include "ui/mobile/MobileAdManagerLib.h"
#include "core/audio/AudioLibrary.h"
#include "core/foundation/Unfinished.h"

namespace tarnwick
{

void MobileAdManagerLib::OnStarted()
{
    NotYet(); // the service that shows ads
    AudioLibrary::Load();
    _canInit = true;
}

} // namespace tarnwick
