#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"

namespace tarnwick
{

/// Lets the player take pictures.
class PhotoManager : public Singleton<PhotoManager>
{
public:
    /// He moves the camera himself.
    bool IsInPhotoMode() const
    {
        NotYet();
        return false;
    }
    void SetCanEnterPhotoMode(bool /*value*/) { NotYet(); }
    void TryExitPhotoMode(bool /*exitInstantly*/) { NotYet(); }
    void TriggerPhotoModeOnOff(bool /*isOn*/) { NotYet(); }
};

} // namespace tarnwick
