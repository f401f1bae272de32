#pragma once
#include <SDL2/SDL.h>

namespace tarnwick
{

/// Returns the game's window. The library can give it any number.
inline SDL_Window* OwnWindow()
{
    SDL_Window* window = nullptr;
    for (uint32_t number = 1; !window && number < 100; ++number)
        window = SDL_GetWindowFromID(number);
    return window;
}

} // namespace tarnwick
