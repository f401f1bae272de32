#pragma once
#include <SDL2/SDL.h>

namespace tarnwick
{

/// Returns whether SDL 2 only passes everything on to SDL 3, as on Debian 14.
inline bool IsBuiltOnSdl3()
{
    SDL_version library;
    SDL_GetVersion(&library);
    return library.patch >= 50;
}

} // namespace tarnwick
