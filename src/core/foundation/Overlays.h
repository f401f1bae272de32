#pragma once
#include <string>

namespace tarnwick
{

class Object;

/// Where the ground layer shows things on top of everything else. A scene without the game's panels has no Overlays.
class Overlays
{
public:
    virtual ~Overlays() = default;
    virtual Object& RootObject() = 0;
    /// Shows the error that has stopped the game.
    virtual void ShowError(const std::string& errorMessage) = 0;
    /// Shows a brief message that the save folder cannot be written to. The game carries on behind it.
    virtual void ShowCannotSave() = 0;
};

} // namespace tarnwick
