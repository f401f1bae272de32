#include "engine/input/DesktopGraphics.h"
#include <SDL.h>

namespace tarnwick
{

bool HasDesktopGraphics()
{
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
    SDL_Window* hidden = SDL_CreateWindow("", 0, 0, 1, 1, SDL_WINDOW_OPENGL | SDL_WINDOW_HIDDEN);
    if (!hidden)
        return false;
    const SDL_GLContext context = SDL_GL_CreateContext(hidden);
    SDL_GL_DeleteContext(context);
    SDL_DestroyWindow(hidden);
    return context != nullptr;
}

} // namespace tarnwick
