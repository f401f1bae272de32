#pragma once

namespace tarnwick
{

/// What lower folders ask of the photo manager. Ask through Neighbour<PhotoMode>(); without one nobody takes pictures.
class PhotoMode
{
public:
    virtual ~PhotoMode() = default;
    /// The player moves the camera himself.
    virtual bool IsInPhotoMode() const { return false; }
};

} // namespace tarnwick
