#pragma once
#include <string>

namespace tarnwick
{

class Object;

/// Where the ground puts what must be seen over all else. A scene without the game's panels has no such place.
class Overlays
{
public:
    virtual ~Overlays() = default;
    virtual Object& RootObject() = 0;
    /// The error that has stopped the game.
    virtual void ShowError(const std::string& errorMessage) = 0;
    /// A passing word that the save folder takes nothing; the game goes on below it.
    virtual void ShowCannotSave() = 0;
};

} // namespace tarnwick
